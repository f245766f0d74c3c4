/*
 * Lets a Wanderer loose once for each Life in a list, so that each way of living is a test of its
 * own. Lives decides who walks, and Wish how far and with which seed, both by the environment.
 */
#include <cstdlib>
#include <string>
#include <vector>

#include "tests/app/wander/wanderer.h"

namespace Game {
namespace {

/// WANDER_TAPS and WANDER_SEED: longer walks, and others, in both languages; WANDER_TRACE=1 tells each tap.
/// Without them only short ones of a few.
int Wish(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  // Text that is no number gives 0, not the default.
  return value ? std::atoi(value) : otherwise;
}

class Wander : public Wanderer, public testing::WithParamInterface<Life> {
 protected:
  Wander() : Wanderer(GetParam(), static_cast<unsigned>(Wish("WANDER_SEED", 1))) {}
};

TEST_P(Wander, ThroughTheWholeGame) {
  Walk(Wish("WANDER_TAPS", 25));
}

std::vector<Life> Lives() {
  std::vector<Life> lives{{.name = "Newcomer"}, {.name = "Rich", .is_rich = true}};
  if (!std::getenv("WANDER_TAPS")) return lives;
  lives.push_back({.name = "Poor", .is_poor = true});
  lives.push_back({.name = "Beginner", .learns = true});
  for (const int evenings : {5, 20, 60})
    for (const bool buys : {false, true})
      lives.push_back({.name = "Ava" + std::to_string(evenings) + (buys ? "Buys" : ""),
                       .evenings = evenings,
                       .buys = buys});
  // Goes over a copy, since push_back into the vector being walked would invalidate the loop's
  // iterators. The ten lives so far become twenty.
  for (Life rough : std::vector(lives)) {
    rough.name += "Rough";
    rough.is_rough = true;
    lives.push_back(rough);
  }
  return lives;
}

INSTANTIATE_TEST_SUITE_P(Lives, Wander, testing::ValuesIn(Lives()),
                         [](const auto& life) { return life.param.name; });

}  // namespace
}  // namespace Game
