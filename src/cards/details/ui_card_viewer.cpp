/*
 * Shows one card with its picture, name and rules, and opens a larger cell when it is tapped.
 * SetCardDetail stores the detail that OnItemClicked later gives to the cell. The tap announces
 * the zoom through CardZoomInEvent, and the same event with false hides the cell again.
 */
#include "cards/details/ui_card_viewer.h"

#include <utility>

#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/message_center.h"
#include "foundation/text_format.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UICardViewer)

void UICardViewer::SetCardDetail(CardDetailPtr cardDetail) {
  cardDetail_ = std::move(cardDetail);
  if (!cardDetail_) return;
  SetPicture(Icon, cardDetail_->icon);
  Super->SetActive(cardDetail_->ty == CardDetailType::SuperCard);
  Cost->SetActive(cardDetail_->ty == CardDetailType::SkillCard);
  TextCost->SetText(std::to_string(cardDetail_->mp));
  Name->SetText(cardDetail_->name);
  Rules->SetText(cardDetail_->desc);
}

void UICardViewer::LateUpdate() {
  constexpr float kRoomy = 320;  // height that allows larger words
  constexpr float kEdge = 6;
  const bool roomy = Object().Size().y > kRoomy;
  // The layout is redone only when the height crosses 320, not on each frame.
  if (roomy == roomy_) return;
  roomy_ = roomy;
  const float words = roomy ? 146 : 116;
  Words->SetHeight(words);
  // The picture's last margin equals the height of the words, so the two change together.
  Picture->Stretch(kEdge, kEdge, kEdge, words);
  Name->font_size = (roomy ? 29 : 26) / Name->unit;
  Rules->font_size = (roomy ? 25 : 22) / Rules->unit;
}

void UICardViewer::ShowGain(int gain) {
  Gain->Object().SetActive(gain > 0);
  Gain->SetText(Format("+{0}", gain));
}

void UICardViewer::OnItemClicked() {
  if (cardDetail_ && CardItemTrans) {
    // The cell is made at the first tap and reused afterwards. If it could not be made, the next
    // tap tries again.
    if (!cell_) {
      AssetBundleManager& assets = AssetBundleManager::Instance();
      engine::Object* made =
          assets.LoadPrefabNotPool(assets.FindPath("UI_Common_CardCell_Prefab"), CardItemTrans.Get());
      cell_ = made ? made->Get<UICardDetailCell>() : nullptr;
    }
    if (cell_) {
      cell_->Object().SetActive(true);
      cell_->Init(cardDetail_, true, true);
      constexpr float kFrom = 0.5f, kTime = 0.18f;
      // Starts at half size; OutBack carries it slightly past full size before it settles.
      cell_->Object().SetLocalScale(kFrom);
      engine::ScaleTo(cell_->Object(), 1, kTime).SetEase(engine::Ease::OutBack);
    }
  }
  MessageCenter::DispatchMessage(CardZoomInEvent, true);
}

void UICardViewer::OnCardZoomInEvent(bool zoomed) {
  if (!zoomed && cell_) cell_->Object().SetActive(false);
}

void UICardViewer::OnDestroy() {
  // The cell hangs under CardItemTrans and was loaded outside the pool, so it is destroyed here
  // along with its viewer.
  if (cell_) cell_->Object().Destroy();
}

}  // namespace Game
