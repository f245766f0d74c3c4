/*
 * Follows a player's season ticket from the first claim to the end of the season. Open writes
 * applause, payment and diamonds into the servers' copy of the player and signs in again, so that
 * the client learns them in the ordinary way. The tests then claim rewards, buy levels, finish
 * tasks or move the clock, and wait until ActiveTaskModel and the item counts reflect the servers'
 * answers. Later changes go through Change, which also works while a screen is open.
 */
#include <algorithm>

#include "cards/lineup/team_lineup_button.h"
#include "cards/lineup/team_lineup_controller.h"
#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/player_controller.h"
#include "model/offers/active_task_model.h"
#include "model/people/mail_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "shop/active_task_controller.h"
#include "shop/ticket/active_task_item.h"
#include "shop/ticket/ui_battle_pass_layer.h"
#include "shop/ticket/ui_lobby_task_layer.h"
#include "shop/ticket/ui_war_order_layer.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

using sandbox::kCoins, sandbox::kDiamonds;

using AwardType = ActiveTaskModel::AwardType;
using AwardState = ActiveTaskModel::AwardState;

/// A player with his season ticket, and the server that counts its levels.
class Ticket : public LoginFlow {
 protected:
  Ticket() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  /// Signs in again with so much applause, and opens the ticket.
  UIWarOrderLayer& Open(int applause, bool paid = false) {
    // All diamonds are taken away before 60 are given, so the purse holds exactly 60 whatever the
    // newcomer started with.
    Change([=](sandbox::Change& change) {
      change.player.mutable_active()->set_allexp(applause);
      change.player.mutable_active()->set_pstate(paid);
      change.Pay(kDiamonds, sandbox::Held(change.player, kDiamonds));
      change.Give(kDiamonds, 60);
    });
    // The first login has already left its message here; without clearing it the wait below would
    // end at once.
    told.clear();
    Singleton<PBNetMgr>::Ref().DisConnect();
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    ActiveTaskController::ShowWarOrderLayer();
    Step(5);
    return *LayerManager::GetLayer<UIWarOrderLayer>(LayerType::WarOrderLayer);
  }
  // Finds a column by its title, which counts from zero: the column of level 1 carries the number
  // 0. The name hides the stage's own Tap, so the tests call GameStage::Tap for ordinary buttons.
  static void Tap(UIWarOrderLayer& screen, int level, AwardType track) {
    const std::string title = Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_7"), level - 1);
    for (UIWarOrderItem* column : screen.Object().GetAllBelow<UIWarOrderItem>())
      if (column->Object().GetBelow<engine::Text>()->text == title)
        return column->Cell(track).OnRewardsClicked();
    FAIL() << "level " << level << " is out of sight";
  }
  int Held(int item) const { return Singleton<ItemModel>::Ref().GetNum(item); }

  // Member initializers run before the constructor's body, so the controllers and the model exist
  // before LogIn receives its first messages.
  MailController& mails = Singleton<MailController>::Ref();
  PlayerController& player = Singleton<PlayerController>::Ref();
  ActiveTaskModel& model = Singleton<ActiveTaskModel>::Ref();
};

TEST_F(Ticket, RewardsComeInTheirOrderAndOnce) {
  // A decoy: an object in the lobby with the tag for the start of flying coins. The coins must set
  // out from the reward that was tapped and not from this one.
  engine::Object& of_the_lobby = engine::Object::Create("below", LayerManager::GetInstance().GetRootCanvas());
  of_the_lobby.SetAsFirstSibling();
  of_the_lobby.SetTag("resStartGold");
  UIWarOrderLayer& screen = Open(150);  // level 3
  const int before = Held(kCoins);
  // Three taps that must bring nothing: level 3 before level 1, a reward of the paid row without
  // payment, and a level not yet reached. Then level 1 is tapped twice and may add its 100 coins
  // once.
  Tap(screen, 3, AwardType::Normal);  // there is one before it
  Tap(screen, 1, AwardType::ForPay);  // not paid for
  Tap(screen, 4, AwardType::Normal);  // not reached
  Step(20);
  EXPECT_EQ(Held(kCoins), before);
  Tap(screen, 1, AwardType::Normal);
  Tap(screen, 1, AwardType::Normal);
  EXPECT_TRUE(Until([&] { return model.GetLevelRewardState(1, AwardType::Normal) == AwardState::Received; }));
  EXPECT_NEAR(Find("Number")->Position().x, screen.Object().GetBelow<UIWarOrderItem>()->Object().Position().x,
              0.1f)
      << "they fly from the reward";
  Step(20);
  EXPECT_EQ(Held(kCoins), before + 100);
}

