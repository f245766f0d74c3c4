/*
 * Draws a battle post in the look its status calls for and answers its accept, watch and view
 * buttons. Both update calls go through ShowDuel, which reads the record in the post afresh, so
 * the widget keeps no copy of the duel; its own state is the two cool-down times and the name
 * holders. A greyed button still receives taps, so the watch and view handlers test the status
 * again before they act. Accepting goes out as request 1951 and withdrawing a waiting challenge as
 * 1955, both through FriendController.
 */
#include "social/duel_item.h"

#include <utility>

#include "battle/core/pvp_scene_controller.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/battles/battle_names.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIFriendGroupFightItem)

namespace {

using State = Constant::EnumGameModelType;

int DaysKept() {
  return LoadConfigMgr::GetGlobalInt("fightRecordTimeLimit");
}

// The number becomes the end of a picture name: ArenaVs gives 3 and so
// "UI_Common_Community_ICON3". A type without a case of its own falls back to 1.
int IconOf(PVP::BattleType type) {
  using Type = PVP::BattleType;
  switch (type) {
    case Type::UnlimitVs:
    case Type::Psw_UnlimitVs:
      return 2;
    case Type::ArenaVs:
    case Type::Psw_ArenaVs:
    case Type::Arena2Vs:
    case Type::Psw_Arena2Vs:
      return 3;
    default:
      return 1;
  }
}

/// It takes taps in either look.
void ShowEnabled(engine::Button& button, engine::Text& label, bool enabled) {
  SetPicture(button.Get<engine::Image>(), enabled ? "button.secondary.normal" : "button.secondary.disabled");
  engine::Parse(enabled ? "paper" : "ash", label.color);
}

}  // namespace

// Null stands for an empty moment, a post of another kind or a post without FightInfo. The pointer
// is borrowed from the post, so don't keep it beyond the moment.
const Protocol::FightingADuel* UIFriendGroupFightItem::DuelOf(const MomentModel::Moment& moment) {
  const auto* post = dynamic_cast<const MomentModel::FightModel*>(moment.get());
  return post ? post->FightInfo.get() : nullptr;
}

// Without a duel this is 0, which no enumerator has, as they start at 1. Tests for equality with a
// named status then fail, but "!= Waiting" holds, which is why ShowDuel tests the pointer as well.
UIFriendGroupFightItem::DuelStatus UIFriendGroupFightItem::StatusOf(const MomentModel::Moment& moment) {
  const Protocol::FightingADuel* duel = DuelOf(moment);
  return duel ? static_cast<DuelStatus>(duel->status()) : DuelStatus{};
}

void UIFriendGroupFightItem::UIUpdateOnce() {
  // Both waits start anew here, while UIUpdatePart leaves them running. With a cool-down of 10 and
  // a clock at 5, 5 - (-1000) = 1005 lets the first tap through.
  _clickWatchTime = _clickTVTime = kLongAgo;
  ShowDuel();
  UIFriendGroupMomentItem::UIUpdateOnce();
}

void UIFriendGroupFightItem::UIUpdatePart() {
  ShowDuel();
  UIFriendGroupMomentItem::UIUpdatePart();
}

void UIFriendGroupFightItem::ShowDuel() {
  const Protocol::FightingADuel* duel = Duel();
  const DuelStatus status = Status();
  // These switches come before the early return, so a post without a duel hides them all.
  // SelectLineup already has the fighting look, but LiveObj waits for Fighting itself.
  WaitingObj->SetActive(duel && status == DuelStatus::Waiting);
  FightingObj->SetActive(duel && status != DuelStatus::Waiting);
  BattleTypeIcon->Object().SetActive(duel != nullptr);
  BattleTypeTxt->Object().SetActive(duel != nullptr);
  BattleStateTxt->Object().SetActive(duel && status != DuelStatus::Waiting);
  LiveObj->SetActive(duel && status == DuelStatus::Fighting);
  if (!duel) return;
  const auto type = static_cast<PVP::BattleType>(duel->battletype());
  const std::string kind = NameOf(type);
  SetPicture(BattleTypeIcon, "UI_Common_Community_ICON" + std::to_string(IconOf(type)));
  BattleTypeTxt->SetText(Format(MomentWord(50), kind));
  if (status == DuelStatus::Waiting) {
    // His own challenge shows a grey button to the publisher.
    const bool is_mine = _moment->PublisherId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
    WaitingTxt->SetText(LanguageMgr::LanguageUI("circle_duel_open"));
    return ShowEnabled(*AcceptButton, *AcceptButtonTxt, !is_mine);
  }
  using Side = ShownLineup::Side;
  Heros->Show(ShownLineup(*duel, Side::Publisher));
  FriendLineUpHeros->Show(ShownLineup(*duel, Side::Reviewer));
  for (const auto& root : {PublisherNameRoot, FightOhterPlayerNameRoot})
    root->SetActive(duel->reviewerid() > 0);
  // Names need an opponent; until a reviewer id above 0 is there, both name roots stay hidden.
  if (duel->reviewerid() > 0) {
    constexpr int kSize = 20;
    PlayerNameFactory::OnCreatePlayerName(leftNameBase_, PublisherNameRoot.Get(), duel->nickname(),
                                          duel->publisherid(), kSize, "#f6e9cd");
    PlayerNameFactory::OnCreatePlayerName(_otherPlayerNameBase, FightOhterPlayerNameRoot.Get(),
                                          duel->reviewernickname(), duel->reviewerid(), kSize, "#f6e9cd");
  }
  const bool over = status == DuelStatus::End;
  // Word 49 is for End, 53 for Fighting and 52 for SelectLineup.
  BattleStateTxt->SetText(Format(MomentWord(over ? 49 : status == DuelStatus::Fighting ? 53 : 52), kind));
  WatchButton->Object().SetActive(!over);
  ShowEnabled(*WatchButton, *WatchButtonTxt, status == DuelStatus::Fighting);
  ViewButton->SetActive(over);
  SetPicture(ViewButton->Get<engine::Image>(),
             IsVideoForbidden() ? "button.secondary.disabled" : "button.secondary.normal");
  // Once it is over exactly one of the two shows: any winner other than the publisher counts for
  // the other side.
  VictoryObj->SetActive(over && duel->winner() == duel->publisherid());
  FriendVicotoryObj->SetActive(over && duel->winner() != duel->publisherid());
}

