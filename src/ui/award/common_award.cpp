/*
 * Shows awards as framed tiles, as small icons or as plain pictures, mostly with views borrowed
 * from a pool. CommonAward picks a card tile or a big icon by the item's type and gives the old
 * one back first; UICommonAwardIcon does the same for one icon and reuses it while the item stays
 * the same. Both return what they hold in OnDestroy. UICommonItem is itself pooled and clears its
 * name and actions in OnReset.
 */
#include "ui/award/common_award.h"

#include <utility>

#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(CommonAward)
DESCRIBED(UICommonAwardIcon)
DESCRIBED(UICommonItem)

// ---------------------------------------------------------------- in a frame

void CommonAward::Init(int itemId, int num, Action awardFunc) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemId);
  // Checked before DropView, so an unknown item leaves the former view, number and action in
  // place.
  if (!item) return;
  DropView();
  itemId_ = itemId;
  itemType_ = item->GetItemType();
  const bool battle = itemType_ == ::Game::ItemType::Battle;
  const bool card = battle || itemType_ == ::Game::ItemType::Hero || itemType_ == ::Game::ItemType::Equip;
  if (card) {
    if (auto* tile = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem,
                                                                   AwardObjRoot.Get())) {
      // A battle item is looked up as a card by its own id, while hero and equip items name their
      // card in para1.
      tile->Init(battle ? itemId : item->para1, 1);
      tile->EnableTouch(false);
      objTransform_ = tile->Object();
    }
  } else if (auto* icon = UxShareManager::CreateShareUI<ItemIconBig>(UxShareManager::ItemIconBig,
                                                                     AwardObjRoot.Get())) {
    icon->Init(itemId, num);
    // The amount is written in TextItemNum below, so the icon does not show it a second time.
    icon->ShowAwardNum(false);
    objTransform_ = icon->Object();
  }
  onClickAwardFunc_ = std::move(awardFunc);
  ClickButton->interactable = onClickAwardFunc_ != nullptr;
  // The button takes the size of the view, as card tiles and icons can differ; without a view it
  // keeps its former size.
  if (objTransform_) ClickButton->Object().SetSize(objTransform_->Size());
  TextItemNum->SetText(Format("x{0}", num));
  BgItemName->SetActive(card);
}

void CommonAward::OnClickBtn() {
  // Runs a copy, because the action may call Init on this award and so replace the function that
  // is still running.
  if (const Action action = onClickAwardFunc_) action(this);
}

void CommonAward::ShowItemDesc() {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemId_);
  auto* tile = objTransform_ ? objTransform_->Get<CommonCardItem>() : nullptr;
  // Equip and hero cards have tips of their own, and a battle card uses those of its tile. An icon
  // has no CommonCardItem, so it falls through to the item's name and description.
  if (tile && itemType_ == ::Game::ItemType::Equip)
    UITools::ShowEquipTips(tile->GetBaseCard());
  else if (tile && itemType_ == ::Game::ItemType::Hero)
    UITools::ShowNpcTips(tile->GetBaseCard());
  else if (tile)
    tile->ShowItemTips();
  else if (item)
    UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

void CommonAward::DropView() {
  if (auto* view = objTransform_ ? objTransform_->Get<RecycleAsset>() : nullptr) view->DoRecycle();
  // Forgetting the view keeps a later DropView, such as the one in OnDestroy, from giving it back
  // twice.
  objTransform_ = nullptr;
}

void CommonAward::OnDestroy() {
  DropView();
}

// ---------------------------------------------------------------- icons

UICommonItemIconBase* UICommonAwardIcon::Create(CfgAwardItem item, engine::Object* parent,
                                                float scaleFactor) {
  const auto* cfg = Cfg_Item_JsonReader::GetConfig(item.id);
  if (!cfg) return nullptr;
  // Talent stones have an icon template of their own; all other types share one.
  auto* icon = UxShareManager::CreateShareUI<UICommonItemIconBase>(
      cfg->GetItemType() == ItemType::TalentStone ? UxShareManager::CommonTalentStoneIconItem
                                                  : UxShareManager::ItemIcon,
      parent);
  if (!icon) return nullptr;
  // Placed anew each time, since a pooled icon may still have the anchors, position and scale of
  // its last use.
  icon->Object().SetAnchors(engine::Vec2(0.5f), engine::Vec2(0.5f));
  icon->Object().SetAnchoredPosition(engine::Vec2(0));
  icon->Object().SetLocalScale(scaleFactor);
  icon->Init(item.id, item.num);
  return icon;
}

void UICommonAwardIcon::Dispose(engine::Object& parent) {
  for (UICommonItemIconBase* icon : parent.GetAllBelow<UICommonItemIconBase>(true)) icon->DoRecycle();
}

UICommonItemIconBase* UICommonAwardIcon::Icon() const {
  // An icon given back elsewhere, for example by Dispose, may still exist under another parent.
  // Without this test SetItem or OnDestroy would change or recycle an icon that somebody else now
  // uses.
  return icon_ && icon_->Object().Parent() == &Object() ? icon_.Get() : nullptr;
}

void UICommonAwardIcon::SetItem(CfgAwardItem item) {
  UICommonItemIconBase* icon = Icon();
  // The template depends on the item, so another id needs a new icon; with the same id the present
  // one is just filled again, say when 5 pieces become 8.
  if (icon && item_.id != item.id) {
    icon->DoRecycle();
    icon = nullptr;
  }
  item_ = item;
  if (icon)
    icon->Init(item.id, item.num);
  else
    icon_ = Create(item, &Object());
}

void UICommonAwardIcon::OnDestroy() {
  if (UICommonItemIconBase* icon = Icon()) icon->DoRecycle();
}

// ---------------------------------------------------------------- pictures

void UICommonItem::Init(int id, const std::string& iconPath, const std::string& typeIconPath,
                        const std::string& frameIconPath) {
  ID = id;
  Init(iconPath, typeIconPath, frameIconPath);
}

void UICommonItem::Init(const std::string& iconPath, const std::string& typeIconPath,
                        const std::string& frameIconPath) {
  const auto show = [](const engine::Ref<engine::Image>& image, const std::string& path) {
    if (image && !path.empty()) image->sprite = engine::FindSprite(path);
  };
  show(Icon, iconPath);
  show(TypeIcon, typeIconPath);
  show(FrameIcon, frameIconPath);
}

void UICommonItem::SetName(const std::string& name) {
  if (Name) Name->SetText(name);
}

void UICommonItem::OnClick() {
  // Copied for the same reason as in CommonAward: the action may set another, or recycle this
  // tile, whose OnReset empties click_.
  if (const Action action = click_) action(this);
}
void UICommonItem::OnLongClick() {
  if (const Action action = long_click_) action(this);
}

void UICommonItem::OnReset() {
  RecycleAsset::OnReset();
  SetName("");
  // Drops the actions with whatever they captured, so the tile's next user does not trigger those
  // of the last one.
  click_ = long_click_ = {};
}

}  // namespace Game
