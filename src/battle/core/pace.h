#pragma once

namespace PVP {

/// How long one watches what a side does, in seconds. Who plays waits for his own turn: what the rival does
/// overlaps, and from the third play of a turn on it gets faster.
struct Pace {
  float card;         // his card is read, before it strikes
  float super_skill;  // that of a super skill: its hero comes next,
  float portrait;     // and has the stage for himself
  float step;         // until the next step of a blow, at most
  float next_card;    // from the last step until he turns over another card, at most

  /// Of the turn that is seen.
  static const Pace& Now();
};

}  // namespace PVP
