/*
 * Plays the hero detail sheet and its dialogs from login to server reply: each test taps buttons
 * or calls a view's handlers, lets the client run, and compares models and shown texts with what
 * the sandbox server should have done. Client and server state are changed by separate means:
 * models and messages directly on the client, saved data through sandbox::Change. Replies arrive
 * while the client is being stepped, so a result that depends on the server is awaited with Until
 * before anything relies on it. The fixture leaves each test logged in, with Odo's sheet open.
 */
#include <functional>
#include <set>
#include <string>

#include "cards/card_controller.h"
#include "cards/choose/ui_flash_card_overview_layer.h"
#include "cards/choose/ui_skin_overview_layer.h"
#include "cards/choose/ui_talent_overview_layer.h"
#include "cards/comments/ui_card_comment_view.h"
#include "cards/details/ui_card_viewer.h"
#include "cards/details/ui_hero_detail_info_layer.h"
#include "cards/details/ui_hero_detail_info_view.h"
#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "foundation/audio_mgr.h"
#include "model/player/item_model.h"
#include "sandbox/awards.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

constexpr int kOdo = 1001, kStranger = 1014;  // of whom the player only has a costume
// The hero id times ten is the plain look and the next number a costume: 1001 has 10010 and 10011.
constexpr int CostumeOf(int hero) {
  return hero * 10 + 1;
}

/// Somebody with a purse and copies of Odo looks at him.
class HeroDetails : public LoginFlow {
 protected:
  // The account is filled before LogIn, so the client meets the gifts as part of its login. A
  // constructor cannot use ASSERT_TRUE, hence the EXPECT_TRUE. The steps at the end give the sheet
  // time to open.
  HeroDetails() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    servers.loop.Do([&] {
      const int id = servers.accounts.Enter("maren").player->actinfo().userid();
      sandbox::Change::Make(servers, id, [](sandbox::Change& change) {
        change.Give(kOdo, 20);
        // kStranger gets a costume but no copies, so his card stays inactive while his skin can be
        // worn.
        for (const int hero : {kOdo, kStranger}) change.Give(CostumeOf(hero), 1);
        change.Give(sandbox::kCoins, 5000);
        change.Give(Cfg_Hero_JsonReader::GetConfig(kOdo)->talentStoneConsume, 100);
      });
    });
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    CardController::ShowCardDetailInfoLayer(Odo());
    Step(30);
  }

  static CardModel::Card Odo() { return Singleton<CardModel>::Ref().Get(kOdo); }
  static int Held(int item) { return Singleton<ItemModel>::Ref().GetNum(item); }
  // An object that is not found and one without a text both give an empty string, so a wrong name
  // fails a comparison with a known text instead of crashing.
  static std::string TextOf(std::string_view name) {
    const engine::Object* object = Find(name);
    const auto* text = object ? object->Get<engine::Text>() : nullptr;
    return text ? text->text : "";
  }
};

TEST_F(HeroDetails, ANewLevelIsPaidForAndMakesHimStronger) {
  const auto hero = std::dynamic_pointer_cast<HeroCard>(Odo());
  // A copy of the row for level 1: cfgLvUp points to another row after the upgrade, and the prices
  // and health to compare with are those of the old one.
  const Cfg_HeroLvUp_JsonData before = *hero->cfgLvUp;
  const int coins = Held(sandbox::kCoins), copies = Held(kOdo);
  // The first tap opens the preview and buys nothing, which the unchanged level confirms. The
  // second presses the button in the preview and pays, consumeNum1 in copies and consumeNum2 in
  // coins.
  Tap("UpgradeButton");
  Step(30);
  ASSERT_TRUE(Shows(LayerType::UI_Lobby_CardUpgrade_Award_Layer)) << "first he sees what it brings";
  EXPECT_EQ(hero->lv, 1);
  Tap("UpgradeButton");
  ASSERT_TRUE(Until([&] { return hero->lv == 2; }));
  EXPECT_EQ(Held(kOdo), copies - before.consumeNum1);
  EXPECT_EQ(Held(sandbox::kCoins), coins - before.consumeNum2);
  EXPECT_GT(hero->cfgLvUp->hpMax, before.hpMax);
  EXPECT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::UI_Lobby_CardUpgrade_Award_Layer); }));
}

