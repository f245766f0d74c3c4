#pragma once

namespace Protocol {
class Player;
}

namespace sandbox {

class Change;

/// Whether he may look for a rival in the draft tournament: a run is open, or the day's free entry waits.
bool MayDraft(const Protocol::Player& player);
/// A draft of the tournament begins. Only now the free entry is used up: who stops looking keeps it.
void EnterRun(Change& change);

}  // namespace sandbox
