/*
 * Compares pooled views that have been used with new ones of the same prefab. An instance is
 * turned into a map from the path of each part to a short text on how it looks, and two such maps
 * are compared part by part. One test spoils the views on purpose before it gives them back; the
 * other plays a battle and then empties the pools that it has left.
 */
#include <fmt/format.h>

#include <map>

#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "foundation/time_tools.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/theatre.h"
#include "ui/stack/game_scene_manager.h"

namespace {

using namespace Game;

/// What can be seen of an instance, part by part.
using Looks = std::map<std::string, std::string>;

// Notes this object and goes down through its children. Each name in the path carries a number
// counted among siblings of the same name, so two children called "Icon" become "Icon 0" and "Icon
// 1" and neither overwrites the other.
void AddLooks(const engine::Object& object, const std::string& path, Looks& looks) {
  const auto* group = object.Get<engine::CanvasGroup>();
  const auto* drawable = object.Get<engine::Drawable>();
  // The alpha is rounded to two digits, so 0.998 after a fade still equals 1.00.
  looks[path] = fmt::format("{}{}{}", object.ActiveSelf() ? "shown" : "hidden",
                            group ? fmt::format(", alpha {:.2f}", group->alpha) : "",
                            drawable && !drawable->Enabled() ? ", not drawn" : "");
  std::map<std::string, int> count;
  for (const engine::Object* child : object.Children())
    AddLooks(*child, fmt::format("{}/{} {}", path, child->Name(), count[child->Name()]++), looks);
}
Looks LooksOf(const RecycleAsset& view) {
  Looks looks;
  AddLooks(view.Object(), "", looks);
  return looks;
}
/// Parts that only one of them has are other pooled things, or are made when they are first needed.
std::string WhatDiffers(const Looks& fresh, const Looks& used) {
  std::string text;
  for (const auto& [part, look] : fresh)
    if (const auto found = used.find(part); found != used.end() && found->second != look)
      text += fmt::format("\n  {}: {}, new ones: {}", part, found->second, look);
  return text;
}

class PooledViews : public BattleStage {
 protected:
  PooledViews() {
    GameSceneManager::Create();
    engine::SetLogLevel(engine::LogLevel::Off);
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
  }
  static RecycleAsset* Take(const std::string& path) {
    return AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path);
  }
};

// Turns each part below the object to the opposite of what it is, while the flag of the topmost
// object is left alone. The odd alpha reads 0.12 in the looks, so a view that does not restore it
// stands out from 0.00 and 1.00.
void Vandalise(engine::Object& object) {
  for (engine::Object* child : object.Children()) {
    child->SetActive(!child->ActiveSelf());
    Vandalise(*child);
  }
  if (auto* group = object.Get<engine::CanvasGroup>()) group->alpha = 0.123f;
}

/// Whatever its last user has hidden or shown, the next one gets it as if it was new.
TEST_F(PooledViews, AreNewForEachOfTheirUsers) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  AssetBundleModel& model = Singleton<AssetBundleModel>::Ref();
  // The names are copied first, so that no bundle is loaded while the table is being walked.
  std::vector<std::string> bundles;
  for (const auto& [name, info] : model.AssetBundleInfos)
    if (name.starts_with("assets/hotres/ui/")) bundles.push_back(name);
  int views = 0;
  for (const std::string& bundle : bundles) {
    assets.LoadAssetBundle(bundle);
    const auto info = model.GetAssetBundleInfo(bundle);
    if (!info->AB) continue;
    for (const std::string& path : info->AB->AssetPaths()) {
      if (!path.ends_with(".prefab")) continue;
      // This instance is made outside the pool, to see whether the prefab is of the pooled kind,
      // and goes at once.
      engine::Object* probe = assets.LoadPrefabNotPool(path);
      const bool is_pooled = probe && probe->Get<RecycleAsset>();
      if (probe) probe->DestroyNow();
      if (!is_pooled) continue;
      ++views;
      RecycleAsset* used = Take(path);
      Vandalise(used->Object());
      // The new one must be taken while the used one is still out, or the pool would hand the used
      // one over again. After the recycling the next Take has to return that very instance, or the
      // comparison would say nothing about it.
      const RecycleAsset* fresh = Take(path);
      const Looks looks = LooksOf(*fresh);
      used->DoRecycle();
      ASSERT_EQ(Take(path), used) << path;
      EXPECT_EQ(WhatDiffers(looks, LooksOf(*used)), "") << path;
      used->Object().DestroyNow();
      fresh->Object().DestroyNow();
    }
  }
  // Without this the test would also pass if no view had been found.
  EXPECT_GT(views, 30);
}

/// The same of those that have served in a battle.
TEST_F(PooledViews, AreNewAfterABattle) {
  const sandbox::battle::Rules rules{sandbox::Tables(Data())};
  Theatre theatre(rules);
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleByHand()) << theatre.Trouble();
  for (int plays = 0; plays < 30 && !theatre.battle().IsOver(); ++plays)
    ASSERT_TRUE(theatre.PlayByHand()) << theatre.Trouble();
  int views = 0;
  std::vector<std::string> paths;
  for (const auto& [path, pool] : Singleton<AssetBundleModel>::Ref().AssetRecyclePool) paths.push_back(path);
  for (const std::string& path : paths) {
    std::vector<RecycleAsset*> used;
    // The count is read before the loop, since taking views changes it. Once the free ones are
    // out, the next Take has to make a new instance, which serves as the measure for the others.
    const size_t free = Singleton<AssetBundleModel>::Ref().GetAssetRecyclePool(path).FreeCount();
    for (size_t i = 0; i < free; ++i)
      if (RecycleAsset* view = Take(path)) used.push_back(view);
    const RecycleAsset* fresh = used.empty() ? nullptr : Take(path);
    if (!fresh) continue;
    for (const RecycleAsset* view : used) {
      ++views;
      EXPECT_EQ(WhatDiffers(LooksOf(*fresh), LooksOf(*view)), "") << path;
    }
  }
  EXPECT_GT(views, 20);
}

}  // namespace