TEST_F(HeroDetails, CoinsForALevelAreOfferedOnlyToWhoHasTheCopies) {
  for (const int copies : {0, 20}) {
    google::protobuf::RepeatedPtrField<Protocol::BagItem> bag;
    // The bag holds copies of Odo and no coins, so coins are lacking in both rounds and copies in
    // the first. This changes the client's bag alone, not the account on the server.
    bag.Add()->set_itemid(kOdo);
    bag.Mutable(0)->set_itemnum(copies);
    Singleton<ItemModel>::Ref().InitItems(bag);
    CardController::ShowCardUpgradeDialog(kOdo, true);
    Step(30);
    EXPECT_EQ(TextOf("MissingTxt"),
              LanguageMgr::LanguageUI(copies ? "ui_lobby_card_coins" : "card_coins_and_copies"));
    Tap("PreviewButton");
    Step(30);
    // Buying the lacking coins is offered in the second round, where they are all that is lacking;
    // with no copies the tap opens no dialog.
    EXPECT_EQ(Shows(LayerType::ConfirmDialogLayer), copies > 0);
    LayerManager::CloseLayer();
  }
}

TEST_F(HeroDetails, TheFirstTalentStonesOfAHeroBringTheirPurse) {
  const int stone = Cfg_Hero_JsonReader::GetConfig(kOdo)->talentStoneConsume;
  google::protobuf::RepeatedPtrField<Protocol::BagItem> bag;
  // Without an entry for the stone, the purse stays hidden even when it is told to show.
  Singleton<ItemModel>::Ref().InitItems(bag);
  MessageCenter::DispatchMessage(kTalentStoneShown, stone);
  EXPECT_FALSE(Find("TalentStoneObj")->Active());
  bag.Add()->set_itemid(stone);
  bag.Mutable(0)->set_itemnum(1);
  // The bag is filled before the message goes out, so the purse finds the stone there when it
  // reacts.
  Singleton<ItemModel>::Ref().InitItems(bag);
  MessageCenter::DispatchMessage(kTalentStonesChanged, stone, 1, 1);
  EXPECT_TRUE(Find("TalentStoneObj")->Active());
  EXPECT_EQ(TextOf("TalentStoneNum"), "1");
}

TEST_F(HeroDetails, TheirPurseShowsWhatCameWhileTheLineWasAway) {
  google::protobuf::RepeatedPtrField<Protocol::BagItem> bag;
  bag.Add()->set_itemid(Cfg_Hero_JsonReader::GetConfig(kOdo)->talentStoneConsume);
  bag.Mutable(0)->set_itemnum(123);
  // No message about stones follows, as if they had come while the connection was down.
  // Reconnecting alone has to refresh the number.
  Singleton<ItemModel>::Ref().InitItems(bag);
  MessageCenter::DispatchMessage(kReconnected);
  EXPECT_EQ(TextOf("TalentStoneNum"), "123");
}