TEST_F(Ticket, OneOfSeveralRewardsIsHisToChoose) {
  constexpr int kLast = 10;
  Change([](sandbox::Change& change) {
    // Levels 1 to 9 are written down as received, because a reward can be claimed only after those
    // before it. This leaves level 10 as the next.
    for (int level = 1; level < kLast; ++level) {
      Protocol::ActiveRecord& claim = *change.player.mutable_active()->add_awards();
      claim.set_activelv(level);
      claim.set_awardtype(static_cast<int>(AwardType::Normal));
      claim.set_receivestate(1);
    }
  });
  Tap(Open(3400), kLast, AwardType::Normal);
  ASSERT_TRUE(Until([] { return Shows(LayerType::UI_SelectItemLayer_Prefab); }));
  Step(60);
  const auto state = [&] { return model.GetLevelRewardState(kLast, AwardType::Normal); };
  EXPECT_EQ(state(), AwardState::CanReceived) << "he still has to choose";
  GameStage::Tap("ImgIconRect");
  const int before = Held(sandbox::kDrawTickets);
  GameStage::Tap("ReceiveAwardBtn");
  // The choice was sent, and its screen is closed before the reply. The reward must be recorded
  // all the same, without the layer that asked for it.
  LayerManager::Close(LayerType::WarOrderLayer);  // the answer is still on its way
  EXPECT_TRUE(Until([&] { return state() == AwardState::Received; }));
  EXPECT_EQ(Held(sandbox::kDrawTickets), before + 3);
}

TEST_F(Ticket, LanternsHangWhereNoMilestoneIsLeft) {
  Open(0);
  auto& levels = *Find("LevelList")->Get<engine::ListView>();
  for (const bool at_end : {false, true, false}) {
    // The farthest offset is the width of the content less the width of the view. Going back to
    // the start checks that the milestone returns and the lanterns go away again.
    levels.SetOffset({at_end ? levels.Content->Size().x - levels.ViewSize().x : 0, 0});
    Step(2);
    EXPECT_EQ(Find("SpecWarOrderItem")->Active(), !at_end);
    EXPECT_EQ(Find("Lanterns")->Active(), at_end);
  }
}

TEST_F(Ticket, TipsSayWhatIsInside) {
  constexpr int kTrunk = 115, kChoice = 110;
  // Looks for the name of each item of an award in the reward's description, so a change to the
  // table that forgets the text is noticed.
  const auto says = [](int reward, int award) {
    const std::string words = Cfg_ActiveReward_JsonReader::GetConfig(reward)->awardDesc();
    for (const CfgAwardItem& part : Cfg_Award_JsonReader::BuildAwardItemList(award))
      EXPECT_NE(words.find(Cfg_Item_JsonReader::GetConfig(part.id)->itemName()), std::string::npos) << words;
  };
  const auto* choice = Cfg_ActiveReward_JsonReader::GetConfig(kChoice);
  for (const int award : {choice->choiceAward1, choice->choiceAward2, choice->choiceAward3})
    says(kChoice, award);
  // The trunk is the first item of the common award, and its para1 names the award list inside it.
  // The tip must name those contents, not just the trunk.
  const int trunk =
      Cfg_Award_JsonReader::BuildAwardItemList(Cfg_ActiveReward_JsonReader::GetConfig(kTrunk)->commonAward)[0]
          .id;
  says(kTrunk, Cfg_Item_JsonReader::GetConfig(trunk)->para1);
}

