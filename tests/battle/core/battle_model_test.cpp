#include "battle/core/battle_events.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/told_battle.h"
#include "foundation/message_center.h"
#include "foundation/security_tool.h"
#include "model/battles/fighting_a_duel.h"
#include "model/cards/collecting_model.h"
#include "model/cards/flash_card_model.h"
#include "model/offers/active_task_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/no_pictures.h"
#include "tests/config/settings.h"
#include "tests/receive.h"

namespace {

using namespace Game;
using PVP::CardType;
using PVP::RolePtr;
using PVP::StateActionType;
using PVP::TeamType;

// The picture stub is a member, so it is built after the BattleStage base and destroyed before it.
class BattleModel : public BattleStage {
  NoPictures stage;
};

TEST_F(BattleModel, StartsFromTheServersMessage) {
  Protocol::response1111 start = Start();
  // Cell 2 of the other side is hero 1007. It starts with no health, so the role must exist and
  // yet not be alive.
  start.mutable_teams(1)->mutable_cells(2)->set_hpnow(0);
  Protocol::Equip* equip = start.mutable_teams(0)->mutable_cells(0)->add_equips();
  equip->set_equipid(2001);
  equip->set_equiplv(1);
  // The fraction is dropped: 1.9 raises the maximum by 1, from 3 to 4.
  Carry(start.mutable_teams(0)->mutable_states(), "s1", 501, "LE30", 1.9f);
  Add(start.mutable_teams(0)->mutable_nowskills(), "skill21", 10021, "10001_1002", 2);
  Add(start.mutable_teams(1)->mutable_initskills(), "skill22", 10051, "101_1005", 2);
  battle.Init(start);

  ASSERT_TRUE(battle.GetMyTeam() && battle.GetOtherTeam());
  EXPECT_EQ(battle.GetMyTeam()->Manamax, 4) << "a state adds to the mana, cut to whole points";
  EXPECT_EQ(battle.GetOtherTeam()->CardNum, 13) << "the other side's opening hand is still to be dealt";
  EXPECT_EQ(battle.GetRole("10001_1003")->Pos, 2);
  // Positions run on across both sides: mine take 0 to 3 and the other side goes on from 4, so its
  // second hero stands at 4 + 1 = 5.
  EXPECT_EQ(battle.GetRole("101_1006")->Pos, 5);
  EXPECT_FALSE(battle.GetRole("101_1007")->IsAlive());
  const RolePtr first = battle.GetRole("10001_1001");
  EXPECT_GT(first->MaxHp() + first->Atk(), 40) << "equipment adds to the bare values";
  EXPECT_EQ(first->SuperSkillData->CardData->Cfg->skill_type, 3);
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 1u);
  EXPECT_TRUE(battle.CheckTurnMe());
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);

  // Clearing must drop the teams and the hands together, since both are read as empty straight
  // afterwards.
  battle.ClearAllBattle();
  EXPECT_FALSE(battle.GetMyTeam());
  EXPECT_TRUE(cards.GetCards(TeamType::My).empty());
}

TEST_F(BattleModel, EachItemWearsItsFoil) {
  constexpr int kTea = 30011, kWhistle = 30021, kStarFoil = 6304;
  Protocol::response1111 start = Start();
  for (const auto& [item, foil] : {std::pair(kTea, 0), std::pair(kWhistle, kStarFoil)}) {
    // Items and bag items are two parallel lists, so both get an entry in the same pass and the
    // foil belongs to the item at the same index.
    start.mutable_teams(0)->add_inititems(item);
    start.mutable_teams(0)->add_bagitems()->set_flashcard(foil);
  }
  battle.Init(start);
  const auto front = [](int foil) { return FlashCardModel::CardFront("Item", foil, "Big"); };
  EXPECT_EQ(battle.GetMyTeam()->GetItemFlashCardPath(kTea), front(0));
  // The message carries the foil as 6304, while the card front is chosen by 3, so the number is
  // translated on the way.
  EXPECT_EQ(battle.GetMyTeam()->GetItemFlashCardPath(kWhistle), front(3));
  EXPECT_EQ(battle.GetOtherTeam()->GetItemFlashCardPath(kTea), front(0)) << "a side that has brought none";
}