TEST_F(HeroDetails, ATalentIsLearnedForStonesAndForgottenForThem) {
  const TalentModel& talents = Singleton<TalentModel>::Ref();
  const int stone = Cfg_Hero_JsonReader::GetConfig(kOdo)->talentStoneConsume;
  // Read before learning, since afterwards the next talent would be a different one and its price
  // could differ.
  const int cost = talents.GetLearningNextTalentConsumeNum(kOdo);
  ASSERT_GT(cost, 0);
  const int held = Held(stone);

  LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo)
      ->Object()
      .GetBelow<UIHeroDetailInfoView>()
      ->OnTalentSkillClicked();
  Step(30);
  auto* dialog = LayerManager::GetLayer<UITalentOverviewLayer>(LayerType::UI_Common_Hero_Talent_Layer);
  ASSERT_TRUE(dialog);
  const auto seats = dialog->Object().GetAllBelow<UICardDetailCollectingItem>();
  ASSERT_GT(seats.size(), 1u);
  // Sends the message for a chosen seat directly instead of tapping it; the unlock below then
  // concerns the talent in that seat.
  MessageCenter::DispatchMessage(kSeatChosen, CollectingType::Talent, seats[1]);
  const int talent = seats[1]->GetItem()->ID;

  dialog->OnUnlockClicked();
  Step(30);
  Tap("OkBtn");
  ASSERT_TRUE(Until([&] { return talents.IsTalentLearned(talent); }));
  EXPECT_EQ(Held(stone), held - cost);
  // The text begins with the number of learned talents and a slash; the total behind it is left
  // open so that the table may grow.
  EXPECT_EQ(TextOf("TxtTalentProgress").substr(0, 2), "1/");
  Step(30);

  ASSERT_TRUE(talents.CanForgetTalent(talent, false));
  dialog->OnLockClicked();
  Step(30);
  Tap("OkBtn");
  ASSERT_TRUE(Until([&] { return !talents.IsTalentLearned(talent); }));
  // The stones are awaited on their own, as they need not arrive together with the change of the
  // talent.
  EXPECT_TRUE(Until([&] { return Held(stone) == held; })) << "they come back";
  EXPECT_EQ(TextOf("TxtTalentProgress").substr(0, 2), "0/");
  EXPECT_FALSE(talents.CanForgetTalent(talent, false)) << "once in a while only";
}

TEST_F(HeroDetails, ACostumeIsPutOnAndOffAlsoBeforeItsHeroHasCome) {
  for (const int id : {kOdo, kStranger}) {
    SCOPED_TRACE(id);
    // Looks the card up on each call, so the checks see the current one even if a reply has
    // replaced it.
    const auto hero = [id] {
      return std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(id));
    };
    ASSERT_EQ(hero()->active, id == kOdo);
    // Odo's sheet was opened by the fixture, so only the stranger's has to be opened here.
    if (!hero()->active) CardController::ShowCardDetailInfoLayer(hero());
    Step(30);
    Tap("SkinButton");
    Step(30);
    auto* dialog = LayerManager::GetLayer<UISkinOverviewLayer>(LayerType::UI_Lobby_Skin_Layer);
    ASSERT_TRUE(dialog);
    // Picks the seat by skin id, confirms, and waits for the model. The plain look is stored as 0:
    // for Odo, 10010 ends as 0 and 10011 as itself.
    const auto wear = [&](int skin) {
      for (UICardDetailCollectingItem* seat : dialog->Object().GetAllBelow<UICardDetailCollectingItem>())
        if (seat->GetItem() && seat->GetItem()->ID == skin) seat->OnItemClicked();
      Tap("BtnReplace");
      return Until([&] { return hero()->activeSkinID == (skin == id * 10 ? 0 : skin); }) &&
             Find("InUseMark")->Active();
    };
    // Sprite names carry the skin id for a costume and the hero id for the plain look. The closing
    // underscore matters: "skill_1001" would also match "skill_10011_".
    const auto on_his_cards = [](int skin) {
      const auto* sheet = LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo);
      const engine::Object& card = sheet->Object().GetBelow<UICardViewer>()->Object();
      return card.FindBelow("Icon")->Get<engine::Image>()->sprite->name.starts_with(
          "skill_" + std::to_string(skin) + "_");
    };
    EXPECT_TRUE(wear(CostumeOf(id)) && on_his_cards(CostumeOf(id)));
    EXPECT_TRUE(wear(id * 10) && on_his_cards(id));
    // Closes the skin dialog and then the sheet beneath it, so that the next hero starts with
    // neither open.
    LayerManager::CloseLayer();
    LayerManager::CloseLayer();
    Step(30);
  }
}

