#pragma once

#include <map>
#include <random>
#include <string>
#include <vector>

#include "sandbox/battle/rules.h"
#include "sandbox/battle/stream.h"

/// What somebody knows of a battle, as texts: easy to compare, easy to read when they differ.
using Knowledge = std::map<std::string, std::string>;

/// A battle of the stand-in server, without clock and connection: whoever asks is answered at once. The
/// player is 10001, the rival 101.
class RefereedBattle {
 public:
  using Intention = sandbox::battle::Intention;
  using Join = sandbox::battle::Stream::Join;
  using Packed = sandbox::battle::Stream::Packed;

  /// Two sides of any heroes of levels 1 to 5, up to their opening hands. The same number always gives the
  /// same.
  RefereedBattle(const sandbox::battle::Rules& rules, unsigned seed);

  /// What clients are told of it. It must be allowed.
  Packed Do(const Intention& wish);
  /// Any cards of the opening hand for others.
  Intention AnyExchange(int side);
  /// Anything that may be done now.
  Intention AnyPlay();
  bool IsOver() const { return now.phase == sandbox::battle::Phase::Over; }

  Protocol::response1111 Snapshot(Join join, int ends = 0) const;
  Knowledge Knows() const;

  /// Below `count`.
  size_t Any(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); }

  const std::string id;  // no other battle's
  const sandbox::battle::Rules& rules;
  const sandbox::battle::Stream stream;
  std::mt19937 random;
  sandbox::battle::Battle now;

 private:
  std::vector<Intention> choices_;
};

/// The same of the client's models.
Knowledge ClientKnows();

/// Line by line where they differ; empty when they don't.
std::string Differences(const Knowledge& server, const Knowledge& client);
