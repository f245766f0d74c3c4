/*
 * Deals the won cards out in a row, one after another, and then offers the button to go on.
 * OnEnter starts two things side by side: the ShowCards routine, and a timer for ShowButton
 * reckoned from the number of cards. ShowCards first builds all items invisible and leaning, lets
 * the grid place them, and only then plays each one's animation. The timer and the routine share
 * CREATE_ITEM_AFTER_SECONDS, which keeps them in step.
 */
#include "tasks/ui_tutorial_level_reward_layer.h"

#include "engine/motion/tween.h"
#include "engine/ui/layout.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "ui/award/card_detail_cell.h"
#include "ui/parts/object_tools.h"

namespace Game {

DESCRIBED(UITutorialLevelRewardItem)
DESCRIBED(UITutorialLevelRewardLayer)

// ---------------------------------------------------------------- a card

void UITutorialLevelRewardItem::Init(const CardDetailPtr& cardDetail) {
  constexpr float kLeans = -18;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  engine::Object* made =
      assets.LoadPrefabNotPool(assets.FindPath("UI_Common_CardCell_Prefab"), CardDetailTrans.Get());
  if (auto* cell = made ? made->Get<UICardDetailCell>() : nullptr) cell->Init(cardDetail, true, false);
  // Invisible, leaning and without its shine: this is the state from which PlayRewardAnim starts,
  // so Init has to come first.
  CanvasGrp->alpha = 0;
  Object().SetLocalEuler({0, 0, kLeans});
  EffectObj->SetActive(false);
}

void UITutorialLevelRewardItem::PlayRewardAnim() {
  AudioMgr::PlayEffect("UiCard");
  // The shine waits until the card stands upright, while the fade runs alongside the turn.
  engine::RotateLocalTo(Object(), {0, 0, 0}, ROTATE_TIME).OnComplete(this, [this] {
    EffectObj->SetActive(true);
  });
  engine::FadeTo(*CanvasGrp, 1, ALPHA_FADE_TIME);
}

// ---------------------------------------------------------------- the row

void UITutorialLevelRewardLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  constexpr float kFade = 0.22f, kTitleMoves = 0.3f, TitleOffsetY = 60;
  const auto cards = intent->Extras().Get(CardDetailListKey);
  // The title's place in the layout is the goal. It is read before the title is put 60 units
  // lower, from where it moves back.
  const engine::Vec2 title = TitleTrans->AnchoredPosition();
  TitleTrans->SetAnchoredPosition({title.x, title.y - TitleOffsetY});
  engine::MoveAnchoredTo(*TitleTrans, title, kTitleMoves);
  ContinueButton->interactable = false;
  ContinueButtonTxt->CrossFade(0, 0);
  CanvasGrp->alpha = 0;
  engine::FadeTo(*CanvasGrp, 1, kFade);
  // The last card starts after one pause fewer than there are cards: five cards give 0.4 seconds,
  // and ITEM_ANIM_TIME makes it 0.8 until the button. The max keeps an empty list from wrapping
  // below zero in the unsigned subtraction.
  const float dealt = static_cast<float>(std::max<size_t>(cards.size(), 1) - 1) * CREATE_ITEM_AFTER_SECONDS;
  Invoke("button", dealt + ITEM_ANIM_TIME, 0, [this] { ShowButton(); });
  Run(ShowCards(cards));
}

// The cards are taken by value because the routine goes on after OnEnter has returned and its own
// list is gone.
engine::Routine UITutorialLevelRewardLayer::ShowCards(TutorialController::Cards cards) {
  std::vector<engine::Ref<UITutorialLevelRewardItem>> items;
  for (const CardDetailPtr& card : cards) {
    engine::Object* made = card ? GameObjectExpand::Clone(RewardItemPrefab.Get()) : nullptr;
    auto* item = made ? made->Get<UITutorialLevelRewardItem>() : nullptr;
    if (!item) continue;
    GameObjectExpand::AddChild(Grid.Get(), made, false);
    made->SetActive(true);
    AssetBundleManager::AddSpecialComponent(*made);
    item->Init(card);
    items.emplace_back(item);
  }
  // The grid needs the rest of this frame to lay out the new items; switched off earlier, it would
  // leave them unplaced.
  co_await engine::EndOfFrame();
  if (auto* grid = Grid->Get<engine::GridLayout>()) grid->SetEnabled(false);  // they stay where they are
  for (const engine::Ref<UITutorialLevelRewardItem>& item : items) {
    if (item) item->PlayRewardAnim();
    co_await engine::Seconds(CREATE_ITEM_AFTER_SECONDS);
  }
}

void UITutorialLevelRewardLayer::ShowButton() {
  constexpr float kFade = 0.22f;
  ContinueButtonTxt->CrossFade(1, kFade);
  // Clicks count only when the text has fully faded in.
  Invoke("ready", kFade, 0, [this] { ContinueButton->interactable = true; });
}

}  // namespace Game
