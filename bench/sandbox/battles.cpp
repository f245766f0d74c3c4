/*
 * Plays whole battles between random line-ups, with Think choosing the moves of both sides and
 * Apply turning each move into the next state until the phase is Over. The generator starts from a
 * fixed number, so a repeated run draws the same sequence.
 */
#include <filesystem>
#include <optional>

#include "bench/reference.h"
#include "sandbox/battle/balance.h"
#include "sandbox/battle/think.h"
#include "sandbox/tables.h"

// Whole battles beside a thousand copies of one: thinking is mostly copying.

namespace {

using namespace sandbox::battle;

/// `mistakes` of a hundred moves are left to chance.
void Battles(benchmark::State& state) {
  // Empty at first, because the rules are made inside the try but used after it.
  std::optional<Rules> rules;
  try {
    rules.emplace(sandbox::Tables(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data"));
  } catch (const std::exception& error) {
    return state.SkipWithError("pack the assets first");
  }
  std::mt19937 random(1);
  const Battle first = Begin(*rules, {AnyLineup(*rules, random, 1), AnyLineup(*rules, random, 1)}, 1, 0);
  Battle copy;
  const Reference reference(state, [&] {
    for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(copy = first);
  });
  for (auto _ : state) {
    Battle battle = Begin(*rules, {AnyLineup(*rules, random, 1), AnyLineup(*rules, random, 1)}, random(), 0);
    // Each side moves once before the turns begin, without mistakes whatever the argument is; from
    // then on battle.turn names the side to move.
    for (int side = 0; side < 2; ++side) battle = Apply(*rules, battle, Think(*rules, battle, side, 0));
    while (battle.phase != Phase::Over)
      battle = Apply(*rules, battle, Think(*rules, battle, battle.turn, static_cast<int>(state.range(0))));
    benchmark::DoNotOptimize(battle.winner);
  }
}
BENCHMARK(Battles)->ArgName("mistakes")->Arg(0)->Arg(100)->Iterations(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
