#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/singleton.h"
#include "model/battles/fighting_a_duel.h"
#include "model/people/friend_model.h"
#include "model/people/moment_model.h"
#include "model/people/social_model.h"
#include "net/reply_action.h"

namespace Protocol {
class BagItem;
}

namespace Game {

/// The player and the others: `Singleton<FriendController>`. Sends what he wants of them, opens their screens
/// and keeps the battle that he arranges with a friend. What the server tells is heard in friends.cpp,
/// friend_battles.cpp, moments.cpp, duels.cpp, exchange.cpp and call_up.cpp; it changes the models and is
/// announced by the events of model/people/social_events.h.
class FriendController {
 public:
  /// The tabs of the circle screen.
  enum class CircleTab { Friends, Guild, Official, WorldChannel, Mine };
  using OnFriend = std::function<void(int friendId)>;

  // The battle that is being arranged.
  int enemyId = 0;  // with whom
  std::string enemyName;
  int chooseItemIdx = 0;  // id of the chosen lineup
  int& chooseBattleType = Singleton<FriendModel>::Ref().chooseBattleType;
  int choosePwd = 0;  // the password that has brought choosePwdFrind
  std::optional<FriendModel::Friend> choosePwdFrind;

  // --- friends.cpp
  void OnReq1901(int id, ReplyAction action = {});                  // who is he?
  void OnReq1902(int userId, int status, ReplyAction action = {});  // 2 follow him
  void Follow(int userId, ReplyAction action = {}) { OnReq1902(userId, 2, std::move(action)); }
  void OnReq1903(int id, ReplyAction action = {});                                   // no longer
  void OnReq1904(const std::vector<int>& ids, int status, ReplyAction action = {});  // who asks: 1 yes, 2 no
  void OnReq1908(int friendID, ReplyAction action = {});                             // no answer to him
  void OnReq1972(int pageIndex, SocialModel::SocialType socialType, ReplyAction action = {});
  void OnReq1975(int userId, ReplyAction action = {});  // applause

  /// Why somebody cannot be followed, or that he is followed now.
  static void ToastAddFriendStatus(int status, const std::string& extraInfo);

  // --- friend_battles.cpp
  void OnReq1911(int id, int status, ReplyAction action = {});  // 1 challenge, 2 take it back
  void OnReq1912(int id, int status, ReplyAction action = {});  // 1 accept, 2 refuse
  void OnReq1914(int id, ReplyAction action = {});              // the lineup is chosen
  void OnReq1915(int id, ReplyAction action = {});
  void OnReq1921(ReplyAction action = {});
  void OnReq3101(int status, int pwd, ReplyAction action = {});  // 1 wait with a password, 2 no longer
  void OnReq3102(int userid, int pwd, ReplyAction action = {});  // challenge who has come
  void OnReq3103(int userid, ReplyAction action = {});           // what is he doing?

  /// Asks for the kind of battle, then challenges. Says why when it cannot be now; `close` runs when it can.
  static void Challenge(int id, const std::string& name, int status, const std::function<void()>& close);
  /// The lobby hears of every step of an arrangement and passes it on.
  void OnSendFriendFightEvent(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status,
                              int userId, const std::string& name, const std::string& avatar);
  void OnSelectedLineup(int friendId);
  void OnRefusedFighting(int friendId);
  void OnCanceledFighting(int friendId);
  void GoBackFriendMatching();
  static std::string MakeOfflineText(int offlineTime);

