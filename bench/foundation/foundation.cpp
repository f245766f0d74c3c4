/*
 * Three pairs of benchmarks: MessageCenter and std::function, RecyclePool and plain making and
 * destroying, ExpressionParser and compiled arithmetic. The two sides of a pair handle the same
 * amounts or values, namely 1,000 listeners, 10,000 tiles or one formula with its inputs, so a
 * change to one side has to be made in the other as well.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/expression.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

// Each beside a plain reference: calls without a bus, views made and destroyed instead of pooled, the formula
// in C++.

namespace {

using namespace Game;

// --- one event with 1,000 handlers

constexpr engine::Event<int> kEvent{"X.Event"};

struct Listener {
  int64_t sum = 0;
  void OnEvent(int number) { sum += number; }
};

void EventWithThousandHandlers(benchmark::State& state) {
  std::vector<Listener> listeners(1000);
  // The addresses of the elements are handed out here, so the vector must not grow while they are
  // registered.
  for (Listener& listener : listeners) MessageCenter::AddMsgListener(kEvent, &listener, &Listener::OnEvent);
  for (auto _ : state) MessageCenter::DispatchMessage(kEvent, 7);
  // The listeners die with this function, while their registrations would stay and be called by
  // the next run.
  MessageCenter::ClearALLMsgListener();
  benchmark::DoNotOptimize(listeners.data());
}
BENCHMARK(EventWithThousandHandlers)->Unit(benchmark::kMicrosecond);

void ThousandCallsOfStdFunction(benchmark::State& state) {
  std::vector<Listener> listeners(1000);
  std::vector<std::function<void(int)>> calls;
  for (Listener& listener : listeners)
    calls.emplace_back([&listener](int number) { listener.OnEvent(number); });
  for (auto _ : state)
    for (const auto& call : calls) call(7);
  // Makes the sums count as used, so the compiler can't drop the additions.
  benchmark::DoNotOptimize(listeners.data());
}
BENCHMARK(ThousandCallsOfStdFunction)->Unit(benchmark::kMicrosecond);

// --- 10,000 views of a card tile's size

constexpr int kViews = 10000;
constexpr const char* kPath = "assets/hotres/tile.prefab";

// A root with five nodes below it, one of them nested; both benchmarks of views make this same
// tile.
engine::TemplatePtr Tile() {
  return engine::Template::Parse(R"(<template root="RecycleAsset">
    <node name="Frame"/><node name="Picture"/><node name="Cost"><node name="Text"/></node><node name="Name"/>
  </template>)",
                                 kPath);
}

void PooledViewsTakenAndReturned(benchmark::State& state) {
  engine::SetLogLevel(engine::LogLevel::Error);
  engine::World world;
  AssetBundleManager& assets = AssetBundleManager::Create();
  RecyclePool& pool = Singleton<AssetBundleModel>::Ref().GetAssetRecyclePool(kPath);
  const engine::TemplatePtr tile = Tile();
  // Puts in as many views as a round takes, so the loop never asks for more than the pool was
  // given.
  for (int i = 0; i < kViews; ++i) {
    RecycleAsset& view = *tile->Make()->Get<RecycleAsset>();
    // These views come straight from the template and not through LoadPrefab, so they get their
    // key here before they go into the pool.
    view.SetAssetKey(kPath);
    pool.DoRecycle(&view);
  }
  std::vector<RecycleAsset*> taken(kViews);
  for (auto _ : state) {
    // All views are out at once before the first goes back; returning each directly would keep a
    // single view going back and forth.
    for (RecycleAsset*& view : taken) view = assets.LoadPrefab<RecycleAsset>(kPath);
    for (RecycleAsset* view : taken) view->DoRecycle();
  }
}
BENCHMARK(PooledViewsTakenAndReturned)->Unit(benchmark::kMillisecond);

void ViewsMadeAndDestroyed(benchmark::State& state) {
  engine::World world;
  const engine::TemplatePtr tile = Tile();
  std::vector<engine::Object*> made(kViews);
  for (auto _ : state) {
    for (engine::Object*& view : made) view = tile->Make();
    for (engine::Object* view : made) view->DestroyNow();
    // Freeing the destroyed objects belongs to the cost of a round.
    world.Step(0.01f);
  }
}
BENCHMARK(ViewsMadeAndDestroyed)->Unit(benchmark::kMillisecond);

// --- a skill's formula

void FormulaEvaluated(benchmark::State& state) {
  ExpressionParser parser;
  const auto formula = parser.EvaluateExpression("attacker.curAtk*(A+B*playerLv)/100+max(C, curHp/maxHp*10)");
  float attack = 0;
  for (const auto& [name, value] : {std::pair("A", 110.0f),
                                    {"B", 2.5f},
                                    {"C", 4.0f},
                                    {"playerLv", 12.0f},
                                    {"curHp", 300.0f},
                                    {"maxHp", 420.0f}})
    formula->Set(name, value);
  for (auto _ : state) {
    // The attack grows by one each round, so the formula has a new input each time. With 1 it
    // gives 1 * (110 + 2.5 * 12) / 100 + max(4, 300 / 420 * 10), about 1.4 + 7.14 = 8.54.
    formula->Set("attacker.curAtk", ++attack);
    benchmark::DoNotOptimize(formula->Value());
  }
}
BENCHMARK(FormulaEvaluated);

void FormulaInPlainCode(benchmark::State& state) {
  float attack = 0, a = 110, b = 2.5f, c = 4, level = 12, hp = 300, most = 420;
  for (auto _ : state) {
    ++attack;
    // Keeps the compiler from treating the inputs as constants and working out parts ahead, such
    // as a + b * level = 140.
    for (float* value : {&attack, &a, &b, &c, &level, &hp, &most}) benchmark::DoNotOptimize(*value);
    benchmark::DoNotOptimize(attack * (a + b * level) / 100 + std::max(c, hp / most * 10));
  }
}
BENCHMARK(FormulaInPlainCode);

}  // namespace