TEST_F(BattleModel, ShowsTheWatchedPlayersSideAsMine) {
  // Must be set before Init, which decides there whose side counts as mine. Player 101 comes
  // second in the message, yet his first hero then gets position 0 instead of 4.
  battle.WatcherUserID = 101;
  battle.Init(Start(3));
  EXPECT_EQ(battle.GetMyTeam()->TeamId, "101");
  EXPECT_EQ(battle.GetRole("101_1005")->Pos, 0);
  EXPECT_TRUE(battle.IsSpectator());
}

// Each bad entry must be dropped or tamed by itself, without stopping the rest of the start. Of
// eight heroes six remain, three on each side.
TEST_F(BattleModel, LeavesOutWhatNoTableHas) {
  Protocol::response1111 start = Start();
  start.mutable_teams(0)->mutable_cells(0)->set_heroid(987654);
  start.mutable_teams(1)->mutable_cells(0)->set_pos(-2147483647);
  // Now two cells claim the id 101_1005, one of them with an impossible position. Between them
  // they may yield only one role.
  start.mutable_teams(1)->mutable_cells(1)->set_cellid("101_1005");
  // A value of 1e30 does not fit in an int, so the health worked out from it has to be limited;
  // the test asks only that it stays at least 1.
  Carry(start.mutable_teams(1)->mutable_cells(2)->mutable_states(), "s1", -7, "LE3", 1e30f, 1 << 30);
  // Adds a second key without a matching value, leaving the two lists of unequal length.
  start.mutable_teams(1)->mutable_cells(2)->mutable_states(0)->add_seqtype("no value");
  Add(start.mutable_teams(0)->mutable_nowskills(), "skill21", 987654);
  Add(start.mutable_teams(0)->mutable_cardslib(), "skill22", 987654);
  battle.Init(start);
  EXPECT_EQ(battle.GetMyTeam()->Roles.size(), 3u);
  EXPECT_EQ(battle.GetAllRoles().size(), 6u);
  EXPECT_TRUE(cards.GetCards(TeamType::My).empty());
  EXPECT_GE(battle.GetRole("101_1007")->MaxHp(), 1);
  // The result is not looked at. The call is here because the library was given a card with an
  // unknown id, and listing the changes must cope with that.
  PVP::Team::LibraryChanges changes;
  battle.GetMyTeam()->TryGenerateCardLibraryHandlerParams(changes);
  EXPECT_TRUE(log.Has("Hero 10001_1001 is left out: no table has the id 987654"));
  EXPECT_TRUE(log.Has("Card skill21 is left out: no skill has the id 987654"));
}

