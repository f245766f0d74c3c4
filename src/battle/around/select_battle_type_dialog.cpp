/*
 * Asks for the kind of a battle and passes the answer to the Action that came with the intent.
 * OnEnter copies the extras and reports what the player is doing; each button then runs Choose
 * with two kinds, one for a friend and one for a meeting by password. A friend who cannot be
 * challenged now gets a refusal toast instead of a battle.
 */
#include "battle/around/select_battle_type_dialog.h"

#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/battles/peak_model.h"
#include "model/people/doing.h"
#include "model/people/friend_model.h"
#include "model/player/reports.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

DESCRIBED(SelectBattleTypeDialog)

void SelectBattleTypeDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  action_ = extras.Get(kAction);
  id_ = extras.Get(kId);
  name_ = extras.Get(kName);
  password_ = extras.Get(kPswbattle);
  moment_ = extras.Get(kIsMoment);
  Title->SetText(name_.empty() ? LanguageMgr::LanguageUI("battle_type_title")
                               : Format(LanguageMgr::LanguageUI("battle_type_with"), name_));
  using Mode = Constant::EnumGameModelType;
  // A moment returns here, so CheckRankBattleStatus never locks BtnRanking2 for it.
  if (moment_) {
    if (Closed) Closed->SetActive(false);  // a posted duel may be of any kind
    return ReportDoing(Mode::WaitBattle);
  }
  ReportDoing(password_ ? Mode::SearchMatching : Mode::InvitaFriendMatch);
  CheckRankBattleStatus();
}

void SelectBattleTypeDialog::CheckRankBattleStatus() {
  const bool closed = PeakModel::IsRandomCardPool();
  BtnRanking2->interactable = !closed;
  if (Closed) Closed->SetActive(closed);
}

void SelectBattleTypeDialog::Choose(PVP::BattleType with_friend, PVP::BattleType by_password) {
  // The friend's state is asked at the click and not on entering, as it may have changed
  // meanwhile. The dialog closes either way.
  const bool refused = OnLimitClicked();
  CloseSelf();
  if (!refused) OnInvokeEvent(password_ ? by_password : with_friend);
}

bool SelectBattleTypeDialog::OnLimitClicked() const {
  if (password_ || moment_) return false;
  const FriendModel::Friend* who = Singleton<FriendModel>::Ref().FindById(id_);
  // A friend who is not in the list is not refused.
  if (!who || MayBeChallenged(who->status)) return false;
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(DoingOf(who->status).refusal));
  return true;
}

void SelectBattleTypeDialog::OnInvokeEvent(PVP::BattleType type) const {
  if (!action_) return;
  // The choice is stored before the action runs, so that the action can already read it.
  Singleton<FriendModel>::Ref().chooseBattleType = static_cast<int>(type);
  action_(static_cast<int>(type), id_, name_);
}

}  // namespace Game
