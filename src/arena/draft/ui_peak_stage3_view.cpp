/*
 * Lets the player arrange his drafted lineup, and sends it to the server after each move and once
 * more when he is ready. Start takes the lineup from PeakModel, registers it with TeamLineupModel
 * and fills the boxes; the later steps all work on that same _teamLineup. Clicks and moves only
 * send requests, and the screen reacts when the replies arrive: 1481 marks a side as ready, 1482
 * confirms a talent. ShowReady also decides whose clock runs, and stops it when both sides are
 * ready.
 */
#include "arena/draft/ui_peak_stage3_view.h"

#include <algorithm>

#include "cards/choose/ui_talent_overview_layer.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/talent_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

DESCRIBED(UIPeakStage3View)

void UIPeakStage3View::Start() {
  TextTimerTitle->SetText(LanguageMgr::LanguageUI("UI_Lobby_PeakStage_3_Prefab_4"));
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  _teamLineup = peak.ChangeTeamLineupData();
  Singleton<TeamLineupModel>::Ref().SetPeakTeamLineup(_teamLineup);
  // Each box learns its kind, its index and the drag layer before ShowLineup puts tiles into it.
  // The index is the one that ShowLineup uses for the members and items.
  for (const auto& [kind, boxes] : {std::pair{CardItemType::HeroCard, &BoxHeros},
                                    {CardItemType::EquipCard, &BoxEquips},
                                    {CardItemType::ItemCard, &BoxItems}})
    for (size_t i = 0; i < boxes->size(); ++i) (*boxes)[i]->Init(kind, i, *DragLayer);
  ShowLineup();
  // These must be hidden before the ready users are replayed below, because ShowReady only ever
  // switches them on and then reads both ready marks back.
  for (const engine::Ref<engine::Object>& part : {TranReadyLeft, TranReadyRight, PanelSelectCard})
    part->SetActive(false);
  for (const int user : peak.GetReadyUsers()) ShowReady(user);
  ShowTimer(true);
  constexpr float kSeconds = 0.2f, kScale = 0.8f;
  // The clock starts invisible and at 0.8 of its size, then fades in and grows to full size within
  // the same 0.2 seconds.
  TimerCanvasGrp->alpha = 0;
  TimerCanvasGrp->Object().SetLocalScale(kScale);
  engine::FadeTo(*TimerCanvasGrp, 1, kSeconds);
  engine::ScaleTo(TimerCanvasGrp->Object(), 1, kSeconds);
  if (!tips.empty()) tips.front()->SetActive(PeakController::HasTalents());
}

void UIPeakStage3View::OnDestroy() {
  // The talent dialog is a layer of its own, so it has to be closed along with this view.
  LayerManager::Close(LayerType::UI_Common_Hero_Talent_Layer);
  for (const auto* boxes : {&BoxHeros, &BoxEquips, &BoxItems})
    for (const auto& box : *boxes)
      if (box) box->Clear();
}

// ---------------------------------------------------------------- the cards

void UIPeakStage3View::ShowLineup() {
  const auto make = [] {
    return UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem);
  };
  // All three kinds of card share this last step: the marks are hidden first, then the box
  // receives the tile.
  const auto settle = [](TeamLineupDragAction& box, CommonCardItem& tile) {
    tile.HideRarity();
    tile.HideStar();
    tile.HideLv(true);
    box.SetTile(tile);
  };
  const bool has_talents = PeakController::HasTalents();
  const auto& members = _teamLineup->teamLineupMembers;
  // The shorter list sets the limit: with three members and five boxes only places 0 to 2 are
  // filled.
  for (size_t i = 0; i < std::min(members.size(), BoxHeros.size()); ++i) {
    const auto& member = members[i];
    // An ID of 0 means an empty place and makes no tile. Hero and equipment are tested separately,
    // so equipment can lie in a place without a hero.
    if (auto* hero = member.roleID ? make() : nullptr) {
      hero->Init(member.roleID, member.roleLv, member.skinID, -1, member.talentID);
      hero->SetTalentPositionOffset({-8, 18}, 1.08f);
      // With the automatic refresh off, the talent icon changes only where this view sets it: here
      // and in OnRsp1482.
      hero->SetAutoRefreshTalent(false);
      hero->SetTalentActive(has_talents);
      if (has_talents) {
        hero->SetTalentIcon(member.talentID);
        // The hero's ID is asked of the tapped tile and not taken from the place i, so it stays
        // right after tiles have changed places.
        hero->SetClickAction([this](CommonCardItem* tapped) { ShowTalentDialog(tapped->GetID()); });
      }
      settle(*BoxHeros[i], *hero);
    }
    // The loop is bounded by the hero boxes alone, so the equipment boxes need their own check.
    if (auto* equip = member.equipID && i < BoxEquips.size() ? make() : nullptr) {
      equip->Init(member.equipID, member.equipLv, -1, 0);
      settle(*BoxEquips[i], *equip);
    }
  }
  for (size_t i = 0; i < std::min(_teamLineup->itemIDs.size(), BoxItems.size()); ++i)
    if (auto* item = _teamLineup->itemIDs[i] ? make() : nullptr) {
      item->Init(_teamLineup->itemIDs[i], -1, -1, 0);
      settle(*BoxItems[i], *item);
    }
  ColorEquipment();
}

// Equipment takes the frame colour of the hero with the same index, or colour 0 if that place has
// no hero or the hero has no base card. It has to run again after each move, since either half of
// a pair may have changed.
void UIPeakStage3View::ColorEquipment() {
  for (size_t i = 0; i < std::min(BoxEquips.size(), BoxHeros.size()); ++i) {
    CommonCardBase *equip = BoxEquips[i]->Tile(), *hero = BoxHeros[i]->Tile();
    if (equip) equip->RefreshImgFrameBg(hero && hero->GetBaseCard() ? hero->GetBaseCard()->colorTy : 0);
  }
}

