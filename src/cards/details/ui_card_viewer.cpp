#include "cards/details/ui_card_viewer.h"

#include <algorithm>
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
  placed_ = {0, 0};
}

void UICardViewer::LateUpdate() {
  constexpr float kTall = 0.6f;    // height to width: then the words stand below
  constexpr float kWords = 92;     // their height there
  constexpr float kShare = 0.45f;  // of the width, for a picture beside them
  constexpr float kEdge = 10;
  constexpr float kRoomy = 150;  // height that allows larger words
  const engine::Vec2 size = Object().Size();
  if (size == placed_) return;
  placed_ = size;
  const bool below = size.y > size.x * kTall;
  const float height = below ? size.y - kWords : size.y;
  const float width = below ? size.x : size.x * kShare;
  Picture->SetSize({width, height});
  const bool roomy = size.y > kRoomy;
  Name->font_size = (roomy ? 26 : 24) / Name->unit;
  Rules->font_size = (roomy ? 23 : 21) / Rules->unit;
  Name->align = below ? engine::TextAnchor::MiddleCenter : engine::TextAnchor::MiddleLeft;
  Rules->align = below ? engine::TextAnchor::UpperCenter : engine::TextAnchor::UpperLeft;
  const float words = Name->Object().Size().y + Rules->PreferredHeight(size.x - width - 2 * kEdge);
  if (below)
    Words->Stretch(kEdge, height, kEdge, kEdge);
  else  // in the middle beside it
    Words->Stretch(width + kEdge, std::max(kEdge, (size.y - words) / 2), kEdge, kEdge);
}

void UICardViewer::ShowGain(int gain) {
  Gain->Object().SetActive(gain > 0);
  Gain->SetText(Format("+{0}", gain));
}

void UICardViewer::OnItemClicked() {
  if (cardDetail_ && CardItemTrans) {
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
  if (cell_) cell_->Object().Destroy();
}

}  // namespace Game
