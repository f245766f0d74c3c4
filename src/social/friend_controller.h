#pragma once

#include <string>

#include "model/fighting_a_duel.h"
#include "model/moment_model.h"
#include "model/social_events.h"
#include "net/reply_action.h"

namespace Protocol {
class response1901;
class response1910;
class response1920;
class response1933;
class response1934;
class response1935;
class response1975;
}  // namespace Protocol

namespace Game {

/// The player and the others: `Singleton<FriendController>`.
class FriendController {
 public:
  static constexpr int PID1901 = 1901, PID1902 = 1902, PID1903 = 1903, PID1910 = 1910, PID1920 = 1920, PID1931 = 1931, PID1933 = 1933, PID1934 = 1934,
                       PID1935 = 1935, PID1975 = 1975;

  // Bus events.
  static constexpr auto SearchSocialEvent = kSocialFound;
  static constexpr auto AddFansEvent = kFollowed;
  static constexpr auto BePraisedEvent = kApplause;
  static constexpr auto RefreshMomentListEvent = kMomentsRefreshed;

  int chooseBattleType = 1;  // last chosen for a battle with a friend: PVP::BattleType

  FriendController();

  // Screens.
  static void ShowSocialLayer();
  /// What players post.
  static void ShowCircleLayer(MomentModel::CircleType circle);
  /// A post about a battle.
  static void ShowPostFightingMomentDialog(FightingADuelModel::Duel fightingADuel);

  void OnReq1901(int userId);  // who is he?
  void OnReq1902(int userId, int status, ReplyAction callback = {});  // follow him: status 2
  void OnReq1903(int userId, ReplyAction callback = {});              // no longer
  void OnReq1931(const std::string& text);                            // a post of mere words
  void OnReq1975(int userId);              // applause
  /// A page of posts. The first one, 0, refreshes the circle.
  void OnReq1933(int pageIndex, bool onlyMine, MomentModel::CircleType circleType, ReplyAction callback = {});

 private:
  void OnRsp1901(const Protocol::response1901& reply);
  void OnRsp1910(const Protocol::response1910& push);
  void OnRsp1920(const Protocol::response1920& push);  // a battle among friends is over
  void OnRsp1933(const Protocol::response1933& reply);
  void OnRsp1934(const Protocol::response1934& push);  // somebody has posted
  void OnRsp1935(const Protocol::response1935& push);  // a post has changed
  void OnRsp1975(const Protocol::response1975& push);
};

}  // namespace Game