TEST_F(BattleModel, CountsWhatStatesAdd) {
  battle.Init(Start());
  PVP::States buffs;
  // Feeds events to a local list instead of to a role, so the arithmetic can be checked without
  // any battle bonuses. The result is false when there was nothing to act on.
  const auto put = [&](const char* uid, int id, std::vector<std::string> keys, std::vector<float> values,
                       int stacks, StateActionType what = StateActionType::Add) {
    PVP::StateEventInfo event;
    event.actionType = what;
    event.OwnerType = PVP::StateOwnerType::Card;
    event.StateUId = uid;
    event.StateCfgId = id;
    event.stackNum = stacks;
    event.Seqtypes = std::move(keys);
    event.Seqvalues = std::move(values);
    return PvpBuffController::ProcessBuff(buffs, event);
  };
  put("a", 501, {"LE1"}, {0.2f}, 2);
  put("b", 502, {"LE1", "LE5_0", "LE5_0"}, {-0.5f, 0.5f, 0.5f}, 1);
  // Each value is multiplied by its stacks and then summed: 0.2 * 2 - 0.5 * 1 = -0.1.
  EXPECT_FLOAT_EQ(PvpBuffController::GetBuffValueAdd(buffs, "LE1"), -0.1f);
  // Here the states multiply instead, each as one plus its own total: (1 + 0.2 * 2) * (1 - 0.5) =
  // 0.7.
  EXPECT_FLOAT_EQ(PvpBuffController::GetBuffValue(buffs, "LE1"), 0.7f);
  // A key may occur twice within one state, and both values count: 0.5 + 0.5 = 1.
  EXPECT_FLOAT_EQ(PvpBuffController::GetBuffValueAdd(buffs, "LE5_0"), 1);

  put("e", 2001, {}, {}, 1);
  put("f", 2002, {}, {}, 1);
  // Each equipment state goes to the very front, so the later f stands before e, and the ordinary
  // a follows them.
  EXPECT_EQ(buffs[0]->Uid + buffs[1]->Uid + buffs[2]->Uid, "fea") << "what equipment lends stands first";
  // Adding a uid that is present must not make a second entry, or the sum checked below would come
  // out above 0.3. Set then replaces both value and stacks, giving 0.3 * 1.
  put("a", 501, {"LE1"}, {0.9f}, 1);  // there already
  put("a", 501, {"LE1"}, {0.3f}, 1, StateActionType::Set);
  put("b", 502, {}, {}, 1, StateActionType::Del);
  // The first deletion has already removed b, so a repeated one reports failure.
  EXPECT_FALSE(put("b", 502, {}, {}, 1, StateActionType::Del));
  EXPECT_FLOAT_EQ(PvpBuffController::GetBuffValueAdd(buffs, "LE1"), 0.3f);
  // A disabled state stays in the list and is still counted by type, but adds nothing to the
  // value.
  PvpBuffController::GetBuffsByUID(buffs, "a")->Disable = true;
  EXPECT_EQ(PvpBuffController::GetStateTypeCount(buffs, "LE1"), 1);
  EXPECT_EQ(PvpBuffController::GetBuffValueAdd(buffs, "LE1"), 0);
}

// The value is base * (1 + factor) + addition, never below 1: 1000 * 1.1 - 50 = 1050, while 1000 *
// (1 - 2) = -1000 becomes 1.
TEST_F(BattleModel, ReckonsAsTheServerDoes) {
  struct Case {
    int base;
    float factor, addition;
    int value;
  };
  for (const Case& row :
       {Case{1000, 0.1f, -50, 1050}, {1200, 0.15f, -30, 1350}, {10, -0.95f, 0, 1}, {1000, -2, 0, 1}})
    EXPECT_EQ(PvpNCardController::valueAddFunc(static_cast<float>(row.base), row.factor, row.addition),
              row.value);

  struct Cost {
    int server;
    const char* card;
    float on_card;
    const char* hero;
    float on_hero;
    int cost;
  };
  // The card's own states apply first and stop at zero, then the hero's: 3 - 5 gives 0, and 0 + 1
  // = 1. In the second row 4 - 1 = 3, and half a point off does not bring it down to 2. In the
  // third the LE13_1 state leaves this card at 2.
  for (const Cost& row : {Cost{3, "LE13_0", -5, "LE14_2", 1, 1},  // free, and then dearer again
                          {4, "LE13_0", -1, "LE13_2", -0.5f, 3},
                          {2, "LE13_1", -1, "LE14_0", 0, 2}}) {
    // Every row uses the id skill21 again, so the previous row's battle has to go first.
    battle.ClearAllBattle();
    Protocol::response1111 start = Start();
    Protocol::BCard* card =
        Add(start.mutable_teams(0)->mutable_nowskills(), "skill21", 10021, "10001_1002", row.server);
    Carry(card->mutable_states(), "s1", 512, row.card, row.on_card);
    // Cell 1 is hero 1002, the owner of the card, so this state reaches the cost through him.
    Carry(start.mutable_teams(0)->mutable_cells(1)->mutable_states(), "s2", 512, row.hero, row.on_hero);
    battle.Init(start);
    const PVP::CardPtr held = cards.GetCard("skill21");
    EXPECT_EQ(Singleton<PvpCardBuffController>::Ref().ResetCardPower(*held, TeamType::My), row.cost)
        << row.card;
  }

  // Tiredness climbs by 25 a round and reaches 50 in the round set here: 9 gives 25, 10 gives 50,
  // 11 gives 75. It is held between 0 and 100, so round 8 gives 0 and round 40 gives 100.
  SetGlobal("tiredRound", "10");
  for (const auto& [round, tired] : std::map<int, float>{{8, 0}, {9, 25}, {10, 50}, {11, 75}, {40, 100}}) {
    battle.RoundNum = round;
    EXPECT_EQ(battle.GetTiredRound(), tired) << round;
  }
}

