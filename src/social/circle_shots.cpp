// How the screens of the circle are shown for their pictures.

#include <functional>

#include "engine/core/world.h"
#include "foundation/singleton.h"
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
  for (int place = 0; place < 4; ++place) {
    Protocol::ShowLineupMember &one = *duel->add_publisherlineup(), &other = *duel->add_reviewerlineup();
    one.set_rolecfgid(1001 + place);
    one.set_equipid(2001 + place);
    other.set_rolecfgid(1008 + place);
    other.set_equipid(2006 + place);
  }
  for (const int item : {3001, 3002}) {
    duel->add_publisherlineupitem(item);
    duel->add_reviewerlineupitem(item + 3);
  }
  return duel;
}

/// Without the cards that others have sent him: they would cover it.
std::function<void()> Show(Tab tab) {
  return [tab] {
    FriendController::ShowCircleLayer(tab);
    constexpr const LayerType& kGifts = LayerType::UI_ItemList_Prefab;
    if (auto* circle = engine::World::Get().FindComponent<UICircleLayer>())
      circle->Invoke("gifts", 0, 0.1f, [] {
        if (LayerManager::IsOpen(kGifts)) LayerManager::Close(kGifts);
      });
  };
}

const ShotOf kCircle({
    {"UI_Lobby_Circle_Prefab", Show(Tab::WorldChannel)},
    {"circle.friends", Show(Tab::Friends)},
    {"circle.official", Show(Tab::Official)},
    {"circle.mine", Show(Tab::Mine)},
    {"UI_Lobby_FriendGroup_Post_Moment_Prefab",
     [] { LayerManager::ShowLayer(LayerType::FriendGroupPostMomentLayer, LayerKind::PopUpOnBlur); }},
    {"UI_Lobby_FriendGroup_Reply_Moment_Prefab",
     [] {
       MomentModel::MomentBaseModel post;
       post.PublisherId = 90004;
       UIFriendGroupMomentItem::ShowMomentReplyLayer(post, MomentModel::CircleType::WorldChannel, "101_201",
                                                     "Tobin Reed",
                                                     "Ten wins in a row! The owl owes me a coin.", 0);
     }},
    {"UI_Lobby_FriendGroup_Invite_Fight_Prefab",
     [] {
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
       UIOfficialCircleProfileLayer::ShowOfficialIDProfile(
           {"Pip Lanternhand", "103_200", "Holds the lamp, watches the door"});
     }},
});

}  // namespace

}  // namespace Game
