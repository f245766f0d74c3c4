/*
 * Draws a played card as a small tile, with a frame that tells whose card it was, and shows the
 * whole card while the tile is held. A long press raises the mask, loads a PvpCardView into the
 * preview panel of the history controller, places it beside the pointer and sets IsHold. The end
 * of the press clears that panel, greys the tile again and goes on to the release step, which
 * clears IsHold and, if the tile is still active, lets the controller carry on. Init must have set
 * the card before a press can do anything.
 */
#include "battle/view/history_card_view.h"

#include <algorithm>

#include "battle/core/battle_events.h"
#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/stage.h"
#include "battle/view/pvp_card_view.h"
#include "battle/view/screen_pointer.h"
#include "config/load_config_mgr.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(HistoryCardView)

namespace {

constexpr const char* kMine = "UI_Battle_RecordBorderBlue";
constexpr const char* kTheirs = "UI_Battle_RecordBorderRed";
constexpr engine::Color kGrey{0.749f, 0.749f, 0.749f, 1};
constexpr float kMargin = 24;  // of the large card to the edges of the screen

PvpHistoryCardController& History() {
  return Singleton<PvpHistoryCardController>::Ref();
}

}  // namespace

void HistoryCardView::Init(const PVP::CardPtr& card) {
  card_ = card;
  ImgFrame->sprite = engine::FindSprite(card->IsEnemy ? kTheirs : kMine);
  if (const std::string picture = PictureOfCard(card); !picture.empty())
    ImgSkill->sprite = UITools::LoadObject<engine::Sprite>(picture);
}

void HistoryCardView::OnRecycle() {
  RecycleAsset::OnRecycle();
  card_ = nullptr;
}

void HistoryCardView::SetGrayColor() {
  ImgFrame->color = ImgSkill->color = kGrey;
}

void HistoryCardView::SetLightColor() {
  ImgFrame->color = ImgSkill->color = engine::Color::White;
}

void HistoryCardView::OnBeginLongClickHistoryCard() {
  // A recycled tile holds no card, so a press on it ends here; CreateCardView relies on this and
  // reads card_ directly.
  if (!card_) return;
  MessageCenter::DispatchMessage(PVP::RoleEvent::ShowCardHistoryMask, true);
  CreateCardView();
  ResetPostion();
  SetLightColor();
  History().IsHold = true;
}

void HistoryCardView::OnEndLongClickHistoryCard() {
  MessageCenter::DispatchMessage(PVP::RoleEvent::ShowCardHistoryMask, false);
  if (engine::Object* panel = History().PanelCardHistoryPreview())
    PVP::Stage::Cards().ClearHistoryPreview(*panel);
  cardView_ = nullptr;
  SetGrayColor();
  OnReleaseClickHistoryCard();  // also when the finger has moved, or the tile was taken from under it
}

void HistoryCardView::OnReleaseClickHistoryCard() {
  History().IsHold = false;
  if (Object().Active()) History().ExecuteHistoryCard();  // else the strip is being cleared
}

void HistoryCardView::CreateCardView() {
  engine::Object* panel = History().PanelCardHistoryPreview();
  if (!panel) return;
  auto* view = AssetBundleManager::Instance().LoadPrefab<PvpCardView>(
      LoadConfigMgr::GetResourceCode(PvpCardModel::CardPrefabPath));
  if (!view) return;
  engine::Object& object = view->Object();
  object.SetName("historyCard_" + card_->Id);
  object.SetParent(panel);
  object.SetLocalScale(1);
  object.SetLocalEuler(engine::Vec3(0));
  card_->CardView = view;
  cardView_ = view;
  // True marks the view as history, which keeps DestoryCardView from filing the card a second
  // time.
  view->Init(card_, true);
}

/// Beside the finger, inside the screen.
void HistoryCardView::ResetPostion() {
  const engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  if (!cardView_ || !canvas) return;
  const engine::Vec2 point = PointerIn(*canvas);
  const engine::Vec2 size = cardView_->RootTransform->Size(), screen = canvas->Size();
  // Counted from the middle of the lower edge.
  const engine::Vec2 place = point + engine::Vec2(size.x / 2 + 50, screen.y / 2 - size.y / 2 - 50);
  // On a 1920 by 1080 canvas with a 400 by 600 card, the place may run from -736 to 736 across and
  // from 324 to 756 up. A pointer at (800, 0) asks for (1050, 190) and gets (736, 324). The card
  // must fit between the margins, or least would exceed most.
  const engine::Vec2 least{-screen.x / 2 + kMargin + size.x / 2, kMargin + size.y / 2};
  const engine::Vec2 most{screen.x / 2 - kMargin - size.x / 2, screen.y - kMargin - size.y / 2};
  cardView_->RootTransform->SetAnchoredPosition(glm::clamp(place, least, most));
}

}  // namespace Game
