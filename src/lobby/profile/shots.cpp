// How the profile is shown for its pictures.

#include <string>

#include "cards/collecting_controller.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "lobby/player_controller.h"
#include "lobby/profile/ui_profile_info_view.h"
#include "model/offers/active_task_model.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Gives the profile twelve heroes and twenty-four cards with numbers computed from the index, so
// each run yields the same cards. Levels go from 3 to 9 and begin again at 3 with the eighth hero.
void AddCards(Protocol::response1608& profile) {
  for (int i = 0; i < 12; ++i) {
    Protocol::Role& role = *profile.add_roles();
    role.set_rolecfgid(1001 + i);
    role.set_rolelv(3 + i % 7);
  }
  // Derives the other numbers from the wins in whole numbers. 94 wins give a streak of 94 / 9 = 10
  // and 94 * 3 / 2 + 3 = 144 battles, so battles stay above wins.
  const auto add = [&](int id, int type, int wins) {
    Protocol::Card& card = *profile.add_cards();
    card.set_cardid(id);
    card.set_cardtype(type);
    card.set_star(4);
    card.set_winstreakmax(wins / 9);
    Protocol::BattleWinData& season = *card.add_battlewindata();
    season.set_seasonid(1);
    season.set_arenawincount(wins);
    season.set_arenabattlecount(wins * 3 / 2 + 3);
  };
  // The factors keep the wins positive to the end: they fall from 94 to 17 here, and from 60 to 15
  // and 33 to 8 in the loop below.
  for (int i = 0; i < 12; ++i) add(1001 + i, 3, 94 - i * 7);
  for (int i = 0; i < 6; ++i) {
    add(2001 + i, 5, 60 - i * 9);
    add(3001 + i, 6, 33 - i * 5);
  }
}

// Adds nine battle records and twenty career entries. The user id and nickname must already be
// set, because the winner and the own lineups are read from the profile.
void AddBattles(Protocol::response1608& profile) {
  const int now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  const char* rivals[] = {"Orla Finch", "Tobin Reed", "林小满", "Asa Bloom", "Old Teo"};
  for (int i = 0; i < 9; ++i) {
    Protocol::BattleRecord& record = *profile.add_records();
    // The indices 3 and 7 get type 10, the others run through 5, 6 and 7, so the list shows
    // several types.
    record.set_ty(i % 4 == 3 ? 10 : 5 + i % 3);
    record.set_tvid(std::to_string(i));
    // The age grows by doubling: the shifts are 0, 1, 3, 4, 6, 7, 9, 10 and 12. The first battle
    // is 700 seconds old, the last 700 * 4096 = 2867200 seconds, about 33 days, which gives times
    // of very different size.
    record.set_time(now - 700 * (1 << (i * 3 / 2)));
    // Battles 1, 4 and 7 go to the rival. The id must be the one his lineup gets below, or the
    // winner would match neither side.
    record.set_winnerid(i % 3 == 1 ? 10400 + i : profile.userid());
    for (const bool own : {true, false}) {
      Protocol::BattleRecordLineup& lineup = *record.add_lineups();
      lineup.set_userid(own ? profile.userid() : 10400 + i);
      lineup.set_nickname(own ? profile.nickname() : rivals[i % 5]);
      // The own side has 1001 to 1004 each time. The rival's heroes lie five apart modulo 20, so
      // the four differ: battle 0 gives 1005, 1010, 1015 and 1020.
      for (int hero = 0; hero < 4; ++hero)
        lineup.add_roleids(1001 + (own ? hero : (i * 3 + hero * 5 + 4) % 20));
    }
  }
  for (int i = 0; i < 20; ++i) {
    Protocol::BattleData& battle = *profile.mutable_careerdata()->add_battledata();
    // Every fourth entry is lost, starting with index 2, which makes 15 victories and 5 defeats.
    battle.set_iswin(i % 4 != 2);
    // The product is taken before the remainder: index 5 gives 185 % 160 = 25 and so 115. Damage
    // stays within 90 to 249.
    battle.set_damage(90 + i * 37 % 160);
    battle.set_shield(30 + i * 23 % 70);
    battle.set_heal(20 + i * 31 % 60);
  }
}