TEST_F(BattleModel, KeepsHandsInOrder) {
  battle.Init(Start());
  // Cards arrive in the reverse order of their uids, so arrival order cannot pass by luck. skill1
  // and skill3 share skill and hero and are told apart by uid; the item, which has no hero, goes
  // last.
  for (const auto& [uid, id, cell] : {std::tuple("skill5", 30010, ""),
                                      {"skill4", 10021, "10001_1002"},
                                      {"skill3", 10020, "10001_1002"},
                                      {"skill2", 10040, "10001_1004"},
                                      {"skill1", 10020, "10001_1002"}}) {
    google::protobuf::RepeatedPtrField<Protocol::BCard> record;
    cards.AddCard(*Add(&record, uid, id == 30010 ? 3001 : id, cell, 2), TeamType::My);
  }
  std::string order;
  for (const PVP::CardPtr& card : cards.GetCards(TeamType::My)) order += card->Id.back();
  EXPECT_EQ(order, "21345");
}

TEST_F(BattleModel, GivesARefusedCardBack) {
  Protocol::response1111 start = Start();
  const Protocol::BCard record =
      *Add(start.mutable_teams(0)->mutable_nowskills(), "skill21", 10021, "10001_1002", 2);
  battle.Init(start);
  const PVP::CardPtr card = cards.GetCard("skill21");
  // Does what the client does before the server answers: takes the card out of the hand and spends
  // its cost.
  const auto play = [&] {
    cards.TryRemoveCard(card);
    battle.UseClientPower(card->Power);
  };
  play();
  EXPECT_TRUE(cards.GetCards(TeamType::My).empty());
  // Of 3 points 2 are spent, so the remaining 1 cannot pay for another 2. Giving the card back
  // must restore the points as well, which the check for 3 below proves.
  EXPECT_FALSE(battle.CheckPower(2));
  EXPECT_EQ(cards.GiveBack(), card);
  EXPECT_TRUE(battle.CheckPower(3));
  EXPECT_FALSE(cards.GiveBack()) << "only once";

  play();
  // The card has already left the hand, yet the server's removal must still find it and return the
  // same object. It also ends the wait, so nothing is left to give back.
  EXPECT_EQ(cards.RemoveCard(record, TeamType::My), card);
  EXPECT_FALSE(cards.GiveBack()) << "the server has taken it";
}

TEST_F(BattleModel, StatesWaitForTheirCard) {
  battle.Init(Start());
  PVP::StateEventInfo event;
  event.OwnerType = PVP::StateOwnerType::Card;
  event.OwnerId = "skill21";
  event.StateUId = "s1";
  event.Seqtypes = {"LE101"};
  event.Seqvalues = {1};
  // No card skill21 exists yet, so the state has to be kept aside under its owner's id.
  event.Play();
  google::protobuf::RepeatedPtrField<Protocol::BCard> record;
  // A different card arrives first; the waiting state must outlast that and go to skill21.
  cards.AddCard(*Add(&record, "skill20", 10020, "10001_1002"), TeamType::My);
  const PVP::CardPtr card = cards.AddCard(*Add(&record, "skill21", 10021, "10001_1002"), TeamType::My);
  EXPECT_EQ(card->GetStateTypeCount("LE101"), 1);
}

