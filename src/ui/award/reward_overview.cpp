/*
 * Shows a list of rewards in rows below a title. The layer first brings in the title, then gives
 * the list to the scroll view, and each row takes its share of that list by its index and fills
 * its boxes. A reward item fades and rises into place the first time its box is filled, and on
 * later fillings it appears at once, reusing its tile where the kind allows. Touches stay off
 * while the first rows come in.
 */
#include "ui/award/reward_overview.h"

#include <algorithm>

#include "engine/core/template.h"
#include "engine/motion/tween.h"
#include "ui/award/award_items.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

DESCRIBED(UICommonRewardOverviewItem)
DESCRIBED(UICommonRewardOverviewLineItem)
DESCRIBED(UICommonRewardOverviewLayer)

// ---------------------------------------------------------------- one reward

void UICommonRewardOverviewItem::Init(int itemId, int num, engine::Vec3 position, float time,
                                      float delayTime) {
  // A reused item may still be waiting for an earlier start, which would move it after the new
  // values are set.
  CancelInvoke("PlayRewardAnim");
  InitRewardItem(itemId, num, engine::Vec3(0), RewardTrans.Get());
  animTime = time;
  moveToY = position.y;
  // No time means no animation: the item stands at its final place, fully opaque.
  if (animTime <= 0) {
    CanvasGrp->alpha = 1;
    Object().SetLocalPosition(position);
    return;
  }
  CanvasGrp->alpha = INIT_ALPHA_VALUE;
  Object().SetLocalPosition(position - engine::Vec3(0, Y_OFFSET, 0));
  // A negative delay with a positive time leaves the item low and at its starting opacity until
  // PlayRewardAnim is called.
  if (delayTime < 0) return;
  // Hidden until its turn; PlayRewardAnim switches it on again.
  Object().SetActive(false);
  Invoke("PlayRewardAnim", delayTime, 0, [this] { PlayRewardAnim(); });
}

void UICommonRewardOverviewItem::PlayRewardAnim() {
  Object().SetActive(true);
  engine::MoveLocalTo(Object(), engine::Axis::Y, moveToY, animTime);
  engine::FadeTo(*CanvasGrp, 1, animTime);
}

// Keeps the present tile if it can show the new item: a CommonAwardItem for coins, unless the
// object is also a CommonSkinAward, and a CommonCardItem for heroes and equipment. Everything else
// is recycled and made anew. `position` and `parent` matter only for a new tile.
void UICommonRewardOverviewItem::InitRewardItem(int itemId, int num, engine::Vec3 position,
                                                engine::Object* parent) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemId);
  if (awardObj && item) {
    const ItemType type = item->GetItemType();
    const bool plain = type == ItemType::Coin && !awardObj->Get<CommonSkinAward>();
    if (auto* tile = plain ? awardObj->Get<CommonAwardItem>() : nullptr) {
      // The tile was not recycled, so it has to be reset by hand before it takes the new item.
      tile->OnReset();
      return tile->Init(itemId, num);
    }
    const bool card = type == ItemType::Hero || type == ItemType::Equip;
    if (auto* tile = card ? awardObj->Get<CommonCardItem>() : nullptr) {
      tile->OnReset();
      tile->Init(itemId);
      tile->ShowProgress(false);
      tile->SetShowAwardNum(true, num);
      return;
    }
  }
  DoRecycle();
  awardObj = UxShareManager::CreateAward(itemId, num, parent, false, false, false);
  if (!awardObj) return;
  awardObj->SetLocalPosition(position);
  awardObj->SetLocalScale(1);
}

void UICommonRewardOverviewItem::DoRecycle() {
  if (auto* tile = awardObj ? awardObj->Get<RecycleAsset>() : nullptr) tile->DoRecycle();
  // Forgotten even when the object has no RecycleAsset, so the next Init makes a new one.
  awardObj = nullptr;
}

// ---------------------------------------------------------------- a row of them

