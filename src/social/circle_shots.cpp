// How the screens of the circle are shown for their pictures.

#include <google/protobuf/any.pb.h>

#include <functional>

#include "engine/core/world.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "social/moment_items.h"
#include "social/official_profile.h"
#include "social/ui_circle_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

using Tab = FriendController::CircleTab;
using Circle = MomentModel::CircleType;

// Builds a finished duel that its publisher has won. Each call makes a new object, so a caller may
// change what it gets without affecting the other pictures. Answer copies it and overwrites the
// time and, for the player's own circle, also publisher, status and type; the dialogs below take
// it as it is.
FightingADuelModel::Duel SomeDuel() {
  constexpr int kOver = 4, kFair = 3, kTobin = 90004, kOrla = 90001;
  auto duel = std::make_shared<Protocol::FightingADuel>();
  duel->set_status(kOver);
  duel->set_battletype(kFair);
  duel->set_time(1798000000);
  duel->set_tvid("1");
  duel->set_publisherid(kTobin);
  duel->set_winner(kTobin);
  duel->set_nickname("Tobin Reed");
  duel->set_avatar("101_201");
  duel->set_reviewerid(kOrla);
  duel->set_reviewernickname("Orla Finch");
  duel->set_revieweravatar("104_202");
  // Four places on each side: the publisher gets roles 1001 to 1004 with equipment 2001 to 2004,
  // the reviewer roles 1008 to 1011 with 2006 to 2009. The ranges don't overlap, so the two sides
  // can be told apart in the picture.
  for (int place = 0; place < 4; ++place) {
    Protocol::ShowLineupMember &one = *duel->add_publisherlineup(), &other = *duel->add_reviewerlineup();
    one.set_rolecfgid(1001 + place);
    one.set_equipid(2001 + place);
    other.set_rolecfgid(1008 + place);
    other.set_equipid(2006 + place);
  }
  // The publisher has items 3001 and 3002, the reviewer 3004 and 3005.
  for (const int item : {3001, 3002}) {
    duel->add_publisherlineupitem(item);
    duel->add_reviewerlineupitem(item + 3);
  }
  return duel;
}

