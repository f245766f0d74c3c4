/*
 * Runs the dialogs in which a player picks one award, and the paging of the larger one. OnEnter of
 * the base turns the item records into offers_, then the derived layer calls CreateTiles, which
 * gives each tile the index of its offer. A tap goes to Choose, which stores that index and moves
 * the highlight, and the receive button passes what the derived Answer makes of it to the
 * callback. In the paged layer a drag or a button leads to TurnTo, which sets the target that
 * UIMutilAwardScrollRect glides towards. OnExit undoes what was hung on the pooled tiles.
 */
#include "ui/award/choose_award_layers.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/item_tables.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/text_format.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/award/award_items.h"
#include "ui/award/common_hero_and_equip_award.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(ChooseAwardLayer)
DESCRIBED(UISelectItemLayer)
DESCRIBED(UIMutilAwardScrollRect)
DESCRIBED(UISelectAwardLayer)

namespace {

constexpr float kSmallest = 0.001f;

// Grows the tile from almost nothing to full size, then swells it to 1.1 and back, 0.33 seconds in
// all: 0.25 + 0.01 + 0.03 + 0.04.
void PopIn(engine::Object& tile) {
  tile.SetLocalScale(kSmallest);
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(tile, 1, 0.25f).SetEase(engine::Ease::InExpo));
  pop.Wait(0.01f);
  pop.Append(engine::ScaleTo(tile, 1.1f, 0.03f).SetEase(engine::Ease::InExpo));
  pop.Append(engine::ScaleTo(tile, 1, 0.04f).SetEase(engine::Ease::InExpo));
}

/// The effect for a rarity, those of rarity 1 having none.
engine::Object* EffectFor(const std::vector<engine::Ref<engine::Object>>& effects, int rare) {
  // With three effects, rarity 2 takes index 0 and rarity 4 takes index 2; rarity 5 would be index
  // 3, past the end, and gets none.
  return rare >= 2 && rare - 2 < static_cast<int>(effects.size()) ? effects[rare - 2].Get() : nullptr;
}

engine::Object* Copy(const engine::Object& of, engine::Object* parent) {
  engine::Object* copy = engine::Template::Of(of)->Make(parent);
  copy->SetActive(true);
  return copy;
}

}  // namespace

// ---------------------------------------------------------------- choosing

void ChooseAwardLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  for (const Protocol::ItemRecord& record : extras.Get(ItemRecordInfoKey))
    offers_.push_back({record.itemid(), record.itemnum(), record.awardid(), record.awardselectid()});
  // Kept until the receive button uses it; closing by the close button never calls it.
  callback_ = extras.Get(CallbackKey);
  noReceiveTips = extras.Get(NoReceivedTips);
  BottomTipsTxt->Object().SetActive(extras.Get(BottomTipsVisible));
  HighlightBgEffectObj->SetActive(false);
  BtnReceive->interactable = false;
}

void ChooseAwardLayer::CreateTiles(bool isCanSelect, bool isSmall, bool defaulSkin) {
  // Without offers, or with an award that is not in the table, the rarity is 0 and no effect is
  // shown.
  const auto* award = offers_.empty() ? nullptr : Cfg_Award_JsonReader::GetConfig(offers_.front().awardId);
  const int rare = award ? award->rare : 0;
  for (size_t i = 0; i < offers_.size(); ++i) {
    const Offer& offer = offers_[i];
    engine::Object* shown = UxShareManager::CreateAward(offer.itemId, offer.itemNum, AwardsRoot.Get(),
                                                        isCanSelect, isSmall, defaulSkin);
    if (!shown) continue;
    // The second tile is the middle: with the default 184 and 120 the first three lie at -304, 0
    // and 304.
    shown->SetLocalPosition({(Spacing + CellWidth) * (static_cast<float>(i) - 1), 0, 0});
    PopIn(*shown);
    auto* tile = shown->Get<AwardTile>();
    if (!tile) continue;
    // The index into offers_, not the count of tiles made, so an offer skipped above does not
    // shift the choice of those after it.
    tile->ExtraData = static_cast<int>(i);
    tile->AwardSelectId = offer.awardSelectId;
    tile->SetClickAction(
        [this, shown = engine::Ref<engine::Object>(shown)](AwardTile& tapped) { Choose(tapped, shown); });
    tile->SetLongClickAction([this, name = shown->Name()](AwardTile& held) {
      engine::LogInfo("OnLongClick:{}", name);
      if (!touchEnabled) return;
      const std::shared_ptr<BaseCard> card = held.ShownCard();
      card ? ShowCardDetails(card) : held.ShowItemTips();
    });
    // Only card tiles get an effect of their own; as first sibling it is drawn behind the tile's
    // other parts.
    if (engine::Object* effect = tile->IsCardTile() ? EffectFor(BackRareEffects, rare) : nullptr) {
      back_effects_.push_back(Copy(*effect, shown));
      back_effects_.back()->SetAsFirstSibling();
    }
  }
  ShowFrontEffect(rare);
  touchEnabled = true;
  TouchCanvasGrp->takes_touches = true;
}

