#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/people/social_events.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// What somebody is doing, told by sign, word and colour.
class DoingLine : public engine::Component {
 public:
  void Show(int status, int offlineTime);

 private:
  std::vector<engine::Color> Colors;  // of the words: here, busy, away
  engine::Ref<engine::Text> StatusTxt;
  engine::Ref<engine::Image> StatusIcon;

  DESCRIBE(DoingLine, engine::Component, FIELDS(Colors, StatusTxt, StatusIcon))
};

/// Somebody in a list or dialog: his face, his name, what he is doing. A tap says more of him.
class PersonCell : public engine::Component {
 public:
  virtual void OnClick() = 0;
  void OnDestroy() override;

 protected:
  void ShowFace(int avatarID, int avatarFrameID);
  void ShowName(int userId, const std::string& name);
  void ShowDoing(int status, int offlineTime);
  void Clear();

  engine::Ref<engine::Object> PlayerNameRoot;
  engine::Ref<DoingLine> Doing;

 private:
  int NameSize = 22;
  engine::Ref<engine::Object> AvatarTrans;  // a small picture in its frame
  engine::Ref<engine::Image> Face;          // or the hero on it, large
  engine::Ref<engine::Image> Bust;          // or him alone, where he sits
  engine::Ref<engine::Object> Away;         // night over the face of those who are not here
  engine::Ref<PlayerAvatar> avatar_;
  PlayerNameFactory::Holder name_;

  DESCRIBE(PersonCell, engine::Component, FIELDS(PlayerNameRoot, Doing, NameSize),
           OPTIONAL(AvatarTrans, Face, Bust, Away), METHODS(OnClick))
};

/// One of the player's social lists, and whether both follow each other.
class UISocialItem : public PersonCell {
 public:
  enum class InteractionTypes { Forbidden, Profile, SocialInfo };
  InteractionTypes InteractionType = InteractionTypes::SocialInfo;

  void SetSocial(const SocialModel::Social& social);
  void OnClick() override;
  void OnFollowClicked();

 private:
  void OnUpdateSocialEvent(const SocialModel::Social& social);
  void OnSocialStateChangedEvent(int userId);
  void OnSocialContentChangedEvent(int userId);
  void OnSocialRelationshipChangedEvent(int userId);
  bool Renew(int userId);  // false: about somebody else
  void ShowRelationship();

  SocialModel::Social social_;
  engine::Ref<engine::Image> RelationshipIcon;
  engine::Ref<engine::Text> RelationshipTxt;
  engine::Ref<engine::Object> FollowButton;  // while he is not followed

  DESCRIBE(UISocialItem, PersonCell, FIELDS(InteractionType),
           OPTIONAL(RelationshipIcon, RelationshipTxt, FollowButton), METHODS(OnFollowClicked),
           EVENTS(OnUpdateSocialEvent, kSocialChanged, OnSocialStateChangedEvent, kSocialStateChanged,
                  OnSocialContentChangedEvent, kSocialContentChanged, OnSocialRelationshipChangedEvent,
                  kRelationshipChanged))
};

/// A friend, a recent rival or somebody who wants to be a friend.
class UIFriendItem : public PersonCell {
 public:
  enum class InteractionTypes { Forbidden, Profile, FriendInfo };
  InteractionTypes InteractionType = InteractionTypes::FriendInfo;

  void SetFriend(const FriendModel::Friend& one);
  const FriendModel::Friend& Friend() const { return friend_; }
  void OnClick() override;

 private:
  void OnRefreshFriendItemEvent(const FriendModel::Friend& one);

  FriendModel::Friend friend_;
  engine::Ref<engine::Object> ApplyObj, RecommendObj, FightingObj;
  engine::Ref<engine::Text> StarsTxt, PlayerIdTxt;

  DESCRIBE(UIFriendItem, PersonCell, FIELDS(InteractionType),
           OPTIONAL(ApplyObj, RecommendObj, FightingObj, StarsTxt, PlayerIdTxt),
           EVENTS(OnRefreshFriendItemEvent, kFriendItemChanged))
};

/// The hero on somebody's avatar, from head to belt: a picture's path.
std::string FaceOf(int avatarID);
// The player's own: his favourite hero, as he is dressed.
std::string OwnFace();
std::string OwnBust();  // without anything behind him
std::string OwnFigure();

}  // namespace Game