TEST_F(HeroDetails, ASpecialFrontIsBoughtAndWornByCardsOfAllKinds) {
  constexpr int kFoilMoney = 120610, kEquipment = 2001, kThing = 3001;
  Change([](sandbox::Change& change) { change.Give(kFoilMoney, 200); });
  // The log still holds the "in " of the first login, which would end the wait below at once. The
  // new login brings the money just given.
  told.clear();
  Singleton<PBNetMgr>::Ref().DisConnect();
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  for (const int id : {kOdo, kEquipment, kThing}) {
    SCOPED_TRACE(id);
    const auto card = [id] { return Singleton<CardModel>::Ref().Get(id); };
    ASSERT_TRUE(card());
    UIFlashCardOverviewLayer::ShowFor(card());
    Step(30);
    auto* dialog = LayerManager::GetLayer<UIFlashCardOverviewLayer>(LayerType::UI_Lobby_FlashCard_Layer);
    ASSERT_TRUE(dialog);
    auto* seat = dialog->Object().GetAllBelow<UICardDetailCollectingItem>().at(1);
    // Held as a shared pointer, because its Status changes in place when the purchase is answered.
    const CollectingItemPtr front = seat->GetItem();
    ASSERT_TRUE(front && front->Status == CollectingStatus::Locked);
    const int purse = Held(kFoilMoney);
    seat->OnItemClicked();
    dialog->OnUnlockClicked();
    Step(30);
    Tap("OkBtn");
    ASSERT_TRUE(Until([&] { return front->Status == CollectingStatus::Activated; }));
    // The price is found under the front's ID, whereas the card stores its ActivateItemID once it
    // is worn.
    EXPECT_EQ(Held(kFoilMoney), purse - Cfg_FlashCard_JsonReader::GetConfig(front->ID)->consume);
    Step(30);
    dialog->OnReplaceClicked();
    EXPECT_TRUE(Until([&] { return card()->flashCard == front->ActivateItemID; }));
    // Other layers may lie above the dialog, so layers are closed until it is gone. The limit of
    // 20 keeps a dialog that will not close from hanging the test.
    for (int i = 0; i < 20 && LayerManager::IsOpen(LayerType::UI_Lobby_FlashCard_Layer); ++i) {
      LayerManager::CloseLayer();
      Step(30);
    }
  }
}