// Builds a whole server reply for the own or another player and opens the main profile screen on
// the given tab. Identity is filled first, since AddBattles reads it.
void ShowProfile(bool own, int tab) {
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  Protocol::response1608 profile;
  profile.set_userid(own ? player.AccountInfo.userId : 10388);
  profile.set_nickname(own ? player.AccountInfo.nickname : "Orla Finch");
  profile.set_sign(own ? "Paper cuts, but I cut first." : "");
  profile.set_avatar(own ? "102_201" : "105_202");
  profile.set_favouritecardid(own ? 1003 : 1004);
  profile.set_logindays(128);
  profile.set_collection(214);
  profile.set_chapter(2);
  profile.set_vistors(1204);
  profile.set_fans(87);
  profile.set_likes(312);
  profile.set_respect(41);
  profile.set_wincount(268);
  profile.set_stars(64);
  profile.set_cardtotallv(1024);
  // The newest month comes first, the order in which ProfileLayer passes the seasons to its
  // dropdown.
  for (const char* const month : {"2026-12", "2026-11"}) {
    Protocol::ArenaRecord& season = *profile.add_standardrecords();
    season.set_month(month);
    season.set_segment(4);
  }
  profile.add_rankrecords()->set_segment(5);
  Protocol::BattleStats& battles = *profile.mutable_careerdata()->mutable_battlestats();
  battles.set_onlinetime(1880);
  battles.set_killroles(905);
  battles.set_usecards(4380);
  Protocol::CollectionStats& collection = *profile.mutable_careerdata()->mutable_collectionstats();
  collection.set_gold(182'400);
  for (const int size : {14, 31, 41, 6, 18, 5}) collection.add_itemtypeval(size);
  AddCards(profile);
  AddBattles(profile);
  // The bundle below carries only the tab, so the profile goes into PlayerModel before the screen
  // opens. kCompact fetches it from there too.
  Singleton<PlayerModel>::Ref().ProfileData = std::make_shared<PlayerProfile>(profile);
  LayerManager::ShowLayer(LayerType::ProfileMainLayer, LayerKind::Screen,
                          Bundle().Put(UIGeneralTabBarsLayer::kTabType, tab));
}

const ShotOf kOwn("UI_Lobby_MainProfileLayer_Prefab", [] { ShowProfile(true, 0); });
// Opens the main screen only to have the profile built and stored, closes it, and shows the same
// data on the single page.
const ShotOf kCompact("UI_NewProfileLayer_Prefab", [] {
  ShowProfile(true, 0);
  LayerManager::CloseLayer();
  Singleton<PlayerController>::Ref().ShowProfile(Singleton<PlayerModel>::Ref().ProfileData);
});
const ShotOf kOther("profile.other", [] { ShowProfile(false, 0); });
const ShotOf kCards("profile.cards", [] { ShowProfile(true, 1); });
const ShotOf kCareer("profile.career", [] { ShowProfile(true, 2); });
// The tasks are cleared before the screen opens, so that it is built in the locked state.
const ShotOf kCareerLocked("profile.career.locked", [] {
  Singleton<ActiveTaskModel>::Ref().Clear();
  ShowProfile(true, 2);
});
const ShotOf kForm("profile.form", [] { ShowProfile(true, 3); });
const ShotOf kBattles("profile.battles", [] { ShowProfile(true, 4); });
const ShotOf kRename("UI_Profile_RenameLayer_Prefab", [] {
  Singleton<PlayerController>::Ref().ShowReNameLayer(Singleton<PlayerModel>::Ref().AccountInfo.nickname);
});
// The dialog takes its text from BaseInfo.sign when it enters, so the sample signature has to be
// placed there, not in the argument.
const ShotOf kSign("UI_Profile_SignLayer_Prefab", [] {
  Singleton<PlayerModel>::Ref().BaseInfo.sign = "Paper cuts, but I cut first.";
  Singleton<PlayerController>::Ref().ShowSignLayer("");
});

const ShotOf kAvatar("UI_Lobby_Profile_Avatar", [] { CollectingController::ShowAvatarLayer(); });
const ShotOf kWardrobe("UI_Lobby_MyCollecting_Prefab", [] { CollectingController::ShowMyCollectingLayer(); });
// InitAvatar comes before the frames are read. The last frame is offered, and without frames no
// dialog opens.
const ShotOf kBuy("UI_Lobby_Basic_Buy_Options_Prefab", [] {
  CollectingModel& things = Singleton<CollectingModel>::Ref();
  things.InitAvatar();
  const auto& frames = things.Get(CollectingType::AvatarFrame);
  if (!frames.empty()) CollectingController::ShowBuyOptionsLayer(CollectingType::AvatarFrame, frames.back());
});
// The picker is opened by the handler of a page within the main screen, so that screen must be up
// first. If the page is not found, the picture shows the profile alone.
const ShotOf kPicker("UI_Lobby_Basic_Custom_HeroCard_Items_Prefab", [] {
  ShowProfile(true, 0);
  if (auto* page =
          LayerManager::GetInstance().GetSingleUI(LayerType::ProfileMainLayer)->GetBelow<UIProfileInfoView>())
    page->OnSetFavouriteButtonClicked();
});

}  // namespace

}  // namespace Game
