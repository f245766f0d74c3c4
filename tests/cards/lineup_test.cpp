/*
 * Checks how the shared team lineup model follows login data, edits, saves and resets. The fixture
 * writes a player as protobuf text and passes it through a login response into the models, so a
 * second login in a test acts like a reconnect. Tests then change the current lineup, either
 * through the model or directly in the structure it points to, and read the result back from the
 * model. Two tests go further: one compares costs with a battle dealt by the sandbox rules, the
 * last drops a connection to running servers.
 */
#include <google/protobuf/text_format.h>

#include <numeric>
#include <set>

#include "cards/lineup/team_lineup_controller.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "model/cards/card_model.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/item_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/battle/rules.h"
#include "sandbox/tables.h"
#include "tests/login/login_flow.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

using Model = TeamLineupModel;

/// A player with heroes of classes 1 to 4 and a second one of class 2, and three lineups.
class Lineups : public GameStage {
 protected:
  Lineups() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    const std::string cards = R"(
      tutorials {tutorialID: 5}
      roles {roleuid: "odo" rolecfgid: 1001 rolelv: 1} roles {roleuid: "runa" rolecfgid: 1002 rolelv: 2}
      roles {roleuid: "ilka" rolecfgid: 1003 rolelv: 3} roles {roleuid: "four" rolecfgid: 1004 rolelv: 4}
      roles {roleuid: "corro" rolecfgid: 1007 rolelv: 1}
      equips {equipId: 2001 equipLv: 1} equips {equipId: 2002 equipLv: 1}
      equips {equipId: 2004 equipLv: 1} equips {equipId: 2007 equipLv: 1}
      bagitems {itemid: 3001 itemnum: 1} bagitems {itemid: 3002 itemnum: 1})";
    // Builds one lineup as protobuf text. Only the id, the used flag and the hero in the second
    // place vary; the equipment 2002 stays there even if the uid is empty.
    const auto lineup = [](int id, int used, const char* second) {
      return "lineups {itype: 1 lineupId: " + std::to_string(id) + " used: " + std::to_string(used) + R"(
          members {roleuid: "odo" equipId: 2001 talentId: 10011} members {roleuid: ")" +
             second + R"(" equipId: 2002}
          members {roleuid: "ilka" equipId: 2004} members {roleuid: "four" equipId: 2007}
          itemsid: 3001 itemsid: 3002})";
    };
    // Lineup 1 is the one in use. Lineup 2 has no hero in its second place, so the three can be
    // told apart by id, use and content.
    player = cards + lineup(0, 0, "runa") + lineup(1, 1, "runa") + lineup(2, 0, "");
    Login(player);
  }
  ~Lineups() override {
    model.ClearAll();
    Singleton<CardModel>::Ref().Clear();
    Singleton<ItemModel>::Ref().InitItems({});
    Singleton<CfgMgr>::Ref().Clear();
  }
  // Returns void because ASSERT_TRUE can only leave such a function. An empty text parses as a
  // player without lineups, which is how a test logs in another account.
  static void Login(const std::string& player) {
    Protocol::response1002 reply;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player, reply.mutable_pyr()));
    FillModels(reply);
  }
  /// Marked places, in their order.
  std::string Faults() const {
    // Gives ten digits: places 0 to 3 are the heroes, 4 to 7 their equipment, 8 and 9 the items. A
    // missing equipment of the third member is therefore digit 4 + 2 = 6.
    std::string marks;
    for (const bool faulty : model.CheckTeamLineupErrorPos()) marks += faulty ? '1' : '0';
    return marks;
  }

  Model& model = Singleton<Model>::Ref();
  std::string player, why;
};

TEST_F(Lineups, TheOneInUseIsCurrentAndNoneOfAnotherAccount) {
  EXPECT_EQ(model.GetCurTeamLineup(), model.Get(1, 1));
  model.SwitchTeamLineupByBattleType(6);
  EXPECT_EQ(model.GetCurTeamLineup()->id, 1) << "there is none of that kind";
  // Clearing the flag alone does not move the current lineup; the switch on the next line makes
  // the model choose again.
  model.Get(1, 1)->isUse = false;
  model.SwitchTeamLineupByBattleType(1);
  EXPECT_EQ(model.GetCurTeamLineup()->id, 2) << "the last one when none is in use";
  // The new account has no lineups, so the pointer must be null instead of keeping the old one,
  // and the check must answer false without a lineup to look at.
  Login("");
  EXPECT_FALSE(model.GetCurTeamLineup());
  EXPECT_FALSE(model.CheckTeamLineup(why));
}

