/*
 * Holds two pop-ups about a lineup: one names what is wrong and shows the heroes concerned, the
 * other changes the name. Both put shared card tiles into their Faces on entering and give them
 * back on leaving. The alert ends with a result and one of two callbacks, and its cancel also
 * undoes the changes in the model. The rename dialog sends a renamed copy to the server and closes
 * when the answer arrives.
 */
#include "cards/lineup/team_lineup_dialogs.h"

#include <algorithm>

#include "cards/lineup/team_lineup_controller.h"
#include "config/load_config_mgr.h"
#include "config/word_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/utility.h"
#include "model/cards/card_model.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

DESCRIBED(TeamLineupALert)
DESCRIBED(TeamLineupReNameDialog)

namespace {

const ShotOf kAlert("UI_Lobby_TeamLineupALert_Prefab", [] {
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
  // Works on the live lineup, not a copy: the third member is replaced by another hero with the
  // second one's colorTy, to give the check something to find. It needs a current lineup with at
  // least three members.
  auto& members = TeamLineups().GetCurTeamLineup()->teamLineupMembers;
  const auto& cards = Singleton<CardModel>::Ref();
  if (const auto hero = cards.Get(std::string_view(members[1].roleUid)))
    for (const auto& other : cards.Get())  // two of one class
      if (other->ty == CardItemType::HeroCard && other->colorTy == hero->colorTy && other->id != hero->id &&
          !other->uid.empty())
        members[2].roleUid = other->uid;
  std::string why;
  TeamLineups().CheckTeamLineup(why);
  TeamLineupController::ShowTeamLineupALert(why, {}, {});
});
const ShotOf kRename("UI_Lobby_TeamLineup_RenameLayer_Prefab", [] {
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
  TeamLineupController::ShowTeamLineupReNameDialog(0);
});

using Faces = std::vector<engine::Ref<engine::Object>>;

void ShowHero(engine::Object& face, const std::string& uid) {
  // Without a tile the face simply stays empty.
  if (auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &face)) {
    tile->Init(uid);
    tile->HideLv(true);
    tile->SetTalentActive(false);
  }
}

void GiveBack(const Faces& faces) {
  // Faces that never got a tile are passed over; the others hand theirs back for reuse.
  for (const auto& face : faces)
    if (auto* tile = face ? face->GetBelow<CommonCardSimple>(true) : nullptr) tile->DoRecycle();
}

}  // namespace

// ---- What is wrong ----

void TeamLineupALert::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  TextMsg->SetText(intent->Extras().Get(DialogExtra::kMsg));
  onContinueCallback_ = intent->Extras().Get(kOnContinueCallback);
  onCancelCallback_ = intent->Extras().Get(kOnCancelCallback);
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  const auto faulty = TeamLineups().CheckTeamLineupErrorPos();
  size_t shown = 0;
  // The flags run through all places with the heroes first, so the first kHeroes of them belong to
  // the members. Faces are filled without gaps: if members 0 and 2 are faulty, they take faces 0
  // and 1, and the rest are switched off below.
  for (size_t i = 0; lineup && i < lineup->teamLineupMembers.size() && i < TeamLineupModel::kHeroes; ++i)
    if (const std::string& uid = lineup->teamLineupMembers[i].roleUid;
        faulty[i] && !uid.empty() && shown < Faces.size())
      ShowHero(*Faces[shown++], uid);
  for (size_t i = 0; i < Faces.size(); ++i) Faces[i]->SetActive(i < shown);
}

void TeamLineupALert::OnExit() {
  BaseDialogLayer::OnExit();
  GiveBack(Faces);
}

void TeamLineupALert::OnClickClose() {
  // Copied so that it can still be called once the layer is closed.
  const Action next = onContinueCallback_;
  // The result has to be set before closing. On 1 the editor marks the faulty places.
  SetResult(1);
  CloseSelf();
  if (next) next();
}

void TeamLineupALert::OnClickCancel() {
  const Action next = onCancelCallback_;
  SetResult(0);
  // Undone before anything else hears of it: both the listeners of kLineupChanged and the callback
  // find the restored lineup.
  TeamLineups().ResetCurTeamLineup();
  CloseSelf();
  MessageCenter::DispatchMessage(kLineupChanged);
  if (next) next();
}

// ---- A new name ----

void TeamLineupReNameDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  teamLineupIndex_ = intent->Extras().Get(kId);
  const TeamLineupModel::Lineup lineup = TeamLineups().Get(TeamLineupModel::kOrdinary, teamLineupIndex_);
  if (!lineup) return;
  // Kept to see on confirming whether there is anything to save.
  oldName_ = lineup->name;
  NameInputField->SetText(oldName_);
  // Unlike in the alert, face i belongs to member i, so an empty place leaves a gap.
  for (size_t i = 0; i < std::min(Faces.size(), lineup->teamLineupMembers.size()); ++i)
    if (!lineup->teamLineupMembers[i].roleUid.empty())
      ShowHero(*Faces[i], lineup->teamLineupMembers[i].roleUid);
}

void TeamLineupReNameDialog::OnExit() {
  BaseDialogLayer::OnExit();
  GiveBack(Faces);
}

void TeamLineupReNameDialog::Refuse(const char* text_key, bool with_sound) {
  if (with_sound) AudioMgr::PlayEffect("UiCardError");
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(text_key));
}

void TeamLineupReNameDialog::OnClickConfirm() {
  std::string why;
  // A name can't be saved alone: the request carries the whole lineup, so a faulty one goes to the
  // alert first.
  if (!TeamLineups().CheckTeamLineup(why)) {
    CloseSelf();
    // Asked for after CloseSelf, so that it is the layer underneath. If the player cancels the
    // alert, that layer is closed too.
    const IntentPtr below = LayerManager::GetCurLayerIntent();
    return TeamLineupController::ShowTeamLineupALert(why, {},
                                                     [below] { LayerManager::CloseOwnLayer(below); });
  }
  const std::string name = Utility::Trimmed(NameInputField->text);
  // Stands before the test for an empty name: an unnamed lineup confirmed with nothing but blanks
  // closes quietly, while wiping out an existing name is refused.
  if (name == oldName_) return CloseSelf();
  if (name.empty()) return Refuse("ui_lobby_teamlineup_13", false);
  if (Utility::CalculatePlaces(name) > LoadConfigMgr::GetGlobalInt("maxDeckNiceName"))
    return Refuse("ui_lobby_teamlineup_25", true);
  // The masked text is put into the field for the player to see. It isn't sent by itself; he has
  // to confirm again, and it passes the same checks.
  if (std::string masked; Cfg_NameFilter_JsonReader::Replace(name, masked, '*')) {
    NameInputField->SetText(masked);
    return Refuse("profile_21", true);
  }
  const TeamLineupModel::Lineup lineup = TeamLineups().Get(TeamLineupModel::kOrdinary, teamLineupIndex_);
  if (!lineup) return;
  // The answer brings the name into the model: a refused one must not come along with every later save.
  TeamLineupModel::TeamLineup renamed = *lineup;
  // Set on the copy, so the model keeps the old name while the request is under way.
  renamed.name = name;
  Singleton<TeamLineupController>::Ref().OnReq1201(renamed,
                                                   {this, [this] {
                                                      // Runs on the answer; until then the dialog stays
                                                      // open with the name still in its field.
                                                      CloseSelf();
                                                      MessageCenter::DispatchMessage(kLineupSwitched);
                                                    }});
}

}  // namespace Game