TEST_F(HeroDetails, WhatHeWritesIsReadLikedChangedAndTornUp) {
  const CardCommentModel& comments = Singleton<CardCommentModel>::Ref();
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  auto* sheet = LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo);
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  ASSERT_TRUE(Until([&] { return comments.Count() > 0; })) << "others have written already";
  // Counted before he writes, so his own comment makes it others + 1 from here on.
  const int others = comments.Total();
  auto* view = Find("Comments")->GetAbove<UICardCommentView>();
  ASSERT_TRUE(view);
  // ASSERT_TRUE inside a lambda ends the lambda, not the test, and requires it to return nothing.
  // The same steps serve a new comment and an edited one; the caller opens the dialog.
  const auto write = [&](const std::string& words) {
    Step(30);
    ASSERT_TRUE(Shows(LayerType::UI_Lobby_Post_Card_Comment));
    auto* field = Find("ContentInputField")->Get<engine::InputField>();
    field->SetText(words);
    Tap("SubmitButton");
    ASSERT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::UI_Lobby_Post_Card_Comment); }));
  };

  view->OnEditMyCommentClicked();
  write("He opens every door");
  ASSERT_TRUE(comments.MyComment(kOdo));
  // A comment's CommentId is the user id of its writer, so it can be compared with his own.
  EXPECT_EQ(comments.Get(0)->CommentId, me) << "his own comes first";
  auto* detail = view->Object().GetBelow<UICardCommentDetailView>(true);
  ASSERT_TRUE(detail->Object().Active()) << "and lies open";

  detail->OnLikeButtonClicked();
  EXPECT_TRUE(Until([&] { return comments.Get(0)->Likes == 1; }));
  // Added to the saved data on the server. With his own like that makes two, and the edit that
  // follows must neither lose them nor show the old count.
  Change([](sandbox::Change& change) {  // somebody else likes it, too
    (*change.saved.mutable_reviews())[kOdo].add_liked_by(sandbox::Accounts::kFirstPerson);
  });
  detail->OnEditClicked();
  write("He opens every second door");
  EXPECT_EQ(detail->Object().FindBelow("LikeNumTxt")->Get<engine::Text>()->text, "2");
  EXPECT_EQ(comments.MyComment(kOdo)->Comment, "He opens every second door");
  EXPECT_EQ(comments.Get(0)->Comment, "He opens every second door");

  // Who comes back reads the list from its start, with his own in its place.
  EXPECT_EQ(comments.Total(), others + 1);
  EXPECT_EQ(TextOf("CommentCount"), std::to_string(others + 1));
  // Leaving the tab and returning loads the list anew. His comment was put first when he wrote it,
  // but in a fresh list it takes its regular place, so index 0 is no longer his.
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Info);
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  ASSERT_TRUE(Until([&] { return comments.GetCommonListIndex(me) != 0; }));
  ASSERT_TRUE(comments.HasMoreData());
  // Pages count from 0, so this asks for the second, which is also the last. His comment must then
  // be found after the first place and not be counted twice.
  Singleton<CardController>::Ref().OnReq4005(kOdo, CardCommentType::History, 1);
  ASSERT_TRUE(Until([&] { return comments.PageIndex == 1; }));
  EXPECT_FALSE(comments.HasMoreData());
  EXPECT_EQ(comments.Total(), others + 1);
  ASSERT_GT(comments.GetCommonListIndex(me), 0);
  EXPECT_EQ(comments.Get(comments.GetCommonListIndex(me))->Comment, "He opens every second door");

  view->OnEditMyCommentClicked();
  detail->OnDeleteClicked();
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([&] { return !comments.MyComment(kOdo); }));
  // An index of -1 means that his comment is not among those loaded.
  EXPECT_EQ(comments.GetCommonListIndex(me), -1);
  EXPECT_EQ(TextOf("CommentCount"), std::to_string(others));
  EXPECT_FALSE(detail->Object().Active());

  // The same while it stands on a page that he has not read.
  const std::string heading = TextOf("CountTxt");
  view->OnEditMyCommentClicked();
  write("He opens every third door");
  EXPECT_NE(TextOf("CountTxt"), heading);
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Info);
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  // After the reload his comment lies beyond the first page. It is then removed by the request
  // itself, and the counts must fall although no loaded entry disappears.
  ASSERT_TRUE(Until([&] { return comments.GetCommonListIndex(me) == -1; }));
  Singleton<CardController>::Ref().OnReq4002(kOdo);
  EXPECT_TRUE(Until([&] { return TextOf("CountTxt") == heading; })) << TextOf("CountTxt");
  EXPECT_EQ(TextOf("CommentCount"), std::to_string(others));
}

