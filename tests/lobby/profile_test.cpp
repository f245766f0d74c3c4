#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "lobby/player_controller.h"
#include "model/player_model.h"
#include "model/player_profile.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

TEST(PlayerModel, ARenameIsFreeOnceThenPaidThenRefused) {
  using enum PlayerModel::RenameState;
  PlayerModel player;
  EXPECT_EQ(player.GetReNameState(), ReName_First);
  for (const auto& [count, state] : {std::pair(-1, ReName_First), {0, ReName_ChangeOne}, {1, ReName_ChangeMore},
                                     {-2, ReName_ChangeMore}}) {
    Protocol::CoolDown counter;
    counter.set_what("changeName");
    counter.set_count(count);
    player.UpdateCoolDown(counter);
    EXPECT_EQ(player.GetReNameState(), state) << count;
  }
  EXPECT_EQ(player._Cools.size(), 1u);
}

class Profile : public GameStage {
 protected:
  Profile() { Singleton<LoadConfigMgr>::Ref().LoadAll(); }
  ~Profile() override { Singleton<CfgMgr>::Ref().Clear(); }

  static void AddCard(Protocol::response1608& reply, int id, int type, int season, int standard, int fought,
                      int ranked = 0) {
    Protocol::Card& card = *reply.add_cards();
    card.set_cardid(id);
    card.set_cardtype(type);
    Protocol::BattleWinData& wins = *card.add_battlewindata();
    wins.set_seasonid(season);
    wins.set_arenawincount(standard);
    wins.set_arenabattlecount(fought);
    wins.set_rankingwincount(ranked);
    wins.set_rankbattlecount(ranked);
  }
};

TEST_F(Profile, CardsAreListedByTheVictoriesThatCount) {
  Protocol::response1608 reply;
  AddCard(reply, 3001, 6, 7, 0, 2);
  AddCard(reply, 2001, 5, 7, 2, 3);
  AddCard(reply, 1001, 3, 7, 3, 4, 1);
  AddCard(reply, 1002, 3, 6, 2, 3);
  PlayerProfile profile(reply);
  struct Case {
    int type, season, mode;
    std::string rows;  // card:victories:percent
  };
  for (const Case& row : {
           Case{PlayerProfile::kAnyCard, PlayerProfile::kAnySeason, PlayerProfile::kAnyMode,
                "1001:4:80 1002:2:66 2001:2:66 3001:0:0 "},
           Case{PlayerProfile::kHeroCard, PlayerProfile::kAnySeason, PlayerProfile::kArena, "1001:3:75 1002:2:66 "},
           Case{PlayerProfile::kAnyCard, 7, PlayerProfile::kRanked, "1001:1:100 1002:0:0 2001:0:0 3001:0:0 "},
           Case{PlayerProfile::kItemCard, 6, PlayerProfile::kAnyMode, "3001:0:0 "},
       }) {
    profile.CreateCardsProfiles(row.type, row.season, row.mode);
    std::string rows;
    for (const auto& card : profile.cardProfiles)
      rows += std::to_string(card.cfgId) + ":" + std::to_string(card.winNum) + ":" +
              std::to_string(card.battleWinRate) + " ";
    EXPECT_EQ(rows, row.rows);
  }
  EXPECT_EQ(profile.ownHeroCardNum, 4);
}

TEST_F(Profile, AnOpenOneShowsWhatHasChangedAndNeedsNothing) {
  // Nothing but a name: every page must do with it.
  Protocol::response1608 reply;
  reply.set_userid(10388);
  reply.set_nickname("Orla <b>Finch");
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ProfileData = std::make_shared<PlayerProfile>(reply);
  Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
  Step(3);
  EXPECT_EQ(Find("NameTxt")->Get<engine::Text>()->text, "Orla <b>Finch");
  EXPECT_TRUE(Find("BtnFollow")->ActiveInScene());
  for (const char* page : {"CardRecord", "DataPanel", "RecentRecord", "BattleRecord"}) {
    SCOPED_TRACE(page);
    for (UITabEntry* tab : Find("UITabGroup")->GetAllBelow<UITabEntry>()) {
      tab->Tab->OnClick();
      Step(2);
    }
  }
  reply.add_records()->set_time(100);
  reply.add_records()->set_time(300);
  reply.add_records()->set_time(200);
  const PlayerProfile newer(reply);
  EXPECT_EQ(newer.records[0].time(), 300);
  EXPECT_EQ(newer.records[2].time(), 100);
}

}  // namespace
}  // namespace Game
