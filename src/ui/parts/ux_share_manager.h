#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/log.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/recycle_asset.h"
#include "ui/parts/ui_tools.h"

namespace Game {

/// Hands out the small views that many screens share, from their pools. Give them back with `DoRecycle`.
///
///   auto* icon = UxShareManager::CreateShareUI<UICommonItemIcon>(UxShareManager::ItemIcon, &Row->Object());
class UxShareManager {
 public:
  static constexpr std::string_view ItemIcon = "ItemIcon";
  static constexpr std::string_view ItemIconBig = "ItemIconBig";
  static constexpr std::string_view Avatar = "Avatar";
  static constexpr std::string_view SkillIcon = "SkillIcon";
  static constexpr std::string_view RedPointStatic = "RedPointStatic";
  static constexpr std::string_view CommonAward = "CommonAward";
  static constexpr std::string_view CommonCardItem = "CommonCardItem";
  static constexpr std::string_view CommonCardDetail = "CommonCardDetail";
  static constexpr std::string_view CommonCardSimple = "CommonCardSimple";
  static constexpr std::string_view CommonAwardItem = "CommonAwardItem";
  static constexpr std::string_view CommonEquipItem = "CommonEquipItem";
  static constexpr std::string_view PeakCardItem = "PeakCardItem";
  static constexpr std::string_view CommonTouchEffect = "CommonTouchEffect";
  static constexpr std::string_view MomentReplyItem = "MomentReplyItem";
  static constexpr std::string_view EmotionItem = "UILobbyEmotionItem";
  static constexpr std::string_view CardSkillItem = "UICardSkillItem";
  static constexpr std::string_view CardTipItem = "UICardTipItem";
  static constexpr std::string_view CommonHeroSkinAwardItem = "UICommonHeroSkinAwardItem";
  static constexpr std::string_view CommonCardAwardItem = "UICommonCardAwardItem";
  static constexpr std::string_view DrawCardUpItem = "UIDrawCardUpItem";
  static constexpr std::string_view CommonTalentStoneItem = "UICommonTalentStoneItem";
  static constexpr std::string_view CommonTalentStoneItemBig = "UICommonTalentStoneItemBig";
  static constexpr std::string_view CommonTalentStoneAwardItem = "UICommonTalentStoneAwardItem";
  static constexpr std::string_view CommonTalentStoneIconItem = "UICommonTalentStoneIconItem";
  static constexpr std::string_view PlayerName = "PlayerName";
  static constexpr std::string_view HeroVoice = "HeroVoice";
  static constexpr std::string_view RedPointUI = "RedPointUI";

  /// The view of this share name; below `parent` at its middle when one is given. None (logged) for an
  /// unknown name, a missing template, or one without a `T`.
  template <class T>
  static T* CreateShareUI(std::string_view Name, engine::Object* parent = nullptr) {
    return CreateShareUI<T>(Name, false, parent);
  }
  /// `isPreLoad` only fills the pool.
  template <class T>
  static T* CreateShareUI(std::string_view Name, bool isPreLoad, engine::Object* parent) {
    const std::string path = PathOf(Name);
    return path.empty() ? nullptr
                        : View<T>(AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path, isPreLoad),
                                  path, isPreLoad, parent);
  }
  /// Never calls back for an unknown name, or once `parent` has gone.
  template <class T>
  static void CreateShareUIAsync(std::string_view Name, engine::Object& parent,
                                 std::function<void(T*)> callback) {
    const std::string path = PathOf(Name);
    if (path.empty()) return;
    AssetBundleManager::Instance().LoadPrefabAsync<RecycleAsset>(
        path, &parent,
        [path, below = engine::Ref<engine::Object>(parent), callback = std::move(callback)](
            RecycleAsset* made) { callback(View<T>(made, path, false, below.Get())); });
  }

  /// The view that suits the item, filled, below `parent`: a card, a costume, a coin ... None for an unknown
  /// item. `isCanSelect`: for choosing; marks what the player has already. `isSmall`: cards as small tiles.
  /// `defaulSkin`: heroes in their first costume, not in the one they wear.
  static engine::Object* CreateAward(int itemID, int num, engine::Object* parent, bool isCanSelect,
                                     bool isSmall, bool defaulSkin);

 private:
  static std::string PathOf(std::string_view Name);  // empty: logged

  template <class T>
  static T* View(RecycleAsset* made, const std::string& path, bool isPreLoad, engine::Object* parent) {
    T* view = made ? made->Get<T>() : nullptr;
    if (!made) engine::LogWarning("CreateShareUI Failed! {} is not exist.", path);
    if (made && !view && !isPreLoad) made->DoRecycle();
    if (view && parent && !isPreLoad) UITools::AddChildToParent(parent, &view->Object());
    return view;
  }
};

}  // namespace Game