TEST_F(HeroDetails, WhatHeHasWrittenStandsThereOnceWhateverHisLineHasKept) {
  const CardCommentModel& comments = Singleton<CardCommentModel>::Ref();
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  // Changes the saved data and closes the connection in one job on the server, so the client has
  // to learn of the change by coming back. The log is emptied first, because a "back " from an
  // earlier round would end the wait too soon.
  const auto lose_line = [&](const std::function<void(sandbox::Change&)>& unanswered) {
    told.clear();
    Change([&](sandbox::Change& change) {
      unanswered(change);
      change.servers.game.Find(me)->Close();
    });
    EXPECT_TRUE(UntilLater([&] { return told.find("back ") != told.npos; }));
    servers.loop.Do([] {});
    Step(30);
  };
  LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo)
      ->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  ASSERT_TRUE(Until([&] { return comments.Count() > 0; }));
  const int others = comments.Total();
  auto* view = Find("Comments")->GetAbove<UICardCommentView>();
  // Returns whether the dialog closed, leaving it to the caller to judge.
  const auto publish = [&] {
    Tap("SubmitButton");
    return Until([] { return !LayerManager::IsOpen(LayerType::UI_Lobby_Post_Card_Comment); });
  };

  view->OnEditMyCommentClicked();
  Step(30);
  Find("ContentInputField")->Get<engine::InputField>()->SetText("He opens every door, and more");
  // Stands for a comment that was stored while its answer was lost: the server has the shorter
  // text, and the dialog still holds the longer one, not yet sent. Coming back must keep what is
  // typed and count the stored comment once, and publishing must then replace it.
  lose_line([&](sandbox::Change& change) {
    Protocol::CardComment& review = *(*change.saved.mutable_reviews())[kOdo].mutable_comment();
    review.set_comment("He opens every door");
    review.set_publishtime(change.Now());
  });
  EXPECT_EQ(Find("ContentInputField")->Get<engine::InputField>()->text, "He opens every door, and more");
  EXPECT_EQ(comments.GetCommonListIndex(me), 0);
  EXPECT_EQ(TextOf("CommentCount"), std::to_string(others + 1));
  EXPECT_TRUE(publish()) << "he has gone on writing";
  EXPECT_EQ(comments.Get(0)->Comment, "He opens every door, and more");

  // Only the text changes, so the copy already on the client has to be refreshed, not just added
  // when absent.
  lose_line([](sandbox::Change& change) {
    (*change.saved.mutable_reviews())[kOdo].mutable_comment()->set_comment("He opens none");
  });
  EXPECT_EQ(comments.Get(0)->Comment, "He opens none");

  // He reads on.
  const std::string heading = TextOf("CountTxt");
  lose_line([](sandbox::Change&) {});
  // Page 0 is there already, so reading goes on from 1. The bound of 9 ends the loop even if more
  // data were announced without end.
  for (int page = 1; comments.HasMoreData() && page < 9; ++page) {
    Singleton<CardController>::Ref().OnReq4005(kOdo, CardCommentType::History, page);
    ASSERT_TRUE(Until([&] { return comments.PageIndex == page; }));
  }
  // A set drops repeated writers, so a comment that stands on two pages makes it smaller than
  // Count().
  std::set<int> writers;
  for (const CardCommentModel::Item& one : comments.Pages().list) writers.insert(one->CommentId);
  EXPECT_EQ(comments.Count(), others + 1);
  EXPECT_EQ(static_cast<int>(writers.size()), others + 1) << "somebody comes twice";
  EXPECT_EQ(TextOf("CountTxt"), heading);

  // The reverse case: the comment has gone from the server, so the client must drop its own copy,
  // lower the count and let him write afresh.
  lose_line([](sandbox::Change& change) { change.saved.mutable_reviews()->erase(kOdo); });
  EXPECT_EQ(comments.GetCommonListIndex(me), -1);
  EXPECT_EQ(TextOf("CommentCount"), std::to_string(others));
  view->OnEditMyCommentClicked();
  Step(30);
  ASSERT_TRUE(Shows(LayerType::UI_Lobby_Post_Card_Comment)) << "he may write another one";
  Find("ContentInputField")->Get<engine::InputField>()->SetText("He opens");
  EXPECT_TRUE(publish());
}

TEST_F(HeroDetails, AnOpenCommentKeepsItsLikesWhenTheListTurnsToOthers) {
  const CardCommentModel& comments = Singleton<CardCommentModel>::Ref();
  LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo)
      ->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  ASSERT_TRUE(Until([&] { return comments.Count() > 0; }));
  // Gives the view time to build its entries, as the first of them is clicked next.
  Step(2);
  auto* view = Find("Comments")->GetAbove<UICardCommentView>();
  view->Object().GetBelow<UICardCommentItem>()->OnClick();
  auto* detail = view->Object().GetBelow<UICardCommentDetailView>(true);
  // Reads the number from the open comment rather than the model, whose list is empty further on.
  const auto likes = [&] {
    return std::stoi(detail->Object().FindBelow("LikeNumTxt")->Get<engine::Text>()->text);
  };
  const int before = likes();
  for (int i = 0; i < 3; ++i) view->OnOrderClicked();  // to friends, who have written nothing
  ASSERT_TRUE(Until([&] { return comments.Count() == 0; }));
  // The first click adds a like and the second takes it back. Both must reach the open comment
  // although the list no longer contains it.
  for (const int more : {1, 0}) {
    detail->OnLikeButtonClicked();
    EXPECT_TRUE(Until([&] { return likes() == before + more; }))
        << likes() << " instead of " << before + more;
  }
}

