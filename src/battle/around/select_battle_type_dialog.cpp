#include "battle/around/select_battle_type_dialog.h"

#include <algorithm>

#include "arena/peak_controller.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/player_controller.h"
#include "model/friend_model.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

namespace {

using Mode = Constant::EnumGameModelType;

struct Busy {
  Mode mode;
  const char* text;
};
constexpr Busy kBusy[] = {
    {Mode::Offline, "friend_90"},          {Mode::StandardModeBattle, "friend_61"},
    {Mode::FriendBattle, "friend_58"},     {Mode::WaitBattle, "friend_59"},
    {Mode::StandardModeMatch, "friend_57"}, {Mode::ChangeLineup, "friend_67"},
    {Mode::ArenaChoose, "friend_68"},      {Mode::ArenaBattle, "friend_69"},
    {Mode::ArenaMatch, "friend_71"},       {Mode::Shop, "friend_73"},
    {Mode::WatchBattle, "friend_79"},      {Mode::PostAMoment, "friend_84"},
    {Mode::ReplyAMoment, "friend_85"},     {Mode::CardExchange, "friend_86"},
    {Mode::TvBattle, "friend_88"},         {Mode::RankMatch, "friend_99"},
    {Mode::RankBattle, "friend_100"},      {Mode::BattleEnd, "friend_94"},
    {Mode::DrawCards, "friend_95"},        {Mode::BeingInvited, "friend_101"},
    {Mode::MomentFighting, "friend_102"},  {Mode::Trial, "friend_103"},
    {Mode::SearchMatching, "friend_106"},  {Mode::PswMatchBattle, "friend_108"},
    {Mode::InvitaFriendMatch, "friend_111"}, {Mode::PostCardComment, "friend_112"},
    {Mode::ActivityBattle, "friend_113"},  {Mode::RankChoose, "friend_115"},
};

}  // namespace

void SelectBattleTypeDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  action_ = extras.GetObject<Action>("action");
  id_ = extras.GetInt("id");
  name_ = extras.GetString("name");
  password_ = extras.GetBool("pswbattle");
  moment_ = extras.GetBool("isMoment");
  Title->SetText(name_.empty() ? LanguageMgr::LanguageUI("battle_type_title")
                               : Format(LanguageMgr::LanguageUI("battle_type_with"), name_));
  PlayerController& player = Singleton<PlayerController>::Ref();
  if (moment_) return player.OnReq1605(Mode::WaitBattle);
  player.OnReq1605(password_ ? Mode::SearchMatching : Mode::InvitaFriendMatch);
  CheckRankBattleStatus();
}

void SelectBattleTypeDialog::CheckRankBattleStatus() {
  const bool closed = PeakController::IsRandomCardPool();
  BtnRanking2->interactable = !closed;
  if (Closed) Closed->SetActive(closed);
}

void SelectBattleTypeDialog::Choose(PVP::BattleType with_friend, PVP::BattleType by_password) {
  const bool refused = OnLimitClicked();
  CloseSelf();
  if (!refused) OnInvokeEvent(password_ ? by_password : with_friend);
}

bool SelectBattleTypeDialog::OnLimitClicked() const {
  if (password_ || moment_) return false;
  const FriendModel::Friend* who = Singleton<FriendModel>::Ref().FindById(id_);
  const auto busy = std::ranges::find_if(
      kBusy, [&](const Busy& one) { return who && who->status == static_cast<int>(one.mode); });
  if (busy == std::end(kBusy)) return false;
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(busy->text));
  return true;
}

void SelectBattleTypeDialog::OnInvokeEvent(PVP::BattleType type) const {
  if (!action_) return;
  Singleton<FriendController>::Ref().chooseBattleType = static_cast<int>(type);
  action_(static_cast<int>(type), id_, name_);
}

}  // namespace Game