TEST_F(Lineups, AreWholeWithFourClassesAndAllPlacesFilled) {
  EXPECT_TRUE(model.CheckTeamLineup(why)) << why;
  Model::TeamLineup& lineup = *model.GetCurTeamLineup();
  // Three gaps of different kinds are made in place: item 1, equipment 2 and hero 0. They come
  // back as digits 9, 6 and 0.
  lineup.itemIDs[1] = lineup.teamLineupMembers[2].equipID = 0;
  lineup.teamLineupMembers[0].roleUid = "";
  EXPECT_FALSE(model.CheckTeamLineup(why));
  EXPECT_EQ(why, LanguageMgr::LanguageUI("UI_Lobby_PVPNew_16"));
  EXPECT_EQ(Faults(), "1000001001");
  // Places 1 and 3 now hold runa and corro, both of class 2. Only these two are marked, although
  // the three gaps are still there.
  lineup.teamLineupMembers[3].roleUid = "corro";
  EXPECT_FALSE(model.CheckTeamLineup(why));
  EXPECT_EQ(why.find("<color=#b24034>"), 0u) << why << ": two of a class hide what is missing";
  EXPECT_EQ(Faults(), "0101000000");
}

TEST_F(Lineups, UnsavedEditsOutliveALostConnectionAndCanBeUndone) {
  EXPECT_FALSE(model.DoTeamLineupForItem(3001, Model::TeamLineupOp::Add)) << "both places are taken";
  EXPECT_TRUE(model.DoTeamLineupForItem(3001, Model::TeamLineupOp::Dis));
  EXPECT_TRUE(model.DoTeamLineupForHero("runa", Model::TeamLineupOp::Dis));
  // A place is free at this point, so the refusal comes from the empty uid and not from a full
  // lineup.
  EXPECT_FALSE(model.DoTeamLineupForHero("", Model::TeamLineupOp::Add));
  EXPECT_TRUE(model.DoTeamLineupForHero("corro", Model::TeamLineupOp::Add));
  // The same text as in the constructor, still with runa and item 3001. A model that simply took
  // it over would lose the edits checked below.
  Login(player);  // the server tells everything anew
  EXPECT_EQ(model.GetTeamLineupBaseCardUIDs(), (std::vector<std::string>{"odo", "corro", "ilka", "four"}));
  // The items come first and the emptied place is left out, then follows the equipment in the
  // order of the members.
  EXPECT_EQ(model.GetTeamLineupBaseCardIDs(), (std::vector{3002, 2001, 2002, 2004, 2007}));
  // The switch comes between the edits and the undo, so what the undo goes back to must survive
  // it.
  model.SwitchTeamLineupByBattleType(Model::kOrdinary);  // a friend's challenge comes meanwhile
  model.ResetCurTeamLineup();
  const Model::Lineup lineup = model.GetCurTeamLineup();
  EXPECT_EQ(lineup->itemIDs[0], 3001);
  EXPECT_EQ(lineup->teamLineupMembers[1].roleUid, "runa");
}

TEST_F(Lineups, CardsChangePlaces) {
  Model::TeamLineup& lineup = *model.GetCurTeamLineup();
  const auto& members = lineup.teamLineupMembers;
  // Places 0 and 3 trade hero and talent only. Place 3 gets odo with 10011 but keeps 2007, until
  // the exchange of equipment below brings 2001 there.
  Model::Exchange(lineup, CardItemType::HeroCard, 0, 3);
  EXPECT_EQ(members[3].roleUid, "odo");
  EXPECT_EQ(members[3].talentID, 10011) << "it goes with the hero";
  EXPECT_EQ(members[3].equipID, 2007) << "the equipment stays";
  Model::Exchange(lineup, CardItemType::EquipCard, 0, 3);
  EXPECT_EQ(members[3].equipID, 2001);
  EXPECT_EQ(members[3].roleUid, "odo");
  Model::Exchange(lineup, CardItemType::ItemCard, 0, 1);
  EXPECT_EQ(lineup.itemIDs, (std::vector{3002, 3001}));
  // There are only two items, so place 5 does not exist. The call has to return without touching
  // memory beyond the list.
  Model::Exchange(lineup, CardItemType::ItemCard, 0, 5);

  Model::TakeOut(lineup, CardItemType::HeroCard, 3);
  EXPECT_TRUE(members[3].roleUid.empty() && !members[3].talentID);
  // Place 3 is the only one without a hero, so odo lands there again. His talent was set to 0 when
  // he was taken out and has to be found again by the model.
  EXPECT_TRUE(model.DoTeamLineupForHero("odo", Model::TeamLineupOp::Add));
  EXPECT_EQ(members[3].talentID, 10011) << "who returns has his talent again";
}

TEST_F(Lineups, ASavedOneTakesThePlaceOfTheOneInUse) {
  // Lineup 0 was not in use, yet its record says used is 1: converting a lineup for the server
  // also makes it the chosen one.
  Protocol::Lineup record = Model::ChangeTeamLineup2Protocol(*model.Get(1, 0));
  EXPECT_EQ(record.used(), 1);
  EXPECT_EQ(record.members(0).talentid(), 10011);
  record.set_name("Rain");
  // The update replaces the lineup with the same id and takes the flag from the former one, so the
  // count stays at three.
  model.UpdateTeamLineup(Model::ParseTeamLineup(record));
  EXPECT_EQ(model.GetCurTeamLineup(), model.Get(1, 0));
  EXPECT_EQ(model.Get(1, 0)->name, "Rain");
  EXPECT_FALSE(model.Get(1, 1)->isUse);
  EXPECT_EQ(model.GetTeamLineups().size(), 3u);
}