TEST_F(Ticket, ThePanelClaimsToo) {
  UIWarOrderLayer& screen = Open(150);  // level 3
  auto* panel = UIBattlePassLayer::Load(screen.Object());
  ASSERT_TRUE(panel);
  // The panel is loaded outside the layer stack, so the test has to enter it by hand.
  panel->OnEnter(nullptr);
  Step(5);
  const int before = Held(kCoins);
  auto& first = *panel->Object().GetBelow<UIBattlePassRewardItemBase>();
  // On an unpaid ticket this tap must leave the state at None, while the normal one beside it is
  // really claimed.
  first.OnForPayRewardsClicked();  // tells what it would be
  EXPECT_EQ(model.GetLevelRewardState(1, AwardType::ForPay), AwardState::None);
  first.OnNormalRewardsClicked();
  EXPECT_TRUE(Until([&] { return Held(kCoins) == before + 100; }));
  EXPECT_EQ(model.GetLevelRewardState(1, AwardType::Normal), AwardState::Received);
  panel->Object().Destroy();
  Step(2);
  EXPECT_TRUE(model.curActive) << "the ticket goes on without its panel";
}

TEST_F(Ticket, ALockedLineupLeadsToThePurchaseAndItsPrices) {
  // Loaded by hand, as the test opens the lineup dialog without going through the lobby.
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType::Collect, {});
  Step(30);
  for (TeamLineupButton* place : Find("BtnLock")->Parent()->Parent()->GetAllBelow<TeamLineupButton>())
    if (place->IsLocked()) {
      place->OnClickTeamLineupButton();
      break;
    }
  Step(30);
  GameStage::Tap("OkBtn");
  Step(30);
  ASSERT_TRUE(Shows(LayerType::UI_BuyWarOrder_Prefab));
  for (const char* text : {"TextGoldTitle", "TextGoldPrice", "TextCollectTitle", "TextCollectPrice"})
    EXPECT_FALSE(Find(text)->Get<engine::Text>()->text.empty()) << text;
  // A battle later the ticket is open again, as he has left it.
  LayerManager::CloseDownTo(LayerType::WarOrderLayer);
  // Restores the screen with the wish to buy among its saved data. The ticket itself must be on
  // top afterwards, not the purchase dialog again.
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen | Intent::ACTION_RESTORE_DATA,
                          Bundle().Put(UIWarOrderLayer::kCallBuyBattlePass, true));
  Step(30);
  EXPECT_TRUE(Shows(LayerType::WarOrderLayer));
}

TEST_F(Ticket, ALevelCostsItsPriceAndIsThereAtOnce) {
  // Level 3 and 60 diamonds: the first level costs 50 and leaves 10, so the second request must
  // change nothing.
  UIWarOrderLayer& screen = Open(150);
  const int before = Held(kDiamonds);
  Singleton<ActiveTaskController>::Ref().OnReq2070();
  ASSERT_TRUE(Until([&] { return model.curActive->level == 4; }));
  EXPECT_EQ(Held(kDiamonds), before - 50);
  Singleton<ActiveTaskController>::Ref().OnReq2070();  // 10 diamonds are not enough
  Step(20);
  EXPECT_EQ(model.curActive->level, 4);
  EXPECT_TRUE(screen.Object().Active());
}

TEST_F(Ticket, TheCollectorsTicketEndsTheSaleOfLevelsWithTheLastOne) {
  Open(500);  // level 6
  const engine::Object& offer = *Find("BtnBuyLevel");
  EXPECT_TRUE(offer.Active());
  // Calls the payment page on the servers' loop, the way a payment centre would report a finished
  // order. The client has asked for nothing, so the new level has to reach the open screen by
  // itself.
  servers.loop.Do([&] {
    const std::string user = std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    servers.centre.pages.at("/usercenter/pay")(
        {.body = R"(data={"rechargeId": -1001, "orderId": "a", "userId": )" + user + "}"});
  });
  ASSERT_TRUE(Until([&] { return model.curActive->level == 10; }));
  Step(5);
  EXPECT_FALSE(offer.Active());
  EXPECT_EQ(model.curActive->extraAwardNum, 5) << "for the fifth level";
}

TEST_F(Ticket, TheNextExtraComesWhenItSays) {
  // The bar starts again at 3400, so 3550 stands at 150 of 200 and the next extra is due at 3600.
  // Adding 49 gives 3599 and no extra yet; one more point brings it.
  Open(3550);
  EXPECT_EQ(Find("TextExp")->Get<engine::Text>()->text, "150/200");
  int beyond = 350, before = 0;
  EXPECT_EQ(ActiveTaskModel::GetActiveProgress(10, beyond, before), 0) << "there is no next level";
  for (const int applause : {49, 1}) {
    Change([&](sandbox::Change& change) {
      constexpr int kApplause = 120603;
      // The gain is booked on the servers and pushed with the same award inside, so both sides
      // count the same points.
      Protocol::response1604 present;
      *present.add_awards() = change.Give(kApplause, applause);
      change.Push(1604, present);
    });
    ASSERT_TRUE(Until([&] { return model.curActive->allExp == (applause == 1 ? 3600 : 3599); }));
    EXPECT_EQ(model.curActive->extraAwardNum, applause == 1);
  }
}

