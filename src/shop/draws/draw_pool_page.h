/*
 * A page of the draw screen and the featured card tiles that stand on it. The page borrows its
 * tiles from a recycling store, holds them while it shows a pool and returns them when it gets
 * another pool or is destroyed. A click goes from the tile to the action the page gave it, with
 * the tile itself as argument, so the action can read the card's ID from it.
 */
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/offers/shop_model.h"
#include "shop/draws/draw_odds_view.h"

namespace Game {

/// A featured card: its picture and name. UxShareManager::DrawCardUpItem.
class UIDrawUpItem : public RecycleAsset {
 public:
  using Action = std::function<void(UIDrawUpItem&)>;

  int ID = 0;  // the card

  void Init(int id, std::string_view iconPath, std::string_view typeIconPath, std::string_view frameIconPath);
  void SetClickAction(Action action) { click_ = std::move(action); }
  void OnClick();
  // Forgets the action, so a tile in reuse does nothing when clicked until its next owner sets
  // one.
  void OnRecycle() override { click_ = {}; }

 private:
  Action click_;
  engine::Ref<engine::Image> Icon, TypeIcon, FrameIcon;
  engine::Ref<engine::Text> NameText;

  DESCRIBE(UIDrawUpItem, RecycleAsset, FIELDS(Icon, TypeIcon, FrameIcon, NameText), METHODS(OnClick))
};

/// The page of one pool: who is on tonight, and what a draw brings.
class UILobbyDrawItem : public engine::ListItem {
 public:
  // Null is allowed: icons and tiles are cleared, and the rest of the page keeps what it showed.
  void SetItem(ShopModel::DrawItemPtr item);
  const ShopModel::DrawItemPtr& Item() const { return _drawItem; }

  void OnPosition(float position) override;
  void OnDestroy() override { Reset(); }

 private:
  void Reset();
  void Init();

  ShopModel::DrawItemPtr _drawItem;
  // Filled by Init and emptied by Reset, which skips references that have become null.
  std::vector<engine::Ref<UIDrawUpItem>> upItems_;
  engine::Ref<engine::Image> BackImage, TitleIcon, FeaturedIcon, TipsIcon;
  engine::Ref<engine::Object> CastTrans, ItemListTrans;
  engine::Ref<engine::Object> UpPanel, KeysPanel, FreePanel;  // one of them stands beside the cast
  engine::Ref<DrawOddsView> Odds;
  // Init picks the hero position for card pool type 4 and the other one for the rest.
  engine::Vec2 FeaturedHeroPos{0}, FeaturedEquipPos{0};

  DESCRIBE(UILobbyDrawItem, engine::ListItem,
           FIELDS(BackImage, TitleIcon, FeaturedIcon, TipsIcon, CastTrans, ItemListTrans, UpPanel, KeysPanel,
                  FreePanel, Odds, FeaturedHeroPos, FeaturedEquipPos))
};

}  // namespace Game