TEST_F(Lineups, AForgottenTalentStaysForgotten) {
  // The talent must vanish from each lineup, from the state kept for the undo and from
  // talentIDLast, or a hero who returns would bring it back.
  model.ForgetTalent("odo", 10011);
  for (const Model::Lineup& lineup : model.GetTeamLineups())
    EXPECT_EQ(lineup->teamLineupMembers[0].talentID, 0);
  model.ResetCurTeamLineup();
  EXPECT_EQ(model.GetCurTeamLineup()->teamLineupMembers[0].talentID, 0) << "an undo must not bring it back";
  EXPECT_EQ(model.GetCurTeamLineup()->teamLineupMembers[0].talentIDLast, 0);
}

TEST_F(Lineups, KnowHowStrongTheyAre) {
  float mana = 0, level = 0;
  int stars = -1;
  model.GetTeamLineupInfo(mana, level, stars);
  EXPECT_FLOAT_EQ(level, 1.8f) << "14 levels in 8 cards are 1.75; halves go to the even tenth";
  // A lineup with one item has no heroes or equipment to average. The result must be 0 and not a
  // division by zero, and must overwrite the level left from the call before.
  Model::TeamLineup items{.itemIDs = {3001}};
  model.GetTeamLineupInfo(mana, level, stars, &items);
  EXPECT_EQ(mana + level, 0);
}

TEST_F(Lineups, TellWhatTheCardsCostThatTheServerDeals) {
  Protocol::Player account;
  ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player, &account));
  const sandbox::battle::Rules rules{sandbox::Tables(Data())};
  for (const int talent : {10011, 10012}) {  // the second one brings a card
    // Index 1 is the lineup in use. The talent goes into the account, which the sandbox reads, and
    // from the same record into the model, so both sides judge the same cards.
    Protocol::Lineup& lineup = *account.mutable_lineups(1);
    lineup.mutable_members(0)->set_talentid(talent);
    model.UpdateTeamLineup(Model::ParseTeamLineup(lineup));
    const sandbox::battle::Lineup fighting = sandbox::battle::GuestOf(account).lineup;
    const sandbox::battle::Battle battle = sandbox::battle::Begin(rules, {fighting, fighting}, 1, 0);
    // Multisets keep duplicates, so three cards of cost 2 count as 2, 2, 2. Hand and library
    // together make the whole deck, however it was shuffled.
    std::multiset<int> dealt, shown;
    for (const auto& card : battle.sides[0].hand) dealt.insert(rules.card(card).mana);
    for (const auto& card : battle.sides[0].library) dealt.insert(rules.card(card).mana);

    model.DoTeamLineupColorLine();
    // The dictionary holds a list of colors for each cost, one entry per card. Adding the cost
    // once per color turns it back into a list of cards.
    for (const auto& [cost, colors] : model.GetcolorLineDict())
      for (size_t i = 0; i < colors.size(); ++i) shown.insert(cost);
    EXPECT_EQ(shown, dealt) << talent;
    float mana = 0, level = 0;
    int stars = 0;
    model.GetTeamLineupInfo(mana, level, stars);
    const float average = std::reduce(dealt.begin(), dealt.end(), 0.f) / static_cast<float>(dealt.size());
    // A mean rounded to a tenth may be off by 0.05; the last thousandth is room for float errors.
    EXPECT_NEAR(mana, average, 0.051f) << talent;
  }
}

TEST_F(LoginFlow, WhatIsChangedInALineupOutlivesALostConnection) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  TeamLineupController::ShowTeamLineupMainLayer(Model::kOrdinary, "");
  Step(30);
  // The exchange changes only the data. The message after it tells listeners that cards have
  // moved, as the static call sends none itself that the test could rely on.
  Model::Exchange(*TeamLineups().GetCurTeamLineup(), CardItemType::HeroCard, 0, 3);
  MessageCenter::DispatchMessage(kLineupCardsMoved);
  const std::string first = TeamLineups().GetCurTeamLineup()->teamLineupMembers[0].roleUid;
  // Runs on the servers' own loop, where their connections are handled.
  servers.loop.Do([&] { servers.game.CloseAll(); });
  ASSERT_TRUE(UntilTold("back "));
  Step(3);
  EXPECT_EQ(TeamLineups().GetCurTeamLineup()->teamLineupMembers[0].roleUid, first);
  TeamLineups().ResetCurTeamLineup();
  EXPECT_NE(TeamLineups().GetCurTeamLineup()->teamLineupMembers[0].roleUid, first) << "it was not saved";
}

}  // namespace
}  // namespace Game
