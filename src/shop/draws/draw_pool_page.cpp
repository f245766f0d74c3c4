/*
 * Fills a pool's page with its pictures, its odds and a tile for each featured card, and shifts
 * the cast as the page moves. SetItem may be called again with another pool, so it first runs
 * Reset, which hides the optional icons and gives the tiles back for reuse, and then Init, which
 * shows only what the new pool has. The page owns no pool data; it reads the shared item it was
 * given.
 */
#include "shop/draws/draw_pool_page.h"

#include "cards/card_controller.h"
#include "model/cards/card_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIDrawUpItem)
DESCRIBED(UILobbyDrawItem)

void UIDrawUpItem::Init(int id, std::string_view iconPath, std::string_view typeIconPath,
                        std::string_view frameIconPath) {
  ID = id;
  SetPicture(Icon, iconPath);
  SetPicture(TypeIcon, typeIconPath);
  SetPicture(FrameIcon, frameIconPath);
  NameText->SetText(Singleton<CardModel>::Ref().GetCardName(id));
}

void UIDrawUpItem::OnClick() {
  if (click_) click_(*this);
}

void UILobbyDrawItem::SetItem(ShopModel::DrawItemPtr item) {
  _drawItem = std::move(item);
  Reset();
  Init();
}

void UILobbyDrawItem::Reset() {
  // Init only switches icons on and skips those with an empty path, so without this a picture of
  // the former pool would stay.
  for (engine::Image* icon : {TitleIcon.Get(), FeaturedIcon.Get(), TipsIcon.Get()})
    if (icon) icon->Object().SetActive(false);
  // The tiles are handed back before the list is cleared, since afterwards nothing here would know
  // them.
  for (const engine::Ref<UIDrawUpItem>& item : upItems_)
    if (item) item->DoRecycle();
  upItems_.clear();
}

void UILobbyDrawItem::Init() {
  if (!_drawItem) return;
  SetPicture(BackImage, _drawItem->ImagePath());
  const auto show = [](engine::Image& icon, const std::string& path) {
    if (path.empty()) return;
    icon.Object().SetActive(true);
    SetPicture(&icon, path);
  };
  show(*TitleIcon, _drawItem->TitleImagePath());
  show(*FeaturedIcon, _drawItem->FeaturedImagePath());
  show(*TipsIcon, _drawItem->TipsImagePath());
  constexpr int kFeaturesHero = 4;
  FeaturedIcon->Object().SetAnchoredPosition(_drawItem->CardPoolType == kFeaturesHero ? FeaturedHeroPos
                                                                                      : FeaturedEquipPos);

  // A pool whose cost item has an ID below 1 costs nothing. It gets the free panel and no odds,
  // even if it lists featured cards.
  const bool is_free = _drawItem->ConsumeItemID < 1;
  UpPanel->SetActive(!is_free && !_drawItem->UpItems.empty());
  KeysPanel->SetActive(!is_free && _drawItem->UpItems.empty());
  FreePanel->SetActive(is_free);
  Odds->Object().SetActive(!is_free);
  Odds->Show(_drawItem->ID);
  for (const ShopModel::DrawUpItem& up : _drawItem->UpItems) {
    auto* tile =
        UxShareManager::CreateShareUI<UIDrawUpItem>(UxShareManager::DrawCardUpItem, ItemListTrans.Get());
    // If a tile cannot be made the rest are given up too; the page stays usable with those already
    // added.
    if (!tile) return;
    tile->Init(up.ID, up.IconPath, up.TypeIconPath, up.RarityIconPath);
    tile->SetClickAction([](UIDrawUpItem& item) {
      if (const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(item.ID))
        CardController::ShowCardDetailInfoLayer(card);
    });
    upItems_.emplace_back(tile);
  }
}

/// The cast stands before the wall: it passes faster.
void UILobbyDrawItem::OnPosition(float position) {
  constexpr float kNearer = 0.15f;
  // The middle of the way, 0.5, gives no shift. On a page 1000 wide, position 1 gives x = +150 and
  // position 0 gives -150; y is left as it was.
  CastTrans->SetAnchoredPosition(
      {(position - 0.5f) * 2 * kNearer * Object().Size().x, CastTrans->AnchoredPosition().y});
}

}  // namespace Game