  // --- moments.cpp
  void OnReq1931(const std::string& content, MomentModel::TweetType type = {}, int userId = 0,
                 const std::string& battleId = {}, int vsUserId = 0, ReplyAction action = {});
  /// `atId`: whom it answers; 0: the post.
  void OnReq1932(const std::string& tweetId, int publisherId, int atId, const std::string& atNickName,
                 const std::string& content, MomentModel::TweetType tweetType, const std::string& nickName,
                 MomentModel::CircleType circleType, ReplyAction action = {});
  /// A page of posts. The first one, 0, refreshes the circle.
  void OnReq1933(int pageIndex, bool onlyMine, MomentModel::CircleType circleType, ReplyAction action = {});
  void OnReq1936(const std::string& tweetId, MomentModel::TweetType type, MomentModel::CircleType circleType,
                 ReplyAction action = {});
  void OnReq1937(const std::string& tweetId, const std::string& replyId, int publisherId,
                 MomentModel::TweetType tweetType, MomentModel::CircleType circleType,
                 ReplyAction action = {});
  void OnReq1938(int userId, const std::string& battleId, int vsUserId,
                 ReplyAction action = {});  // a battle to watch
  void OnReq1939(int userId, const std::string& tweetId, MomentModel::TweetType type,
                 MomentModel::CircleType circleType, ReplyAction action = {});  // like
  /// A post is no more, in whatever circles it stood.
  static void ForgetMoment(const std::string& tweetId);

  // --- exchange.cpp
  void OnReq1940(int outCardId, int inCardId, ReplyAction action = {});
  void OnReq1941(const std::string& tweetId, int publishId, const Protocol::BagItem& outItem, int responderId,
                 const Protocol::BagItem& inItem, ReplyAction action = {});
  void OnReq1942(ReplyAction action = {});  // collects
  void OnReq1943(const std::string& swapId, ReplyAction action = {});

  // --- duels.cpp: challenges to everybody
  void OnReq1950(int status, const std::string& content,
                 ReplyAction action = {});  // 1 post it, 2 take it down
  void OnReq1951(int friendId, int status, const std::string& fightingId, int publisherId,
                 ReplyAction action = {});
  void OnReq1953(int friendId, ReplyAction action = {});
  void OnReq1955(const std::string& fightingId, ReplyAction action = {});
  void CancelMomentsFighting();

  // --- call_up.cpp
  void OnReq1956(ReplyAction action = {});
  void OnReq1957(int userId, ReplyAction action = {});
  void OnReq1958(int awardId, ReplyAction action = {});
  void OnReq1959(int userId, int operation, ReplyAction action = {});  // 0 yes, 1 no

  // --- screens
  static void ShowSocialLayer();
  static void ShowSocialInfoDialog(const SocialModel::Social& social);
  static void ShowFriendInfoDialog(const FriendModel::Friend& one);
  static void ShowCircleLayer(CircleTab tab);
  static void ShowFriendSendFightDialog(int friendID, const std::string& friendName);
  /// Opens it and asks him, unless that would reach nobody.
  static void SendChallenge(int id, const std::string& name, const std::function<void(ReplyAction)>& ask);
  static void ShowFriendReceiveFightDialog(int friendID, const std::string& friendName,
                                           const std::string& avatarId);
  static void ShowFriendLineupDialog(int friendID, int battleType, OnFriend onSelectedLineupAction,
                                     OnFriend onRefusedFightingAction);
  static void ShowFriendLineupWaitDialog(int friendID, const std::string& friendName,
                                         OnFriend onRefusedFightingAction, OnFriend onCanceledFightingAction);
  static void ShowFriendPassWordMatch();
  static void ShowFriendMatching(int pwd, const FriendModel::Friend& one);
  static void ShowFriendSendPasswordWaitDialog(int pwd, int leftTime);
  // Nothing opens without a duel.
  static void ShowWatchTvDialog(FightingADuelModel::Duel fightingADuel, int onlookerUserId);
  static void ShowPostFightingMomentDialog(FightingADuelModel::Duel fightingADuel);
  static void ShowInviteFightDialog(FightingADuelModel::Duel fightingADuel);
  static void ShowEmotionDialog();
  static void ShowBattleResultRequestFriendDialog(int friendID);
};

inline FriendController& FriendRequests() {
  return Singleton<FriendController>::Ref();
}

}  // namespace Game