TEST_F(BattleModel, AnOfferedCardBecomesTheHandCard) {
  battle.Init(Start());
  Protocol::ShowChooseCardEvent offer;
  offer.set_ty(1);
  for (const char* uid : {"skill31", "skill32", "skill33"})
    Add(offer.mutable_cards(), uid, 10021, "10001_1002");
  cards.SetChooseCard(offer, TeamType::My);
  const PVP::CardPtr offered = cards.GetChooseCard(TeamType::My)->cards[1];
  // The chosen card is the same object that was on offer, not a new one, so whatever holds it
  // stays valid. Taking it closes the offer, and the other two never enter the hand.
  EXPECT_EQ(cards.AddCard(offer.cards(1), TeamType::My), offered);
  EXPECT_FALSE(cards.GetChooseCard(TeamType::My));
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 1u);
}

TEST_F(BattleModel, TellsWhomACardMayBePlayedOn) {
  Protocol::response1111 start = Start();
  start.mutable_teams(0)->mutable_cells(3)->set_hpnow(0);
  start.mutable_teams(1)->mutable_cells(0)->set_hpnow(0);
  battle.Init(start);
  PvpSceneController& controller = Singleton<PvpSceneController>::Ref();
  // Writes targets as the last digit of their hero ids: 1 to 4 are mine, 5 to 8 the other side's.
  // Hero 1002 plays the card; 4 and 5 are dead.
  const auto targets = [&](CardType kind) {
    std::string found;
    for (const RolePtr& role : controller.ShowHeroTargetAction(kind, 1002, true))
      found += std::to_string(role->Id - 1000);
    return found;
  };
  EXPECT_EQ(targets(CardType::OtherOne), "678");
  EXPECT_EQ(targets(CardType::MyOneNoMe), "13");
  EXPECT_EQ(targets(CardType::MyDieOne), "4");
  // The order is part of the result: here the other side comes first and the player's own hero 2
  // is left out, while AllTeamOne lists my side first.
  EXPECT_EQ(targets(CardType::NotMyOne), "67813");
  EXPECT_EQ(targets(CardType::AllTeamOne), "123678");
  EXPECT_EQ(targets(CardType::OtherFrontRow), "6");
  // An unknown kind of card finds no targets.
  EXPECT_EQ(targets(static_cast<CardType>(77)), "");

  PVP::State taunt;
  taunt.Seqtypes = {"LE19"};
  taunt.Seqvalues = {1};
  battle.GetRole("101_1007")->Buffs.push_back(std::make_shared<PVP::State>(taunt));
  // One living taunter narrows the other side to itself. It does not limit my own side, so the
  // next check still lists 1 to 4, the dead 4 included, followed by 7 alone.
  EXPECT_EQ(targets(CardType::OtherOne), "7");
  EXPECT_EQ(targets(CardType::MyOneOrOtherOneIncludeDead), "12347");
}