// The whole lineup goes out each time, not just the difference; `what` tells a mere change from
// the final word.
void UIPeakStage3View::Send(PeakController::LineUp what) {
  Singleton<PeakController>::Ref().OnReq1481(TeamLineupModel::ChangeTeamLineup2Protocol(*_teamLineup), what);
}

void UIPeakStage3View::OnCardsMoved() {
  ColorEquipment();
  Send(PeakController::LineUp::Change);
}

void UIPeakStage3View::OnClickOK() {
  // Disabled before sending, so that a second click cannot send the lineup again while the reply
  // is on its way. The panel over the lineup comes only with that reply.
  BtnOk->interactable = false;
  Send(PeakController::LineUp::Ready);
}

// ---------------------------------------------------------------- talents

void UIPeakStage3View::ShowTalentDialog(int heroID) {
  const CardModel::Card hero = Singleton<CardModel>::Ref().GetBaseCard(heroID);
  // A hero without a base card opens no dialog.
  if (!hero) return;
  const auto& members = _teamLineup->teamLineupMembers;
  // The lineup supplies the hero's present talent, level and skin; if he is not found there, the
  // dialog gets 0 for each.
  const auto member = std::ranges::find(members, heroID, &TeamLineupModel::TeamLineupMember::roleID);
  // The dialog keeps this callback, so the reference to the view is tested before it is used.
  const CollectingAction use = [self = engine::Ref<UIPeakStage3View>(this)](CollectingItemPtr item) {
    if (self) self->OnUseTalent(item);
  };
  LayerManager::ShowLayer(
      LayerType::UI_Common_Hero_Talent_Layer,
      LayerKind::PopUpTapOutside | Intent::ACTION_DONOT_STORE,  // the draft is over when he comes back
      Bundle()
          .Put(UICollectionOverviewLayer::BaseCardKey, hero)
          .Put(UICollectionOverviewLayer::UseItemCallbackKey, use)
          .Put(UITalentOverviewLayer::TrialModeKey, true)
          .Put(UITalentOverviewLayer::TelentIDKey, member == members.end() ? 0 : member->talentID)
          .Put(UITalentOverviewLayer::HeroLevelKey, member == members.end() ? 0 : member->roleLv)
          .Put(UITalentOverviewLayer::HeroSkinKey, member == members.end() ? 0 : member->skinID)
          .Put(UITalentOverviewLayer::TelentUIModeKey, static_cast<int>(TalentModel::TelentUIType::Peak)));
}

void UIPeakStage3View::OnUseTalent(const CollectingItemPtr& item) {
  const auto* talent = dynamic_cast<const TalentItem*>(item.get());
  // Items other than talents are ignored. The choice is only requested here; the lineup keeps the
  // old talent until OnRsp1482.
  if (!talent) return;
  Singleton<PeakController>::Ref().OnReq1482(Singleton<PlayerModel>::Ref().AccountInfo.userId, talent->HeroID,
                                             talent->ID);
}

void UIPeakStage3View::OnRsp1482(int userId, int heroId, int talentId) {
  // A talent chosen by the other side concerns neither this lineup nor these tiles.
  if (!PlayerModel::IsMyTeam(userId)) return;
  for (auto& member : _teamLineup->teamLineupMembers)
    if (member.roleID == heroId) member.talentID = talentId;
  // The lineup and the tile each hold the talent, so both are updated. Empty boxes have no tile
  // and are skipped.
  for (const auto& box : BoxHeros)
    if (box->Tile() && box->Tile()->GetID() == heroId) box->Tile()->SetTalentIcon(talentId);
  LayerManager::Close(LayerType::UI_Common_Hero_Talent_Layer);
}

// ---------------------------------------------------------------- who is ready

void UIPeakStage3View::ShowTimer(bool isMy) {
  const auto& match = Singleton<PeakModel>::Ref().peakStageObj;
  TextTimerTitle->color = isMy ? DefaultColor : CustomColor;
  PeakTimerogerss->Init(match.cdTime, match.endTime, isMy);
}

void UIPeakStage3View::ShowReady(int userId) {
  const bool mine = PlayerModel::IsMyTeam(userId);
  (mine ? TranReadyLeft : TranReadyRight)->SetActive(true);
  // Only the player's own readiness locks the screen: the panel covers the cards, the button goes
  // dead and an open talent dialog closes.
  if (mine) {
    PanelSelectCard->SetActive(true);
    HowTo->SetActive(false);
    BtnOk->interactable = false;
    LayerManager::Close(LayerType::UI_Common_Hero_Talent_Layer);
  }
  // The marks themselves remember who is ready, so the order of the two replies does not matter:
  // whichever comes second stops the clock.
  if (TranReadyLeft->ActiveSelf() && TranReadyRight->ActiveSelf()) return PeakTimerogerss->Stop();
  // If the rival is ready first, the player's own clock simply runs on. If the player is first,
  // the title and the clock turn to the rival.
  if (!mine) return;
  TextTimerTitle->SetText(LanguageMgr::LanguageUI("ui_lobby_peak_waiting_for_the_other"));
  ShowTimer(false);
}

void UIPeakStage3View::OnRsp1481(int userId) {
  // The sound announces the rival only; the player knows about his own click.
  if (!PlayerModel::IsMyTeam(userId)) AudioMgr::PlayEffect("PeakReady");
  ShowReady(userId);
}

}  // namespace Game
