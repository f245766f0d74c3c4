#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <memory>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/window/window.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "sandbox/tables.h"
#include "tests/battle/theatre.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/scenes.h"

// Battles through the whole client without drawing, in steps of 1/30 s: every event, motion and callback
// runs.

namespace {

using namespace Game;

/// What this thread has worked, in milliseconds: others may keep it waiting.
double Worked() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

/// The client as it is after a login.
struct Client {
  explicit Client(const std::filesystem::path& data) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    engine::SetScreenSize({1560, 720});
    engine::Device::SetBuiltInFolder(data);
    engine::Settings::Open("");
    Singleton<AssetBundleModel>::Ref().InitResourcePath();
    AssetBundleManager& assets = AssetBundleManager::Create();
    bool ready = false;
    assets.LoadMainManifestAsync([&] { ready = true; });
    while (!ready) world.Step(0.01f);
    assets.LoadAssetBundle(AssetBundleModel::BaseBundles);
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<PlayerModel>::Ref().AccountInfo.userId = 10001;
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
    UiBind::Bind();
    UseSceneTemplates();
    world.LoadSceneNow("Scene_Common");
  }
  engine::World world;
};

enum Way {
  kPlain,
  kHaunted,  // lost connections, closed dialogs, pictures that vanish, motions that are cut
  kByHand,   // the player drags and taps; connections are lost, dialogs closed
};

/// Stops at the first battle in which the client loses the thread, or does not let the player go on.
void Replay(benchmark::State& state) {
  const auto data = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
  if (!std::filesystem::exists(data)) return state.SkipWithError("pack the assets first");
  Client client(data);
  const sandbox::battle::Rules rules{sandbox::Tables(data)};

  unsigned seed = 0;
  double worst = 0;
  int frames = 0, late = 0;
  double last = Worked();
  bool plays = false;
  Theatre theatre(rules);
  const Way way = static_cast<Way>(state.range(0));
  if (way == kHaunted) theatre.Haunt(Theatre::Ghosts::Pictures);
  if (way == kByHand) theatre.Haunt(Theatre::Ghosts::Life);
  theatre.each_frame = [&] {
    const double now = Worked(), took = now - std::exchange(last, now);
    if (!plays) return;  // the curtain is closed
    worst = std::max(worst, took);
    late += took > 4;
    ++frames;
  };
  double worked = 0, seconds = 0;
  for (auto _ : state) {
    std::string trouble;
    plays = theatre.Begin(++seed);
    if (plays && theatre.SettleHands()) {
      const double began = last = Worked();
      const double before = theatre.watched;
      while (!theatre.battle().IsOver() && trouble.empty())
        if (!(way == kByHand ? theatre.PlayByHand() : theatre.Play()) ||
            !(trouble = theatre.Trouble()).empty())
          break;
      plays = false;
      worked += Worked() - began;
      seconds += theatre.watched - before;
    }
    trouble = theatre.Trouble();
    if (!trouble.empty()) {
      state.SkipWithError(("battle " + std::to_string(seed) + ": " + trouble).c_str());
      break;
    }
  }
  state.counters["times_real_time"] = seconds * 1000 / worked;
  state.counters["worst_frame_ms"] = worst;
  state.counters["frames_over_4_ms"] = late;
  state.counters["frames"] = frames;
}
BENCHMARK(Replay)
    ->ArgName("way")
    ->DenseRange(kPlain, kByHand)
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);

}  // namespace
