#include "social/friend_controller.h"

#include "battle/core/battle_events.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/player_model.h"
#include "model/red_point_events.h"
#include "model/social_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "ui/stack/layer_manager.h"

namespace Game {

static const AtStart<FriendController> kStarts("FriendController");

static void TellNews() {
  MessageCenter::DispatchMessage(kCircleMarksChanged);
}

FriendController::FriendController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1901, this, &FriendController::OnRsp1901);
  net.RegMessage(PID1910, this, &FriendController::OnRsp1910);
  net.RegMessage(PID1920, this, &FriendController::OnRsp1920);
  net.RegMessage(PID1933, this, &FriendController::OnRsp1933);
  net.RegMessage(PID1934, this, &FriendController::OnRsp1934);
  net.RegMessage(PID1935, this, &FriendController::OnRsp1935);
  net.RegMessage(PID1975, this, &FriendController::OnRsp1975);
}

void FriendController::ShowSocialLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Social_Layer, LayerKind::Screen);
}

void FriendController::ShowCircleLayer(MomentModel::CircleType circle) {
  LayerManager::ShowLayer(LayerType::CircleLayer, LayerKind::Screen, Bundle().PutInt("TabType", static_cast<int>(circle)));
}

void FriendController::ShowPostFightingMomentDialog(FightingADuelModel::Duel fightingADuel) {
  LayerManager::ShowLayer(LayerType::FriendGroupPostFightMomentLayer, LayerKind::PopUpOnBlur,
                          Bundle().PutObject("FightingInfo", std::move(fightingADuel)));
}

void FriendController::OnReq1901(int userId) {
  Protocol::request1901 request;
  request.set_friendid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1901, request);
}

void FriendController::OnReq1902(int userId, int status, ReplyAction callback) {
  Protocol::request1902 request;
  request.add_friendids(userId);
  request.set_status(status);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1902, request, std::move(callback));
}

void FriendController::OnReq1903(int userId, ReplyAction callback) {
  Protocol::request1903 request;
  request.set_friendid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1903, request, std::move(callback));
}

void FriendController::OnReq1931(const std::string& text) {
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  Protocol::request1931 request;
  request.set_publisherid(me);
  request.set_userid(me);
  request.set_tweet(text);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1931, request);
}

void FriendController::OnReq1975(int userId) {
  Protocol::request1975 request;
  request.set_userid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1975, request);
}

void FriendController::OnReq1933(int pageIndex, bool onlyMine, MomentModel::CircleType circleType,
                                 ReplyAction callback) {
  Protocol::request1933 request;
  request.set_page(pageIndex);
  request.set_showme(onlyMine);
  request.set_cricletype(static_cast<int>(circleType));
  Singleton<PBNetMgr>::Ref().SendMessage(PID1933, request, std::move(callback));
}

void FriendController::OnRsp1901(const Protocol::response1901& reply) {
  if (reply.friends().empty())
    MessageCenter::DispatchMessage(SearchSocialEvent);
  else
    MessageCenter::DispatchMessage(SearchSocialEvent, Social(reply.friends(0).friend_()));
}

void FriendController::OnRsp1910(const Protocol::response1910& push) {
  constexpr int kFans = 2, kAdded = 1;
  for (const Protocol::FriendOpt& change : push.friends())
    if (change.ty() == kFans && change.opt() == kAdded)
      MessageCenter::DispatchMessage(AddFansEvent, change.friend_().friendid());
}

void FriendController::OnRsp1920(const Protocol::response1920& push) {
  const bool won = push.battleresult() == 1, at_once = push.endtype() == 2;
  PvpSceneModel& battle = Singleton<PvpSceneModel>::Ref();
  battle.ParseBattleShowLog(push.showlogs());
  battle.battleStatus = won ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
  battle.SetBattleResult(won, at_once, static_cast<PVP::BattleType>(push.battletype()));
  if (at_once || battle.IsSpectator()) FightController::BattleResult();
  if (!battle.IsSpectator()) MessageCenter::DispatchMessage(PVP::RoleEvent::BattleEndEvent);
}

void FriendController::OnRsp1933(const Protocol::response1933& reply) {
  MomentModel& posts = Singleton<MomentModel>::Ref();
  const auto circle = static_cast<MomentModel::CircleType>(reply.cricletype());
  posts.Set(reply.page(), reply.count(), circle);
  if (reply.page() != 0) {
    posts.Add(reply.tweets(), circle);
    MessageCenter::DispatchMessage(kMoreMomentsLoaded, reply.cricletype());
    return;
  }
  posts.Parse(reply.tweets(), circle);
  MessageCenter::DispatchMessage(kMomentsRefreshed, reply.cricletype());
  TellNews();
}

void FriendController::OnRsp1934(const Protocol::response1934& push) {
  MomentModel& posts = Singleton<MomentModel>::Ref();
  const auto circle = static_cast<MomentModel::CircleType>(push.cricletype());
  if (!MomentModel::Moments::IsMyMoment(push.tweet())) {
    posts.AddNewMsg(circle);
    return TellNews();
  }
  for (const auto where : {circle, MomentModel::CircleType::Mine, MomentModel::CircleType::WorldChannel})
    if (const MomentModel::Moment moment = posts.Insert(push.tweet(), where))
      MessageCenter::DispatchMessage(kMomentAdded, static_cast<int>(where), moment);
}

void FriendController::OnRsp1935(const Protocol::response1935& push) {
  const auto circle = static_cast<MomentModel::CircleType>(push.cricletype());
  if (const MomentModel::Moment moment = Singleton<MomentModel>::Ref().Update(push.tweet(), circle))
    MessageCenter::DispatchMessage(kMomentChanged, moment);
}

void FriendController::OnRsp1975(const Protocol::response1975& push) {
  MessageCenter::DispatchMessage(BePraisedEvent, Social(push.social()));
}

}  // namespace Game
