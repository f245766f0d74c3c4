/*
 * Declares the dialogs in which a player writes to others, all built on UIFriendGroupMomentBase
 * and opened with an Intent whose extras are named by the Extra constants here. The battle post
 * derives from the word post and so shares its Sent, its OnExit and the speaking hero; the
 * challenge and the answer stand on the base alone. DESCRIBE ties the widget fields to the layout,
 * so a renamed field has to be renamed there as well.
 */
#pragma once

#include <string>

#include "foundation/extra.h"
#include "model/battles/fighting_a_duel.h"
#include "model/people/moment_model.h"
#include "social/words_dialog.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/tiles/lineup_board.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// A post of words alone.
class UIFriendGroupPostMoment : public UIFriendGroupMomentBase {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void InitUI() override;
  void OnSubmit() override;
  void OnExit() override;

 protected:
  /// It has been said.
  void Sent();

 private:
  engine::Ref<engine::Image> Myself;  // the player's hero, who speaks

  DESCRIBE(UIFriendGroupPostMoment, UIFriendGroupMomentBase, OPTIONAL(Myself))
};

/// A battle that everybody should see, with a few words.
class UIFriendGroupPostFightMoment : public UIFriendGroupPostMoment {
 public:
  static constexpr auto kFightingInfo = DialogExtra::kBattle;
  // Travels as an int and is cast to ViewingAngle in OnEnter: 0 is Left, 1 is Right. The order of
  // the enum is therefore part of what callers rely on.
  static constexpr Extra<int> kViewingAngle{"ViewingAngle"};

  enum class ViewingAngle { Left, Right };  // the publisher is at the left, or the reviewer

  void OnEnter(const IntentPtr& intent) override;
  void InitUI() override;
  void OnSubmit() override;
  void OnDestroy() override;

 private:
  // Empty when the intent brought no battle; then InitUI leaves the widgets alone and OnSubmit
  // sends nothing.
  FightingADuelModel::Duel fightingADuel;
  ViewingAngle viewingAngle = ViewingAngle::Left;
  engine::Ref<engine::Text> BattleTypeTxt;
  // Heros stands at the left and FriendLineUpHeros at the right, whoever of the two has published.
  engine::Ref<LineupBoard> Heros, FriendLineUpHeros;
  // The pairs follow the same rule: VictoryObj and PlayerNameRoot belong to the left, the other
  // two to the right.
  engine::Ref<engine::Object> VictoryObj, FriendVicotoryObj, PlayerNameRoot, OhterPlayerNameRoot;
  // Filled in InitUI and released in OnDestroy; a name added to this dialog needs both steps.
  PlayerNameFactory::Holder _playerNameBase, _otherPlayerNameBase;

  DESCRIBE(UIFriendGroupPostFightMoment, UIFriendGroupPostMoment,
           FIELDS(BattleTypeTxt, Heros, FriendLineUpHeros, VictoryObj, FriendVicotoryObj, PlayerNameRoot,
                  OhterPlayerNameRoot))
};

/// A challenge to whoever dares.
class UIFriendGroupInviteFight : public UIFriendGroupMomentBase {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void InitUI() override;
  void OnSubmit() override;

 private:
  engine::Ref<engine::Image> Myself;
  engine::Ref<engine::Text> BattleTypeTxt;

  DESCRIBE(UIFriendGroupInviteFight, UIFriendGroupMomentBase, FIELDS(Myself, BattleTypeTxt))
};

/// An answer to a post, or to somebody under it.
class UIFriendGroupReplyMoment : public UIFriendGroupMomentBase {
 public:
  static constexpr Extra<std::string> kTweetId{"TweetId"};
  static constexpr Extra<int> kPublisherId{"PublisherId"};
  // Below 1 when the post itself is answered rather than somebody under it.
  static constexpr Extra<int> kAtId{"AtId"};
  static constexpr Extra<std::string> kNickName{"NickName"};
  static constexpr Extra<int> kTweetType{"TweetType"};
  static constexpr Extra<int> kCircleType{"CircleType"};
  // This and the avatar are not copied into fields: InitUI reads them straight from the intent, as
  // nothing needs them later.
  static constexpr Extra<std::string> kContent{"Content"};
  static constexpr Extra<std::string> kAvatar{"Avatar"};

  void OnEnter(const IntentPtr& intent) override;
  void InitUI() override;
  void OnSubmit() override;
  void OnExit() override;
  void OnDestroy() override;

 private:
  // Copies of the extras, taken in OnEnter, that must last until OnSubmit puts them into the
  // request.
  std::string _tweetId, _nickName;
  int _publisherId = 0, _atId = 0;
  MomentModel::TweetType _tweetType{};
  MomentModel::CircleType _circleType{};
  engine::Ref<engine::Text> Title, ContentTxt;
  engine::Ref<engine::Object> AvatarTrans, PlayerNameRoot;
  engine::Ref<engine::Image> Myself;
  // Made in InitUI, recycled in OnExit, and null if it could not be made.
  engine::Ref<PlayerAvatar> _playerAvatar;
  PlayerNameFactory::Holder _playerNameBase;

  DESCRIBE(UIFriendGroupReplyMoment, UIFriendGroupMomentBase,
           FIELDS(Title, ContentTxt, AvatarTrans, PlayerNameRoot, Myself))
};

}  // namespace Game