TEST_F(Ticket, WhatIsLeftAtTheEndOfASeasonIsHisAndALetterTellsIt) {
  Open(300, true);  // levels 1 to 4, both rows
  const int coins = Held(kCoins), diamonds = Held(kDiamonds);
  // Each turn goes just past the next start of a month, so one whole season passes without the
  // player.
  for (int month = 0; month < 2; ++month)
    servers.loop.Do([&] { servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now() + 1); });
  // Changes nothing, but gives the servers an occasion to deal with the account after the jump in
  // time.
  Change([](sandbox::Change&) {});
  ASSERT_TRUE(Until([&] {
    return std::ranges::any_of(Singleton<MailModel>::Ref().GetAll(), [](const auto& mail) {
      return mail->content.find("700") != std::string::npos;
    });
  }));
  ASSERT_TRUE(Until([&] { return model.curActive->allExp == 0; }));
  EXPECT_TRUE(model.curActive->resetPrompt);
  // A month went by without him: its first level was his all the same. It is told after all that came before.
  EXPECT_TRUE(Until([&] { return Held(kCoins) == coins + 100 + 300 + 300 + 100; })) << Held(kCoins) - coins;
  EXPECT_EQ(Held(kDiamonds), diamonds + 20);
  // A second visit to the account must not pay the same seasons again.
  Change([](sandbox::Change&) {});
  Step(20);
  EXPECT_EQ(Held(kCoins), coins + 800) << "once";
}

TEST_F(Ticket, ADoneTaskReachesTheOpenScreenAndIsPaidOnce) {
  model.curActiveTask = ActiveTaskModel().curActiveTask;  // as the game starts
  ActiveTaskController::ShowTaskLayer();
  EXPECT_FALSE(Find("EmptyObj")->Active()) << "they are still on their way";
  // Looks the task up afresh on each call and gives null once it has left the lists. The lists may
  // be replaced by an answer, so the pointer is not kept, and the task below is a copy.
  const auto row = [&](int id) -> const ActiveTaskModel::WarOrderTask* {
    for (const auto& [kind, tasks] : model.curActiveTask->warOrderTaskDic)
      for (const auto& task : tasks)
        if (task.taskId == id) return &task;
    return nullptr;
  };
  ASSERT_TRUE(Until([&] { return model.curActiveTask && !model.curActiveTask->warOrderTaskDic.empty(); }));
  const ActiveTaskModel::WarOrderTask task =
      model.curActiveTask->warOrderTaskDic.at(ActiveTaskModel::ActiveType::Day)[0];
  const int applause = model.curActive->allExp;
  // Reports as much of the task's own kind of deed as its first parameter asks for, so one change
  // completes it.
  Change([&](sandbox::Change& change) {
    change.Did(static_cast<sandbox::Feat>(task.taskData->conType), task.taskData->conPara1);
  });
  ASSERT_TRUE(Until([&] { return row(task.taskId)->step >= task.taskData->conPara1; }));
  Step(5);
  // At 60 steps to the second, two seconds are 120 steps; the rest is a margin.
  Step(130);  // claims come no faster than every two seconds
  UILobbyTaskLayer& screen = *LayerManager::GetLayer<UILobbyTaskLayer>(LayerType::TaskLayer);
  // Every visible task is pressed twice, but only the finished one may pay, and only once: 20
  // applause in all.
  for (int tap = 0; tap < 2; ++tap)
    for (ActiveTaskItem* each : screen.Object().GetAllBelow<ActiveTaskItem>()) each->ClickReward();
  ASSERT_TRUE(Until([&] { return !row(task.taskId); }));
  Step(30);
  EXPECT_EQ(model.curActive->allExp, applause + 20);
}

}  // namespace
}  // namespace Game