TEST_F(HeroDetails, TheOrderOfTheCommentsStaysForTheNextHero) {
  std::vector<CardCommentType> lists;
  // Notes the order of each refreshed list as it comes in, so that the test can check both which
  // lists came and which was last.
  MessageCenter::AddMsgListener(
      CardController::RefreshCommentListEvent,
      MessageHandler([&](engine::Args args) { lists.push_back(args[1].To<CardCommentType>()); }));
  auto* sheet = LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo);
  sheet->OnSelectTabEvent(UIHeroDetailInfoLayer::Comment);
  Find("Comments")->GetAbove<UICardCommentView>()->OnOrderClicked();
  const std::string order = TextOf("OrderTxt");
  ASSERT_TRUE(Until([&] { return !lists.empty() && lists.back() == CardCommentType::CurMonth; }));
  // Cleared so that lists of the first hero cannot satisfy the check for the next.
  lists.clear();
  sheet->OnSwitchCard(true);
  // The count at their tab takes a list of its own.
  EXPECT_TRUE(Until([&] {
    // Both lists must arrive, with the one in the chosen order last, so that the list for the
    // count does not take its place.
    return std::ranges::count(lists, CardCommentType::History) && lists.back() == CardCommentType::CurMonth;
  }));
  EXPECT_EQ(TextOf("OrderTxt"), order);
}

TEST_F(HeroDetails, ANumberThatGrowsIsLeftBehindWithItsCard) {
  constexpr int kEquipment = 2001;
  CardController::ShowCardDetailInfoLayer(Singleton<CardModel>::Ref().Get(kEquipment));
  Step(30);
  auto* sheet = LayerManager::GetLayer<UICardDetailInfoLayer>(LayerType::UI_Lobby_Equip_DetailInfo);
  auto* health = sheet->Object().FindBelow("HP")->Get<UICardAttribute>();
  const auto shown = [&] { return health->Object().FindBelow("Value")->Get<engine::Text>()->text; };
  health->Grow(1, 90);
  // A few steps in, the number is still growing when the card is switched. The text read right
  // after the switch belongs to the next card, and 60 further steps must not let the old growth
  // write over it.
  Step(5);
  sheet->OnSwitchCard(true);
  const std::string next = shown();
  Step(60);
  EXPECT_EQ(shown(), next);
}

TEST_F(HeroDetails, HisWordsGoAlsoWhenAnotherScreenHasCutHimOff) {
  // The words are spoken, so the sheet needs the audio manager and its bundle before the bubble is
  // asked for.
  AudioMgr::Create();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
  auto* sheet = LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo);
  sheet->OnDialogClicked();
  const engine::Object& bubble = *sheet->Object().FindBelow("DialogBox");
  ASSERT_TRUE(bubble.ActiveSelf());
  LayerManager::ShowLayer(LayerType::Ux_MailLayer_Prefab, LayerKind::Screen);
  Step(30);
  LayerManager::CloseLayer();
  // A hundred steps of 0.1 seconds make ten seconds of game time for the words to run out after
  // the other screen has closed.
  Step(100, 0.1f);
  ASSERT_TRUE(Shows(LayerType::UI_Lobby_Hero_DetailInfo));
  EXPECT_FALSE(sheet->Object().FindBelow("DialogBox")->ActiveSelf());
}

}  // namespace
}  // namespace Game