bool UIFriendGroupFightItem::IsVideoForbidden() const {
  constexpr int kSecondsOfADay = 24 * 60 * 60;
  const Protocol::FightingADuel* duel = Duel();
  // A missing duel counts as expired. With a limit of 7 days, a battle 9 days old is refused (9 >
  // 7) and one 6 days old is not.
  return !duel || (Singleton<TimeTools>::Ref().GetServerTime() - duel->time()) / kSecondsOfADay > DaysKept();
}

// A pass stores the time, so call this last in a condition. A refused tap doesn't lengthen the
// wait: with a cool-down of 10 and last = 100, taps at 105 and 110 fail, and one at 111 passes and
// becomes the new start.
bool UIFriendGroupFightItem::HasCooled(double& last) {
  const double now = engine::World::Get().Time.real_now;
  if (now - last <= LoadConfigMgr::GetGlobalInt("friendWatchCooldownTime")) return false;
  last = now;
  return true;
}

void UIFriendGroupFightItem::OnAcceptButtonClicked() {
  constexpr int kAccept = 1;
  // The battle type is copied into the action, which must not rely on the duel still being there
  // when it runs.
  if (const Protocol::FightingADuel* duel = Duel())
    FriendRequests().OnReq1951(_moment->PublisherId, kAccept, _moment->TweetId, _moment->PublisherId,
                               [type = duel->battletype()] { FriendRequests().chooseBattleType = type; });
}

void UIFriendGroupFightItem::OnWatchButtonClicked() {
  constexpr int kStarts = 1;
  // The status comes first, so a tap on a grey button doesn't use up the cool-down. Fighting also
  // implies a duel, which the next line dereferences.
  if (Status() != DuelStatus::Fighting || !HasCooled(_clickWatchTime)) return;
  Singleton<PvpSceneController>::Ref().Req1130(Duel()->publisherid(), kStarts);
  ReportDoing(State::WatchBattle);
}

void UIFriendGroupFightItem::OnViewButtonClicked() {
  if (Status() != DuelStatus::End) return;
  // Expiry is tested ahead of the cool-down, so the toast answers every such tap.
  if (IsVideoForbidden()) {
    AudioMgr::PlayEffect("UiCardError");
    return ToastManage::MakeUIText(Format(MomentWord(32), DaysKept()));
  }
  const auto* post = dynamic_cast<const MomentModel::FightModel*>(_moment.get());
  if (HasCooled(_clickTVTime)) FriendController::ShowWatchTvDialog(post->FightInfo, 0);
}

std::string UIFriendGroupFightItem::GetDeleteTips() const {
  return Duel() ? MomentWord(Status() == DuelStatus::Waiting ? 26 : 24) : "";
}

void UIFriendGroupFightItem::OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) {
  if (!DuelOf(moment)) return;
  // Only a challenge nobody has taken up is withdrawn by 1955. The callback is not run on that
  // path; the handler of the reply makes the feed forget the post.
  if (StatusOf(moment) != DuelStatus::Waiting)
    return UIFriendGroupMomentItem::OnRequestDeleteMoment(moment, std::move(callback));
  Singleton<FriendController>::Ref().OnReq1955(moment->TweetId, [] { ReportDoing(State::Moments); });
}

void UIFriendGroupFightItem::OnDestroy() {
  UIFriendGroupMomentItem::OnDestroy();
  PlayerNameFactory::OnReleasePlayerName(leftNameBase_);
  PlayerNameFactory::OnReleasePlayerName(_otherPlayerNameBase);
}

}  // namespace Game