TEST_F(BattleModel, TellsWhatHasChangedInTheLibrary) {
  battle.Init(Start());
  PVP::Team& team = *battle.GetMyTeam();
  // Loads a library and writes each change as kind, card, index and second index. Kind 1 inserts,
  // 2 moves and 3 removes, the last without a card.
  const auto show = [&](std::vector<std::pair<const char*, int>> library) {
    google::protobuf::RepeatedPtrField<Protocol::BCard> records;
    for (const auto& [uid, id] : library) Add(&records, uid, id, "10001_1002");
    team.SetCardLibraryDatas(records);
    PVP::Team::LibraryChanges changes;
    team.TryGenerateCardLibraryHandlerParams(changes);
    std::string text;
    for (const PVP::CardLibraryItemHandlerParam& change : changes[1])
      text += fmt::format("{}{}{}{} ", static_cast<int>(change.handleType),
                          change.card ? change.card->Id : "-", change.index, change.secondIndex);
    return text;
  };
  EXPECT_EQ(show({{"B", 10021}, {"A", 10020}}), "1A00 1B10 ") << "attacks first";
  // The steps apply one after another to the list A, B. Inserting C at 0 gives C, A, B; B moves
  // from 2 to 1, giving C, B, A; then the entry at 2, which is A, is removed. C and B have the
  // same skill, so they keep the order of the message.
  EXPECT_EQ(show({{"C", 10021}, {"B", 10021}}), "1C00 2B12 3-20 ");
  EXPECT_EQ(show({}), "");
}

TEST_F(BattleModel, WhatWaitsForAPictureDiesWithTheBattle) {
  battle.Init(Start());
  int runs = 0;
  // Wrapped while the battle is on. Once that battle is cleared, calling it must do nothing, so a
  // late picture cannot touch what is gone.
  const PVP::Once late([&] { ++runs; });
  battle.ClearAllBattle();
  late();
  EXPECT_EQ(runs, 0);
}

/// What no server tells again.
TEST_F(BattleModel, IsRememberedUntilAnotherOneBegins) {
  // A reference, so writing it below changes the model's own flag and known() reads it back.
  bool& muted = Singleton<CollectingModel>::Ref().ForbidEmoji;
  const auto known = [&] {
    return std::array{!battle.Falls.empty(), !cards.HistoryCards.empty(), !cards.GetDiscard().empty(), muted};
  };
  struct Next {
    const char* name;
    int reconnect;
    const char* id;
    int watched;
    bool is_same;
  };
  // Only the first row keeps its memory: reconnect 2 with the same battle id. A different id,
  // another reconnect value or an empty id on both sides all start afresh.
  for (const Next& next : {Next{"after a lost line", 2, "b1", 0, true},
                           {"another one", 2, "b2", 0, false},
                           {"seen again", 1, "b1", 0, false},
                           {"with his rival's eyes", 3, "b1", 101, false},
                           {"without a name", 2, "", 0, false}}) {
    SCOPED_TRACE(next.name);
    Protocol::response1111 start = Start();
    if (!*next.id) start.clear_battleid();
    battle.Init(start);
    // Also proves that the previous row's leftovers are wiped by this Init.
    EXPECT_EQ(known(), (std::array{false, false, false, false}));
    battle.Falls.emplace_back();
    cards.HistoryCards.push_back(std::make_shared<PVP::Card>());
    cards.AddDiscard("skill21");
    muted = true;
    // Clearing must not forget these four things by itself, or the first row could not find them
    // again; the Init that follows decides.
    battle.ClearAllBattle();
    battle.WatcherUserID = next.watched;
    start.set_reconnect(next.reconnect);
    start.set_battleid(next.id);
    battle.Init(start);
    EXPECT_EQ(known(), (std::array{next.is_same, next.is_same, next.is_same, next.is_same}));
  }
}

TEST_F(BattleModel, OnlyWhoStillPlaysMissesALostBattle) {
  struct Asks : PVP::ScreenStage {
    bool IsBattleScene() override { return true; }
    void ShowReloginAlert() override { ++asked; }
    int asked = 0;
  };
  auto made = std::make_unique<Asks>();
  // Ownership moves to the scene below, so this plain pointer is good only as long as the scene
  // lives.
  Asks* screens = made.get();
  const PVP::OnStage<PVP::ScreenStage> scene(std::move(made));
  battle.Init(Start());
  // Sends the message through the dispatcher as serialized bytes, then returns the number of
  // alerts and resets it, so each call counts only its own.
  const auto lose = [&] {
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(1120);
    Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(message.SerializeAsString());
    return std::exchange(screens->asked, 0);
  };
  EXPECT_EQ(lose(), 1);
  battle.battleStatus = PVP::BattleStatus::GameWin;
  EXPECT_EQ(lose(), 0) << "his result is before him";
}