/// As the server tells it to somebody who has no friends yet.
void Answer(Circle circle) {
  MomentModel::Payloads posts;
  // Posts are dated back from the server's time, so their age is the same whenever the picture is
  // taken: now - 300 is five minutes old, now - 900 a quarter of an hour.
  const auto now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  if (circle == Circle::WorldChannel) {
    Protocol::Tweet post;
    post.set_tweetid("1");
    post.set_time(now - 300);
    post.set_publisherid(90001);
    post.set_nickname("Orla Finch");
    post.set_avatar("104_202");
    post.set_content("Whose glove is this, backstage? Left hand, green, slightly sad.");
    posts.Add()->PackFrom(post);
    Protocol::FightingADuel duel = *SomeDuel();
    duel.set_time(now - 900);
    duel.set_content("Just to warm up.");
    posts.Add()->PackFrom(duel);
  } else if (circle == Circle::Mine) {
    constexpr int kWaits = 1, kRuns = 3, kDraft = 11;
    Protocol::FightingADuel duel = *SomeDuel();
    duel.set_publisherid(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    duel.set_time(now - 60);
    duel.set_status(kWaits);
    duel.set_battletype(kDraft);
    duel.set_content("One pool. Who dares?");
    posts.Add()->PackFrom(duel);
    // PackFrom has already written the first duel into its payload, so changing the same object
    // affects only the second post. The first one waits, this one runs.
    duel.set_tweetid("2");
    duel.set_status(kRuns);
    posts.Add()->PackFrom(duel);
  } else if (circle == Circle::Friends) {
    // The status also tells the two offers apart: 0 gives id "0", an age of 300 seconds and item
    // 1002, while 1 gives id "1", 600 seconds and item 1003. Both ask for item 1005.
    for (const int status : {0, 1}) {  // one waits, one is taken
      Protocol::SwapInfo offer;
      offer.set_tweetid(std::to_string(status));
      offer.set_time(now - 300 * (status + 1));
      offer.set_publisherid(90001);
      offer.set_nickname("Orla Finch");
      offer.set_avatar("104_202");
      offer.set_status(status);
      offer.mutable_publisheritem()->set_itemid(1002 + status);
      offer.mutable_publisheritem()->set_itemnum(2);
      offer.mutable_revieweritem()->set_itemid(1005);
      offer.mutable_revieweritem()->set_itemnum(2);
      posts.Add()->PackFrom(offer);
    }
  } else if (circle == Circle::Official) {
    // Added to the small ids to make the publisher's number, such as 100,000,004 for 4. These
    // posts carry no name or text, only id, time and publisher. Their ages are 2, 8 and 14 hours,
    // so the newest comes first.
    constexpr int kOfficials = 100'000'000;
    for (const int id : {1, 4, 7}) {
      Protocol::OfficeTweet post;
      post.set_tweetid(std::to_string(id));
      post.set_time(now - id * 7200);
      post.set_publisherid(kOfficials + id);
      posts.Add()->PackFrom(post);
    }
  }
  // The model is filled before the message goes out, so that whoever hears kMomentsRefreshed finds
  // the posts there.
  Singleton<MomentModel>::Ref().Parse(0, posts.size(), posts, circle);
  MessageCenter::DispatchMessage(kMomentsRefreshed, circle);
}

/// Without the cards that others have sent him: they would cover it.
std::function<void()> Show(Tab tab, Circle circle) {
  // Nothing opens yet: Show only returns the function that will do it, with its own copies of tab
  // and circle.
  return [tab, circle] {
    FriendController::ShowCircleLayer(tab);
    // Comes after the layer has been opened, so that the layer is there for the message. Where
    // there are servers, the invented posts are left out.
    if (!ShotOf::HasServers()) Answer(circle);
    constexpr const LayerType& kGifts = LayerType::UI_ItemList_Prefab;
    if (auto* layer = engine::World::Get().FindComponent<UICircleLayer>())
      layer->Invoke("gifts", 0, 0.1f, [] {
        // Tested when the 0.1 seconds are over, not when the layer opens, because the list of
        // gifts may appear in between. Closing is tried only if it is open by then.
        if (LayerManager::IsOpen(kGifts)) LayerManager::Close(kGifts);
      });
  };
}

// Pairs the name of each picture with the steps that bring its screen up. For the circles, tab and
// circle must name the same one, or the posts would go to a circle other than the one on view.
const ShotOf kCircle({
    {"UI_Lobby_Circle_Prefab", Show(Tab::WorldChannel, Circle::WorldChannel)},
    {"circle.friends", Show(Tab::Friends, Circle::Friends)},
    {"circle.official", Show(Tab::Official, Circle::Official)},
    {"circle.mine", Show(Tab::Mine, Circle::Mine)},
    {"UI_Lobby_FriendGroup_Post_Moment_Prefab",
     [] { LayerManager::ShowLayer(LayerType::FriendGroupPostMomentLayer, LayerKind::PopUpOnBlur); }},
    {"UI_Lobby_FriendGroup_Reply_Moment_Prefab",
     [] {
       MomentModel::MomentBaseModel post;
       // Only the publisher's id is set in the post itself; avatar, name and text are handed over
       // separately.
       post.PublisherId = 90004;
       UIFriendGroupMomentItem::ShowMomentReplyLayer(post, Circle::WorldChannel, "101_201", "Tobin Reed",
                                                     "Ten wins in a row! The owl owes me a coin.", 0);
     }},
    {"UI_Lobby_FriendGroup_Invite_Fight_Prefab",
     [] {
       // The choice lives in the shared controller, not in the dialog, so it is set before the
       // dialog opens. It is the same number as kFair in SomeDuel, and it stays set afterwards.
       Singleton<FriendController>::Ref().chooseBattleType = 3;
       FriendController::ShowInviteFightDialog(SomeDuel());
     }},
    {"UI_Common_Share_FightMoment_Prefab",
     [] { FriendController::ShowPostFightingMomentDialog(SomeDuel()); }},
    {"UI_Lobby_Friend_WatchTv_Prefab", [] { FriendController::ShowWatchTvDialog(SomeDuel(), 0); }},
    {"UI_MainUI_WatchVideo_Prefab",
     [] { LayerManager::ShowLayer(LayerType::UI_WatchVideo_Layer, LayerKind::PopUpTapOutside); }},
    {"UI_Lobby_OfficialCircle_Profile_Prefab",
     [] {
       // The profile is written out here instead of being found by one of the official ids above,
       // so this picture doesn't need the official circle to be filled first.
       UIOfficialCircleProfileLayer::ShowOfficialIDProfile(
           {"Pip Lanternhand", "103_200", "Holds the lamp, watches the door"});
     }},
});

}  // namespace

}  // namespace Game