void UICommonRewardOverviewLineItem::InitLineItems(int index) {
  const auto rewards = List()->data.To<std::vector<CfgAwardItem>>();
  const int slots = static_cast<int>(Boxes.size()), count = static_cast<int>(rewards.size());
  for (int i = 0; i < slots; ++i) {
    engine::Object& box = *Boxes[i];
    auto* reward = box.GetBelow<UICommonRewardOverviewItem>(true);
    // With 5 boxes, box 2 of row 1 shows reward 7.
    const int at = index * slots + i;
    if (at >= count) {
      // With 3 rewards in 5 boxes the last two boxes are switched off. With 7 rewards the boxes
      // left over in the second row stay active but empty, so they keep their places.
      box.SetActive(count >= slots);  // a short list has no empty boxes
      if (reward) reward->Object().SetActive(false);
      continue;
    }
    box.SetActive(true);
    // Only a box that has never held a reward, in one of the first rows, is animated. Rows
    // refilled while scrolling show their rewards at once.
    const bool comes = !reward && index < maxVisibleLines_;
    if (!reward) {
      engine::Object* made = engine::Template::Of(*RewardItemPrefab)->Make(&box);
      made->ResetLocal();
      reward = made->Get<UICommonRewardOverviewItem>();
    }
    reward->Object().SetActive(true);
    // Each box starts a fifth of ITEM_ANIM_TIME after the one before and each row a whole one
    // later: box 2 of row 1 waits 1.4 times ITEM_ANIM_TIME.
    const float delay =
        static_cast<float>(index) * ITEM_ANIM_TIME + static_cast<float>(i) * ITEM_ANIM_TIME / 5;
    reward->Init(rewards[at].id, rewards[at].num, engine::Vec3(0), comes ? ITEM_ANIM_TIME : -1,
                 comes ? delay : -1);
  }
}

// ---------------------------------------------------------------- the overview

void UICommonRewardOverviewLayer::Awake() {
  // Kept because InitUI moves the title; starting from the stored place keeps the offset from
  // adding up when the layer is entered again.
  titleTransInitPos_ = TitleTrans->LocalPosition();
}

void UICommonRewardOverviewLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  itemCardList_ = intent->Extras().Get(ItemCardListKey);
  constraintColumnCount_ = intent->Extras().Get(ConstraintColumnCountKey);
  InitUI();
}

void UICommonRewardOverviewLayer::InitUI() {
  TitleTrans->SetLocalPosition(titleTransInitPos_ - engine::Vec3(0, TitleOffsetY, 0));
  TitleCanvasGrp->alpha = 0;
  // Empties the list first, so no rows of an earlier visit are seen while the title comes in.
  ScrollView->SetCount(0);
  SetTouchEnabled(false);
  const int count = static_cast<int>(itemCardList_.size());
  const int columns = std::min(constraintColumnCount_, count);
  // Rounds up: 7 rewards in 5 columns make 2 lines. An empty list gives 0 columns and must not
  // reach the division. Rows pick their rewards by their number of boxes, so for longer lists the
  // column count has to match it.
  const int lines = columns > 0 ? (count + columns - 1) / columns : 0;

  engine::Sequence title;
  title.Wait(DELAY_TIME);
  title.Append(engine::MoveLocalTo(*TitleTrans, engine::Axis::Y, titleTransInitPos_.y, TITLE_ANIM_TIME));
  title.Join(engine::FadeTo(*TitleCanvasGrp, 1, TITLE_ANIM_TIME));
  title.OnComplete(this, [this, lines] {
    // The data must be set before the count, because the rows read it as they are filled.
    ScrollView->data = itemCardList_;
    ScrollView->SetCount(lines);
  });
  // The wait grows with the lines up to MAX_LINES and is counted from this call: 2 lines wait
  // twice ITEM_ANIM_TIME.
  Invoke("SetTouchEnabled", static_cast<float>(std::min(lines, MAX_LINES)) * ITEM_ANIM_TIME, 0,
         [this] { SetTouchEnabled(true); });
}

/// The list fills itself meanwhile, so it is not disabled.
void UICommonRewardOverviewLayer::SetTouchEnabled(bool enabled) {
  // Switches the list and the close button together, so the button cannot close the layer while
  // touches are off.
  ScrollView->Object().GetOrAdd<engine::CanvasGroup>().takes_touches = enabled;
  CloseButton->interactable = enabled;
}

}  // namespace Game
