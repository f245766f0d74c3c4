#pragma once

#include <string>

#include "engine/core/event.h"
#include "model/people/callup_model.h"
#include "model/people/friend_model.h"
#include "model/people/moment_model.h"
#include "model/people/social_model.h"
#include "model/player/player_model.h"

// What happens between the player and the others.

namespace Game {

// --- who is who

/// Whom a search has found; without a value: nobody.
inline constexpr engine::Event<SocialModel::Social> kSocialFound{"FriendController.SearchSocialEvent"};
/// The same for lists of friends.
inline constexpr engine::Event<FriendModel::Friend> kFriendFound{"FriendController.SearchFriendEvent"};
/// How the server has answered the wish to follow somebody: 1 done, else why not, with words for the text.
inline constexpr engine::Event<int, std::string> kFollowAnswered{"FriendController.AddFriendEvent"};

/// A list has somebody more, or less.
inline constexpr engine::Event<SocialModel::SocialType> kSocialAdded{"FriendController.AddSocialEvent"};
inline constexpr engine::Event<SocialModel::SocialType> kSocialRemoved{"FriendController.RemoveSocialEvent"};
inline constexpr engine::Event<SocialModel::SocialType> kSocialsRefreshed{
    "FriendController.RefreshSocialListEvent"};
inline constexpr engine::Event<SocialModel::SocialType> kMoreSocialsLoaded{
    "FriendController.LoadMoreSocialsEvent"};
inline constexpr engine::Event<SocialModel::Social> kSocialChanged{"FriendController.UpdateSocialEvent"};
/// A list has news that it does not show yet, or no longer has.
inline constexpr engine::Event<> kSocialMarksChanged{"FriendController.SocialRedPointRefreshEvent"};
// About the player of this id; SocialModel knows more.
inline constexpr engine::Event<int> kFollowed{"FriendController.AddFansEvent"};  // he follows this player now
inline constexpr engine::Event<int> kRelationshipChanged{"FriendController.SocialRelationshipChangedEvent"};
inline constexpr engine::Event<int> kSocialStateChanged{"FriendController.SocialStateChangedEvent"};
/// Then what: 1 his name, 2 his avatar.
inline constexpr engine::Event<int, int> kSocialContentChanged{"FriendController.SocialContentChangedEvent"};
/// Somebody applauds.
inline constexpr engine::Event<SocialModel::Social> kApplause{"FriendController.BePraisedEvent"};

inline constexpr engine::Event<FriendModel::EnumOpt, FriendModel::EnumFriendType, FriendModel::Friend>
    kFriendChanged{"FriendController.RefreshFriendEvent"};
/// A cell that shows this friend draws him anew.
inline constexpr engine::Event<FriendModel::Friend> kFriendItemChanged{
    "FriendController.RefreshFriendItemEvent"};
/// Friends have come or gone, or there are more or fewer of them.
inline constexpr engine::Event<> kFriendsOnline{"FriendController.RefreshFriendOnlineEvent"};
inline constexpr engine::Event<> kFriendMarksChanged{"FriendController.RedPointRefreshEvent"};

// --- battles with friends

/// How far it has come; user id, name and avatar of the other one.
inline constexpr engine::Event<FriendModel::EnumFriendMode, FriendModel::EnumFriendFight, int, std::string,
                               std::string>
    kFriendFight{"FriendController.FriendFightEvent"};
/// What the player does whom the same password has brought.
inline constexpr engine::Event<FriendModel::Friend> kPasswordFriendChanged{
    "FriendController.RefreshPwdFriendEvent"};

// --- posts

inline constexpr engine::Event<MomentModel::CircleType> kMomentsRefreshed{
    "FriendController.RefreshMomentListEvent"};
inline constexpr engine::Event<MomentModel::CircleType> kMoreMomentsLoaded{
    "FriendController.LoadMoreMomentsEvent"};
inline constexpr engine::Event<MomentModel::CircleType, MomentModel::Moment> kMomentAdded{
    "FriendController.AddMomentEvent"};
inline constexpr engine::Event<MomentModel::CircleType> kMomentRemoved{"FriendController.RemoveMomentEvent"};
inline constexpr engine::Event<MomentModel::Moment> kMomentChanged{"FriendController.UpdateMomentEvent"};
/// The post's id.
inline constexpr engine::Event<std::string> kReplyAdded{"FriendController.AddMomentReplyEvent"};
/// Ids of post and reply, and where the reply was; -1: nowhere.
inline constexpr engine::Event<std::string, std::string, int> kReplyRemoved{
    "FriendController.RemoveMomentReplyEvent"};
/// The post's id, and its author.
inline constexpr engine::Event<std::string, int> kPostLiked{"FriendController.GiveALikeSucceedEvent"};

// --- exchanges; the values are ids of their posts

inline constexpr engine::Event<> kExchangeOffered{"FriendController.OnLaunchCardExchangeSuccessEvent"};
/// Without a value: one that others have taken.
inline constexpr engine::Event<std::string> kExchanged{"FriendController.CardExchangeSuccessEvent"};
inline constexpr engine::Event<std::string> kExchangeCancelled{"FriendController.CancelCardExchangeEvent"};
/// How many may still be made. Without a value: the server has told none.
inline constexpr engine::Event<PlayerModel::CoolDown> kExchangesChanged{
    "FriendController.CardExchangeCountChangedEvent"};

/// The player's own challenge: 1 it is posted, 2 taken down.
inline constexpr engine::Event<int> kDuelLaunched{"FriendController.LaunchFightingEvent"};

// --- who has brought whom; `bool`: about who has brought the player

inline constexpr engine::Event<> kCallupKnown{"FriendController.AccessCallupInfoEvent"};
inline constexpr engine::Event<bool, CallupModel::CallUpRole> kCallupAdded{"FriendController.AddCallupEvent"};
inline constexpr engine::Event<int> kCallupAwardCollected{"FriendController.CollectCallupAwardEvent"};
inline constexpr engine::Event<int, bool, CallupModel::BindState, CallupModel::CallUpRole> kBindingChanged{
    "FriendController.BindingStateChangedEvent"};
/// User id, his wins, his name.
inline constexpr engine::Event<int, int, std::string> kCallupChanged{"FriendController.RefreshCallupEvent"};
inline constexpr engine::Event<> kCallupEnded{"FriendController.UnbindCallupEvent"};

}  // namespace Game
