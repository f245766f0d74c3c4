/*
 * Lets the player choose which rarity to exchange and leads on to the dialog where the cards are
 * picked. On entering, the dialog fills its items with counts from CardExchangeData and gives them
 * one common highlight and a callback; a tapped item moves the highlight to itself and reports its
 * rarity, which Next then uses. An item with no exchanges left today refuses the tap, so the
 * earlier choice stands.
 */
#include "social/exchange_rarity.h"

#include <string>
#include <utility>

#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/people/moment_model.h"
#include "model/player/reports.h"
#include "social/exchange_layer.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIFriendGroupCardExchangeRarityItem)
DESCRIBED(UIFriendGroupCardExchangeChooseRarity)

namespace {

using CardExchangeData = MomentModel::CardExchangeData;

}  // namespace

void UIFriendGroupCardExchangeRarityItem::Init(int exchangeNum, int leftCount, int limitCount, bool highlight,
                                               Action onSelected) {
  _leftCount = leftCount;
  _onSelected = std::move(onSelected);
  UITools::Gray(leftCount < 1, ItemButton->Get<engine::Image>());
  ExchangeNumTxt->SetText("x" + std::to_string(exchangeNum));
  // With 2 of 3 left the text is "2/3"; from 0 down the wording of word 14 takes its place, in red
  // instead of green.
  LeftCountTxt->SetText(leftCount > 0 ? std::to_string(leftCount) + "/" + std::to_string(limitCount)
                                      : Format(ExchangeWord(14), leftCount, limitCount));
  LeftCountTxt->color =
      leftCount > 0 ? engine::Color{0.24f, 0.48f, 0.13f, 1} : engine::Color{0.84f, 0.29f, 0.17f, 1};
  if (highlight) SetHighlight();
}

// Moving the one shared object here also takes it away from the item that had it, so nothing has
// to be switched off there.
void UIFriendGroupCardExchangeRarityItem::SetHighlight() {
  HighlightTrans->SetActive(true);
  HighlightTrans->SetParent(&Object(), false);
  HighlightTrans->SetAsFirstSibling();
  HighlightTrans->SetAnchoredPosition({0, 0});
}

// Relies on the count that Init stored and does not ask the model again. The message is word 14
// less the rarity, so 11 for rarity 3.
bool UIFriendGroupCardExchangeRarityItem::CheckLimited(bool withTips) const {
  if (_leftCount > 0) return false;
  if (withTips) ToastManage::MakeUIText(ExchangeWord(14 - Rarity));
  return true;
}

void UIFriendGroupCardExchangeRarityItem::OnItemSelected() {
  // Leaves before the highlight moves and before the callback, so highlight and chosen rarity stay
  // in step.
  if (CheckLimited(true)) return PlayLimitedAnimation();
  SetHighlight();
  if (_onSelected) _onSelected(static_cast<Constant::CardRarity>(Rarity));
}

void UIFriendGroupCardExchangeRarityItem::PlayLimitedAnimation() {
  constexpr float kScaleTime = 0.4f;
  engine::Object& count = LeftCountTxt->Object();
  // Repeated taps would otherwise run several pulses on the same text. The new one grows from
  // whatever scale it finds to 1.5 and ends at 1, so an interrupted pulse leaves no lasting size.
  engine::KillTweens(count);
  engine::Sequence pulse;
  pulse.Append(engine::ScaleTo(count, 1.5f, kScaleTime).SetEase(engine::Ease::OutExpo));
  pulse.Append(engine::ScaleTo(count, 1, kScaleTime).SetEase(engine::Ease::InExpo));
  pulse.SetTarget(count);
}

void UIFriendGroupCardExchangeChooseRarity::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  ReportDoing(Constant::EnumGameModelType::CardExchange);
  for (size_t i = 0; i < RarityItems.size(); ++i) {
    const int rarity = static_cast<int>(i) + 1, left = CardExchangeData::GetCardExchangeLeftCount(rarity);
    // The last rarity with exchanges left wins: counts of 2, 1 and 0 choose rarity 2, counts of 2,
    // 0 and 1 choose rarity 3. The highlight ends on the same item, as Init moves it under the
    // same condition.
    if (left > 0) _rarity = static_cast<Constant::CardRarity>(rarity);
    // Must come before Init, which may already move the highlight.
    RarityItems[i]->HighlightTrans = HighlightTrans;
    RarityItems[i]->Init(CardExchangeData::GetExchangedCardNum(rarity), left,
                         CardExchangeData::GetCardExchangeLimitCount(rarity), left > 0,
                         [this](Constant::CardRarity chosen) { _rarity = chosen; });
  }
}

void UIFriendGroupCardExchangeChooseRarity::OnExit() {
  BaseDialogLayer::OnExit();
  ReportDoing(Constant::EnumGameModelType::Moments);
}

void UIFriendGroupCardExchangeChooseRarity::OnNextClicked() {
  const int rarity = static_cast<int>(_rarity);
  // A rarity with an exchange under way is refused and this dialog stays open for another choice.
  // The word is 18 less the rarity, so 17 for rarity 1 and 15 for rarity 3.
  if (Singleton<MomentModel>::Ref().CardExchangeModel.HasOngoingExchange(rarity))
    return ToastManage::MakeUIText(ExchangeWord(18 - rarity));
  // What follows uses the local copy of the rarity and no member of the closed dialog.
  CloseSelf();
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUp,
                          Bundle().Put(UIFriendGroupCardExchange::FilterRarityKey, rarity));
}

void UIFriendGroupCardExchangeChooseRarity::OnClickTips() {
  UIFriendGroupCardExchange::OnClickTips();
}

}  // namespace Game
