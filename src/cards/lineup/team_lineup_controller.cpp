/*
 * Sends lineup saves and talent changes to the server, and opens the lineup screens. A save
 * travels as request 1201 and leaves the model alone; the answer is parsed into the model and then
 * announced with kLineupSaved, on which screens redraw. The Show methods pack their arguments
 * under the keys which the opened layer reads in OnEnter. The alert and the rename dialog are
 * opened for a result, which the layer below receives.
 */
#include "cards/lineup/team_lineup_controller.h"

#include "battle/around/select_battle_type_dialog.h"
#include "battle/core/stage.h"
#include "cards/lineup/team_lineup_choose_dialog.h"
#include "cards/lineup/team_lineup_dialogs.h"
#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/LineupRequest.pb.h"
#include "proto/proto_Response/LineupResponse.pb.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

// TeamLineupMainLayer::OnLayerResult compares its request code with a plain 1, so the two have to
// change together.
constexpr int kResultOfDialog = 1;

}  // namespace

void TeamLineupController::OnReq1201(const TeamLineupModel::TeamLineup& lineup, ReplyAction action,
                                     bool showLoading) {
  // The whole lineup is sent, not a difference. A caller can therefore pass a changed copy, as the
  // rename dialog does, and the model learns of it from the answer.
  Protocol::request1201 request;
  *request.mutable_linedata() = TeamLineupModel::ChangeTeamLineup2Protocol(lineup);
  Ask(request, std::move(action), showLoading ? Loading::Icon : Loading::None);
}

namespace {

void HearSavedLineup(const Protocol::response1201& reply) {
  // An answer without a lineup changes nothing and tells nobody.
  if (!reply.has_linedata()) return;
  TeamLineups().UpdateTeamLineup(TeamLineupModel::ParseTeamLineup(reply.linedata()));
  // Comes after the update, because the listeners read the model as soon as they are called.
  MessageCenter::DispatchMessage(kLineupSaved);
}
// Registered once for the whole program, so answers are heard whichever screen has asked and even
// if that screen has closed since.
const FromServer kSavedLineup(1201, HearSavedLineup);

}  // namespace

void TeamLineupController::OnReq1202(const std::string& cardUid, int talentId) {
  engine::LogUsual("OnReq1202 cardUid:{}, talentId:{}", cardUid, talentId);
  Protocol::request1202 request;
  request.set_carduid(cardUid);
  request.set_talentid(talentId);
  Ask(request);
}

void TeamLineupController::ResetTeamLineupTalentID(int heroID, int talentID) {
  // The caller knows the hero by config id, while lineups and server know him by uid. A hero whom
  // the player doesn't have ends it here, without a request or a message.
  const CardModel::Card hero = Singleton<CardModel>::Ref().Get(heroID);
  if (!hero) return;
  engine::LogUsual("ResetTeamLineupTalentID heroID:{}, talentID:{}", heroID, talentID);
  // The model is changed by hand because request 1202 has no answer that would do it. The message
  // comes last, so that listeners find the talent gone.
  TeamLineups().ForgetTalent(hero->uid, talentID);
  OnReq1202(hero->uid, talentID);
  MessageCenter::DispatchMessage(EventSaveTeamLineup);
}

// Looks at the heroes and their equipment; items don't count. For level 5, cards of 5 and 7 with
// one empty equipment place give true, while a single card of 4 gives false at once.
bool TeamLineupController::JudgeCardslevelIsSatisfy(int level) {
  if (!TeamLineups().GetCurTeamLineup()) return false;
  const CardModel& cards = Singleton<CardModel>::Ref();
  bool hasCards = false;
  for (const auto& member : TeamLineups().GetCurTeamLineup()->teamLineupMembers)
    for (const CardModel::Card& card :
         {cards.Get(std::string_view(member.roleUid)), cards.Get(member.equipID)}) {
      // An empty place or an unknown card is passed over. If that goes for all of them, hasCards
      // stays false and so does the answer.
      if (!card) continue;
      if (card->lv < level) return false;
      hasCards = true;
    }
  return hasCards;
}

void TeamLineupController::ShowTeamLineupMainLayer(int battleType, const std::string& title) {
  // Has to come first: the editor draws whatever lineup is current when it opens.
  TeamLineups().SwitchTeamLineupByBattleType(battleType);
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_TeamLineup_Prefab, LayerKind::Screen,
      Bundle().Put(DialogExtra::kTitle, title).Put(PVP::ScreenStage::kBattleType, battleType));
}

void TeamLineupController::ShowTeamLineupCreateDialog() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_TeamLineupCreateDialog_Prefab, LayerKind::PopUp);
}

void TeamLineupController::ShowTeamLineupALert(const std::string& msg, Action onContinueCallback,
                                               Action onCancelCallback) {
  // The player's answer goes two ways: as a result to the layer below, and through whichever of
  // the two callbacks is set.
  LayerManager::ShowLayerForResult(
      Intent::Make(LayerType::UI_Lobby_TeamLineupAlert_Prefab, LayerKind::PopUp,
                   Bundle()
                       .Put(DialogExtra::kMsg, msg)
                       .Put(TeamLineupALert::kOnCancelCallback, std::move(onCancelCallback))
                       .Put(TeamLineupALert::kOnContinueCallback, std::move(onContinueCallback))),
      kResultOfDialog);
}

void TeamLineupController::ShowTeamLineupReNameDialog(int id) {
  LayerManager::ShowLayerForResult(
      Intent::Make(LayerType::UI_Lobby_TeamLineupReName_Prefab, LayerKind::PopUpTapOutside,
                   Bundle().Put(TeamLineupReNameDialog::kId, id)),
      kResultOfDialog);
}

void TeamLineupController::ShowSelectBattleTypeDialog(std::function<void(int, int, std::string)> action,
                                                      bool touchClose, int id, const std::string& str,
                                                      bool isPswMatch, bool isMoment) {
  // Whether a tap beside the dialog closes it is decided by the layer kind alone.
  LayerManager::ShowLayer(LayerType::UI_Lobby_Card_BattleType_Dialog_Prefab,
                          touchClose ? LayerKind::PopUpTapOutside : LayerKind::PopUp,
                          Bundle()
                              .Put(SelectBattleTypeDialog::kAction, std::move(action))
                              .Put(SelectBattleTypeDialog::kId, id)
                              .Put(SelectBattleTypeDialog::kName, str)
                              .Put(SelectBattleTypeDialog::kPswbattle, isPswMatch)
                              .Put(SelectBattleTypeDialog::kIsMoment, isMoment));
}

void TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType type,
                                                      Action action, Action cancel,
                                                      const std::string& titileName) {
  // The layer kind and the intent's flags share one int, which is why they can be joined here.
  constexpr int kUnstoredScreen =
      LayerKind::Screen | Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_NONE | Intent::ACTION_DONOT_STORE;
  LayerManager::ShowLayer(LayerType::TeamLineupChooseDialog, kUnstoredScreen,
                          Bundle()
                              .Put(TeamLineupChooseDialog::kEnterType, static_cast<int>(type))
                              .Put(TeamLineupChooseDialog::kAction, std::move(action))
                              .Put(TeamLineupChooseDialog::kCancel, std::move(cancel))
                              .Put(TeamLineupChooseDialog::kTitileName, titileName));
}

}  // namespace Game