void ChooseAwardLayer::ShowFrontEffect(int rare) {
  if (engine::Object* effect = EffectFor(FrontRareEffects, rare))
    Copy(*effect, CardRarityFrontEffectTrans.Get())->ResetLocal();
}

void ChooseAwardLayer::Choose(AwardTile& tile, const engine::Ref<engine::Object>& shown) {
  // A second tap on the chosen tile ends here, so the highlight does not start over.
  if (tile.NotCanSelected || tile.ExtraData == selectedIndex || !shown) return;
  selectedIndex = tile.ExtraData;
  engine::KillTweens(*shown, true);        // it may still be popping in
  HighlightBgEffectObj->SetActive(false);  // its effect begins anew
  HighlightBgEffectObj->SetActive(true);
  UITools::AddChildToParent(shown.Get(), HighlightBgEffectObj.Get());
  HighlightBgEffectObj->SetAsFirstSibling();
  PlaceHighlight(tile);
  // An answer of 0 means nothing was chosen, so an offer whose id is 0 leaves the button off.
  BtnReceive->interactable = Answer(Chosen()) > 0;
  AudioMgr::PlayEffect("Btn001");
}

void ChooseAwardLayer::OnClickReceiveBtn() {
  // With such a text the layer stays open and the callback is kept, so each tap only shows the
  // text again.
  if (!noReceiveTips.empty()) {
    ToastManage::MakeUIText(noReceiveTips);
    return;
  }
  if (!callback_) return;
  // Taking the callback out of the member makes a second tap find none, so it answers once. The
  // local copy and the index, both taken before CloseSelf, no longer depend on the layer when the
  // answer is given.
  const auto answer = std::exchange(callback_, {});
  const int chosen = Answer(Chosen());
  CloseSelf();
  answer(chosen);
}

void ChooseAwardLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // The highlight may be a child of the chosen tile and would go into the pool with it, so it
  // comes back to the layer before the tiles are recycled.
  HighlightBgEffectObj->SetParent(&Object());
  for (const engine::Ref<engine::Object>& effect : back_effects_)  // lent to pooled tiles
    if (effect) effect->DestroyNow();
  const auto tiles = AwardsRoot->Children();
  // Goes over a copy of the list, as recycling a tile can take it out of its parent's children
  // during the loop.
  for (engine::Object* tile : std::vector(tiles.begin(), tiles.end())) {
    engine::DropTweens(*tile);
    if (auto* pooled = tile->Get<RecycleAsset>()) pooled->DoRecycle();
  }
}

// ---------------------------------------------------------------- a few

void UISelectItemLayer::OnEnter(const IntentPtr& intent) {
  ChooseAwardLayer::OnEnter(intent);
  CreateTiles(false, false, true);
  for (engine::Object* button : {&*CloseBtn, &BtnReceive->Object()}) {
    button->SetLocalScale(kSmallest);
    engine::ScaleTo(*button, 1, 0.25f).SetEase(engine::Ease::Linear);
  }
}

void UISelectItemLayer::PlaceHighlight(const AwardTile& tile) {
  const auto* card = dynamic_cast<const CommonHeroAndEquipAward*>(&tile);
  if (!card) return;
  // An item card takes the highlight at its own size, 4 up; other cards need it a tenth taller and
  // 14 lower. Tiles that are not cards returned above and keep it as it lies.
  const bool thing = card->GetCardDetail()->ty == CardDetailType::ItemCard;
  HighlightBgEffectObj->SetAnchoredPosition({0, thing ? 4 : -14});
  HighlightBgEffectObj->SetLocalScale({1, thing ? 1 : 1.1f, 1});
}

// ---------------------------------------------------------------- page by page

bool UIMutilAwardScrollRect::WantsDrag(engine::Vec2 direction) const {
  // Only a drag that is more sideways than upright is wanted; an exact diagonal is not.
  return std::abs(direction.x) > std::abs(direction.y);
}

void UIMutilAwardScrollRect::OnBeginDrag(const engine::PointerEvent& event) {
  // While this is set, Update leaves the scroll position alone, so gliding does not pull against
  // the finger. OnDisable clears it too, for a drag whose end never arrives.
  isDrag = true;
  beginMove_X = event.In(Object()).x;
}

void UIMutilAwardScrollRect::OnEndDrag(const engine::PointerEvent& event) {
  isDrag = false;
  const auto& move = event.In(Object()).x - beginMove_X > 100 ? LeftMove : RightMove;
  if (!event.cancelled && move) move();
}

void UIMutilAwardScrollRect::Update() {
  if (isDrag || !sRect) return;
  const float now = sRect->NormalizedPosition().x;
  // At 0.02 seconds a frame and a smooting of 5, each frame covers a tenth of what is left. The
  // cap at 1 makes a frame of 0.2 seconds or longer land on the target instead of shooting past
  // it.
  const float share = std::min(1.f, engine::World::Get().Time.delta * smooting);
  sRect->SetNormalizedPosition({now + (targetPos_ - now) * share, 0});
}