TEST_F(BattleModel, ATrialLeftOnItsWayDoesNotEndTheNextBattle) {
  struct Loads : PVP::ScreenStage {
    // Keeps the callback instead of running it, which holds the battle in its loading state until
    // the test calls it.
    void EnterBattleScene(bool, bool, PVP::Preloads, PVP::Once done) override { loaded = std::move(done); }
    void EnterHomeScene() override { ++went_home; }
    PVP::Once loaded;
    int went_home = 0;
  };
  auto made = std::make_unique<Loads>();
  Loads& screens = *made;
  const PVP::OnStage<PVP::ScreenStage> scene(std::move(made));
  auto& controller = Singleton<PvpSceneController>::Ref();
  battle.Init(Start());
  controller.StartBattle();
  Receive(1502, Protocol::response1502());
  // Leaves while the first battle is still loading. That wish to leave belongs to this battle
  // alone and must not linger in the controller.
  controller.ExitFight();
  battle.Init(Start());
  controller.StartBattle();
  // Finishes the load of the second battle. Had the earlier exit been remembered, the player would
  // be sent home here.
  screens.loaded();
  EXPECT_EQ(screens.went_home, 0);
}

TEST_F(BattleModel, CanBeToldToFriends) {
  Protocol::response1111 start = Start();
  start.mutable_teams(1)->set_nickname("Orla");
  battle.Init(start);
  const std::string link = FightingADuelModel::GenerateALink(*DuelOfThisBattle());
  // The code joins my id, the battle's id and the rival's id with colons; the link must hold it
  // along with the rival's name in plain text.
  const std::string code = SecurityTool::Base64::Encrypt("10001:b1:101");
  EXPECT_NE(link.find(code), std::string::npos) << link;
  EXPECT_NE(link.find("Orla"), std::string::npos) << link;
  battle.ClearAllBattle();
  // With no battle on there is still a duel object to pass, but it gives an empty link.
  EXPECT_EQ(FightingADuelModel::GenerateALink(*DuelOfThisBattle()), "");
}

TEST_F(BattleModel, SumsUpABattle) {
  battle.Init(Start());
  google::protobuf::RepeatedPtrField<Protocol::BattleShowLog> logs;
  for (const auto& [cell, damage, healing] :
       {std::tuple("10001_1001", 100, 20), {"", 50, 30}, {"101_1005", 0, 0}}) {
    Protocol::BattleShowLog* line = logs.Add();
    line->set_cellid(cell);
    line->set_dam(damage);
    line->set_heal(healing);
  }
  battle.ParseBattleShowLog(logs);
  // Every line carries the same maximum, the largest damage plus healing of any one line: 100 + 20
  // = 120, against 50 + 30 = 80.
  for (const PVP::BattleShowLog& line : battle.BattleShowLogs) EXPECT_EQ(line.max, 120);
  EXPECT_EQ(battle.BattleShowLogs[0].roleid, 1001);
  battle.ParseBattleShowLog({});
  // Even an empty record leaves eight entries, as many as there are heroes on both sides.
  EXPECT_EQ(battle.BattleShowLogs.size(), 8u);

  // The result screen raises the bar of the war order from where it stood.
  Singleton<ActiveTaskModel>::Ref().curActive = ActiveTaskModel::Active{.level = 7, .lvExp = 30};
  // Takes the level and experience as they stand at this call, so they have to be set beforehand.
  battle.SetBattleGameResult({}, {});
  EXPECT_EQ(battle.battleResult.lastLv, 7);
  EXPECT_EQ(battle.battleResult.lastExp, 30);
  // The singleton outlives the test, so it is emptied for the ones that follow.
  Singleton<ActiveTaskModel>::Ref().Clear();
}

}  // namespace