void UISelectAwardLayer::OnEnter(const IntentPtr& intent) {
  ChooseAwardLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  if (!extras.Has(ItemRecordInfoKey)) return;
  itemId_ = extras.Get(ItemIdKey);
  small_ = extras.Get(IsSmall);
  Grid->padding[1] = small_ ? -30 : -100;
  // TilesPerPage reads the rows, so they must be set before FillPages counts the pages.
  Grid->rows = small_ ? 2 : 1;
  TitleInfo->SetActive(small_);
  uIMutilAwardScrollRect->LeftMove = [this] { OnClickLeftPage(); };
  uIMutilAwardScrollRect->RightMove = [this] { OnClickRightPage(); };
  // Must come before FillPages, which fills up with empty places according to the children already
  // under AwardsRoot.
  CreateTiles(true, small_, true);
  FillPages();
  FillTitle();
}

/// Cards have their progress below them, and the upper of two rows touches the list's edge.
void UISelectAwardLayer::PlaceHighlight(const AwardTile& tile) {
  const bool tall = !small_ && dynamic_cast<const CommonHeroAndEquipAward*>(&tile);
  HighlightBgEffectObj->SetLocalScale(engine::Vec3(1, small_ ? 0.95f : tall ? 1.1f : 1, 1));
  HighlightBgEffectObj->SetAnchoredPosition({0, small_ ? -6 : tall ? -14 : 0});
}

void UISelectAwardLayer::FillPages() {
  const int count = static_cast<int>(offers_.size());
  // Rounds up: 12 offers at 5 to a page give (12 + 4) / 5 = 3 pages, and the loop below adds 3
  // empty places to reach 15. No offers give 0 pages.
  PageIndex = (count + TilesPerPage() - 1) / TilesPerPage();
  CurrPageIndex = 1;
  // Whole pages, so that each comes to rest in the window.
  for (int seats = PageIndex * TilesPerPage() - static_cast<int>(AwardsRoot->Children().size()); seats > 0;
       --seats)
    Copy(*NullObj, AwardsRoot.Get());
  SetScrollButtons();
  PageView->Init(PageIndex, 0);
}

void UISelectAwardLayer::FillTitle() {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemId_);
  Title->SetText(
      Format(LanguageMgr::LanguageUI("UI_PVP_SelectItemLayer_Prefab_5"), item ? item->itemName() : ""));
  TextTitleNum->SetText(std::to_string(ResItemNum));
  SetPicture(Icon, item ? item->icon : "");
}

void UISelectAwardLayer::TurnTo(int page) {
  // Hides the highlight while the pages move; Update brings it back once the time since lastTime
  // has passed.
  isHideEffect = true;
  lastTime = engine::World::Get().Time.real_now;
  // The inner max keeps the upper bound from falling below 1 when there are no pages, which
  // std::clamp does not allow.
  CurrPageIndex = std::clamp(page, 1, std::max(1, PageIndex));
  // Of 3 pages, the second lies at (2 - 1) / (3 - 1) = 0.5. A single page stays at 0, which also
  // avoids dividing by zero.
  uIMutilAwardScrollRect->targetPos_ =
      PageIndex > 1 ? static_cast<float>(CurrPageIndex - 1) / static_cast<float>(PageIndex - 1) : 0;
  SetScrollButtons();
  // PageView counts pages from 0, this layer from 1.
  PageView->OnSnapPageItem(CurrPageIndex - 1);
  HighlightBgEffectObj->SetActive(false);
}

void UISelectAwardLayer::SetScrollButtons() {
  BtnLeftScroller->interactable = CurrPageIndex > 1;
  BtnRightScroller->interactable = CurrPageIndex < PageIndex;
}

void UISelectAwardLayer::Update() {
  if (!isHideEffect || engine::World::Get().Time.real_now - lastTime <= 0.65) return;
  // Offer 7 at 5 to a page is on page 7 / 5 + 1 = 2. On another page the flag stays set, so the
  // highlight returns once the player turns back.
  if (selectedIndex < 0 || selectedIndex / TilesPerPage() + 1 != CurrPageIndex) return;
  HighlightBgEffectObj->SetActive(true);
  isHideEffect = false;
}

void UISelectAwardLayer::HideSomeObject() {
  for (engine::Object* object : {&BtnLeftScroller->Object(), &BtnRightScroller->Object(), &*AwardsRoot,
                                 &*Btns, &PageView->Object(), &BottomTipsTxt->Object(), &*TitleInfo})
    object->SetActive(false);
}

void UISelectAwardLayer::OnAnimFinishEvent() {
  // Only now can a touch close the layer, after the animation has run to its end.
  BtnTouchClose->SetActive(true);
}
void UISelectAwardLayer::OnAnimHideTitleEvent() {
  TitleEffectObj->SetActive(false);
}
void UISelectAwardLayer::OnAnimTitleNumEvent(float seconds) {
  TextTitleNumAnim->Do(TextTitleNum.Get(), seconds, 0);
}

}  // namespace Game
