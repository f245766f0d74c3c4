/*
 * Plays card swaps through the client's own models and dialogs against a sandbox server, with a
 * second player, ben, who talks to the server in bare protocol messages. A swap runs through four
 * requests: 1940 posts an offer, 1941 takes it, 1942 collects the cards that came in for it, and
 * 1943 withdraws it. The fixture gives both players follows and cards before the tests begin, and
 * the tests then act on one side and wait until the other side's models or screens show the
 * result. Nearly everything is shared through model singletons, so a test waits for one step to
 * arrive before it starts the next.
 */
#include <algorithm>

#include "engine/ui/text.h"
#include "lobby/main_ui_controller.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "social/exchange_items.h"
#include "social/exchange_layer.h"
#include "social/friend_controller.h"
#include "social/ui_circle_layer.h"
#include "social/words.h"
#include "tests/login/login_flow.h"
#include "tests/sandbox/raw_player.h"
#include "ui/dialogs/dialog_extras.h"

namespace Game {
namespace {

// Seen from whoever offers: kGiven leaves his hands and kWanted comes in. For whoever takes the
// offer it is the other way round.
constexpr int kGiven = 1002, kWanted = 1005;

/// Two players who follow each other and have cards to spare. One of them is the whole client.
class Exchange : public LoginFlow {
 protected:
  // The order matters: the client's id is known only after its first login, ben's only after his
  // own, and the follows need both. The second login comes after the changes, so the client starts
  // from them.
  Exchange() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
    ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    ben->Get<Protocol::response1002>(1002);
    // Runs once in each direction, so that each of the two follows the other and holds 20 more of
    // both cards.
    for (const auto& [user, other] : {std::pair(me, ben->id), std::pair(ben->id, me)})
      Change(user, [other = other](sandbox::Change& change) {
        (*change.saved.mutable_follows())[other];
        for (const int card : {kGiven, kWanted}) change.Give(card, 20);
      });
    // Without this the "in " of the first login would still be there and the second wait would end
    // too early.
    told.clear();
    Singleton<PBNetMgr>::Ref().DisConnect();
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  // The server's state is touched inside its own loop. The lambda holds references to the
  // arguments, which works because Do returns only when the work is done.
  void Change(int user, const std::function<void(sandbox::Change&)>& work) {
    servers.loop.Do([&] { sandbox::Change::Make(servers, user, work); });
  }
  static int Held(int item) { return Singleton<ItemModel>::Ref().GetNum(item); }
  // How many copies change hands depends on the rarity of the card, so the tests compute the
  // amounts from here instead of writing them down.
  static int Copies(int item) {
    return MomentModel::CardExchangeData::GetExchangedCardNum(
        Singleton<CardModel>::Ref().GetCardRarity(item));
  }
  /// As the dialog's button does.
  void Offer() {
    // On return the offer is in the client's model, so callers may read the front of
    // OnGoingExchangeList at once.
    Singleton<FriendController>::Ref().OnReq1940(kGiven, kWanted);
    EXPECT_TRUE(Until([&] { return swaps.HasOngoingExchange(); }));
  }
  /// In the feed that the player opens.
  std::string BenOffers() {
    // Ben's offer is answered before the layer opens, so the post exists by the time the feed is
    // first read. Returns the id of that post, by which RowOf finds its row.
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    Singleton<MainUIController>::Ref().ShowMainUILayout();
    Protocol::request1940 offers;
    offers.set_swapoutitemid(kGiven);
    offers.set_swapinitemid(kWanted);
    ben->Send(1940, offers);
    const std::string id = ben->Get<Protocol::response1940>(1940).info().tweetid();
    FriendController::ShowCircleLayer(FriendController::CircleTab::Friends);
    return id;
  }
  // Needs an open CircleLayer. Inactive rows and rows without a moment are passed over, and null
  // means that the feed shows no such offer; the tests use that as a condition to wait for.
  static UIFriendGroupCardExchangeItem* RowOf(const std::string& id) {
    for (auto* each : LayerManager::GetLayer<UICircleLayer>(LayerType::CircleLayer)
                          ->Object()
                          .GetAllBelow<UIFriendGroupCardExchangeItem>())
      if (each->Object().Active() && each->Moment() && each->Moment()->TweetId == id) return each;
    return nullptr;
  }
  // Looks at the first history entry only. Status 2 stands for a swap whose cards have been
  // collected, and an empty history simply means waiting on.
  bool Collects() {
    return Until([&] {
      return !swaps.ExchangeHistoryList().empty() && swaps.ExchangeHistoryList().front().Status == 2;
    });
  }

  int me = 0;
  std::unique_ptr<sandbox::RawPlayer> ben;
  MomentModel::CardExchangeData& swaps = Singleton<MomentModel>::Ref().CardExchangeModel;
};

TEST_F(Exchange, AFriendTakesWhatIsOfferedAndBothHaveTheirCards) {
  const int given = Held(kGiven), wanted = Held(kWanted);
  // Clears what ben has heard so far, so that the post he reads further down is the one this offer
  // brings.
  ben->Forget();
  Offer();
  // A post that is missing from a circle has a negative index there.
  const auto is_in = [&](MomentModel::CircleType circle) {
    const std::string& id = swaps.OnGoingExchangeList().front().Id;
    return Singleton<MomentModel>::Ref().Get(circle)->GetMomentListIndex(id) >= 0;
  };
  for (const auto circle : {MomentModel::CircleType::Mine, MomentModel::CircleType::WorldChannel})
    EXPECT_TRUE(Until([&] { return is_in(circle); }));
  // The cards leave the player's hands when he offers them, not when somebody takes them.
  EXPECT_EQ(Held(kGiven), given - Copies(kGiven));
  // Without a rarity this counts the offers that he may still have open: one at most, so 0 while
  // this one stands and 1 again when it is over.
  EXPECT_EQ(MomentModel::CardExchangeData::GetCardExchangeLeftCount(), 0);

  Protocol::SwapInfo offer;
  // Ben has asked for nothing here; the server sends him the new post by itself. The swap is
  // packed inside the tweet and has to be unpacked to reach its id.
  ASSERT_TRUE(ben->Get<Protocol::response1934>(1934).tweet().UnpackTo(&offer));
  Protocol::request1941 takes;
  takes.set_tweetid(offer.tweetid());
  takes.set_publisherid(me);
  takes.mutable_publisheritem()->set_itemid(kWanted);  // what the client says of the cards counts for nothing
  takes.mutable_publisheritem()->set_itemnum(1000);
  ben->Send(1941, takes);
  const auto got = ben->Get<Protocol::response1941>(1941);
  ASSERT_EQ(got.items2_size(), 1);
  EXPECT_EQ(got.items2(0).originaward().bagitem().itemid(), kGiven);
  // The same request once more must fail, or one offer could be paid out twice.
  ben->Send(1941, takes);
  int error = 0;
  ben->Get<Protocol::response1941>(1941, &error);
  EXPECT_NE(error, 0) << "it is taken";
  Protocol::request1943 withdraws;
  withdraws.set_tweetid(offer.tweetid());
  ben->Send(1943, withdraws);
  ben->Get<Protocol::response1943>(1943, &error);
  EXPECT_EQ(error, sandbox::kGone) << "and its post is not his to take down";

  // The swap is now out of the ongoing list and waits in the history. What was wanted is added to
  // the player's cards only when 1942 collects it.
  ASSERT_TRUE(Until([&] { return swaps.HasUncollectedCard(); }));
  EXPECT_FALSE(swaps.HasOngoingExchange());
  EXPECT_EQ(swaps.ExchangeHistoryList().front().NickName, "ben");
  Singleton<FriendController>::Ref().OnReq1942();
  ASSERT_TRUE(Collects());
  EXPECT_EQ(Held(kWanted), wanted + Copies(kWanted));
  ASSERT_TRUE(Until([&] { return MomentModel::CardExchangeData::GetCardExchangeLeftCount() == 1; }));
  // Counted by rarity, a finished swap does use up something: one less than the limit remains,
  // although the place for an open offer is free again.
  const int rarity = Singleton<CardModel>::Ref().GetCardRarity(kGiven);
  EXPECT_EQ(MomentModel::CardExchangeData::GetCardExchangeLeftCount(rarity),
            MomentModel::CardExchangeData::GetCardExchangeLimitCount(rarity) - 1);
}

TEST_F(Exchange, SomebodyComesForAnOfferWithinMinutesAndTheNextDayCountsAnew) {
  servers.loop.Do([&] {  // not across midnight
    // The steps below need 200 on the clock within one day. With 300 left until midnight,
    // advancing by 1000 lands 700 into the next day; with 1000 or more left nothing has to move.
    if (servers.clock.Midnight() - servers.clock.Now() < 1000) servers.clock.Advance(1000);
  });
  Offer();
  // No player of this test takes the offer. Time alone makes the sandbox send somebody for it.
  servers.loop.Do([&] { servers.clock.Advance(200); });
  ASSERT_TRUE(Until([&] { return swaps.HasUncollectedCard(); }));
  const int rarity = Singleton<CardModel>::Ref().GetCardRarity(kGiven);
  EXPECT_EQ(Singleton<PlayerModel>::Ref().GetCardExchangeCount(rarity), 1);
  // A whole day crosses midnight whatever the hour. The count has to fall back to 0 while the
  // client stays logged in.
  servers.loop.Do([&] { servers.clock.Advance(sandbox::Clock::kDay); });
  EXPECT_TRUE(Until([&] { return Singleton<PlayerModel>::Ref().GetCardExchangeCount(rarity) == 0; }));
}

TEST_F(Exchange, WhatNobodyTookComesBack) {
  const int given = Held(kGiven);
  Offer();
  // A copy, because the list that holds the offer changes as soon as the offer is withdrawn.
  const std::string id = swaps.OnGoingExchangeList().front().Id;
  Singleton<FriendController>::Ref().OnReq1943(id);
  ASSERT_TRUE(Until([&] { return !swaps.HasOngoingExchange(); }));
  // Checked without waiting: the cards must be back by the time the offer is no longer ongoing.
  EXPECT_EQ(Held(kGiven), given);
  EXPECT_TRUE(Until([&] { return MomentModel::CardExchangeData::GetCardExchangeLeftCount() == 1; }));
}

TEST_F(Exchange, OthersSeeThatAnOfferIsTakenOrWithdrawn) {
  sandbox::RawPlayer cleo(servers, "cleo");
  cleo.Get<Protocol::response1002>(1002);
  // Cleo follows ben and has cards to pay with, so she can take his offer while the client merely
  // looks on.
  Change(cleo.id, [this](sandbox::Change& change) {
    (*change.saved.mutable_follows())[ben->id];
    for (const int card : {kGiven, kWanted}) change.Give(card, 20);
  });
  MomentModel& posts = Singleton<MomentModel>::Ref();
  // The lambdas hold this by reference, so after each new offer they ask about the latest post.
  std::string id;
  const auto shown = [&] { return posts.Get(MomentModel::CircleType::Friends)->GetMomentListIndex(id) >= 0; };
  const auto offered = [&] {
    Protocol::request1940 offer;
    offer.set_swapoutitemid(kGiven);
    offer.set_swapinitemid(kWanted);
    ben->Send(1940, offer);
    id = ben->Get<Protocol::response1940>(1940).info().tweetid();
    Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::Friends);
    return Until(shown);
  };
  ASSERT_TRUE(offered());
  Protocol::request1943 withdraws;
  withdraws.set_tweetid(id);
  // The client doesn't ask for its feed again before the check, so the withdrawal has to reach it
  // unasked.
  ben->Send(1943, withdraws);
  EXPECT_TRUE(Until([&] { return !shown(); })) << "withdrawn";

  ASSERT_TRUE(offered());
  Protocol::request1941 takes;
  takes.set_tweetid(id);
  takes.set_publisherid(ben->id);
  cleo.Send(1941, takes);
  // Gives -1 when the post is gone, relying on Get to return null for a negative index. The cast
  // is to a reference, so a post of another kind would throw instead of passing for a swap.
  const auto status = [&] {
    const MomentModel::Moments& feed = *posts.Get(MomentModel::CircleType::Friends);
    const MomentModel::Moment* post = feed.Get(feed.GetMomentListIndex(id));
    return post ? dynamic_cast<const MomentModel::SwapInfoModel&>(**post).Status : -1;
  };
  EXPECT_TRUE(Until([&] { return status() == 1; })) << "taken";
  ben->Send(1942, Protocol::request1942());
  ben->Get<Protocol::response1942>(1942);
  // Taking the offer reached the client by itself, but for the collected state the feed is read
  // again.
  Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::Friends);
  EXPECT_TRUE(Until([&] { return status() == 2; })) << "and its cards are collected";
  EXPECT_TRUE(swaps.ExchangeHistoryList().empty()) << "it was not his";

  // Removes ben's record of the swap while the post stays in the feed, to show that withdrawing
  // works on the post alone.
  Change(ben->id, [](sandbox::Change& change) { change.player.clear_swaps(); });
  withdraws.set_tweetid(id);
  ben->Send(1943, withdraws);
  EXPECT_TRUE(Until([&] { return !shown(); })) << "a post may outlast the memory of its swap";
}

TEST_F(Exchange, WhoStopsFollowingSeesNoMoreOffers) {
  // A second person to follow, so that the list isn't empty once ben is dropped. Somebody who
  // follows nobody is also shown offers of people who follow him, as the next test has it, and ben
  // does.
  Change(me,
         [](sandbox::Change& change) { (*change.saved.mutable_follows())[sandbox::Accounts::kFirstPerson]; });
  Protocol::request1940 offer;
  offer.set_swapoutitemid(kGiven);
  offer.set_swapinitemid(kWanted);
  ben->Send(1940, offer);
  const std::string id = ben->Get<Protocol::response1940>(1940).info().tweetid();
  const auto shown = [&] {
    return Singleton<MomentModel>::Ref().Get(MomentModel::CircleType::Friends)->GetMomentListIndex(id) >= 0;
  };
  Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::Friends);
  ASSERT_TRUE(Until(shown));
  Singleton<FriendController>::Ref().OnReq1903(ben->id);
  EXPECT_TRUE(Until([&] { return !shown(); }));
}

TEST_F(Exchange, WhoFollowsForTheFirstTimeSeesOnlyOffersThatHeCanTake) {
  Change(me, [](sandbox::Change& change) { change.saved.clear_follows(); });
  Protocol::request1940 offer;
  offer.set_swapoutitemid(kGiven);
  offer.set_swapinitemid(kWanted);
  ben->Send(1940, offer);
  const std::string id = ben->Get<Protocol::response1940>(1940).info().tweetid();
  const auto shown = [&] {
    return Singleton<MomentModel>::Ref().Get(MomentModel::CircleType::Friends)->GetMomentListIndex(id) >= 0;
  };
  Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::Friends);
  ASSERT_TRUE(Until(shown)) << "of somebody who follows him";
  // With one person followed, the feed keeps to those whom he follows. Ben isn't among them, so
  // his offer has to go.
  Singleton<FriendController>::Ref().Follow(sandbox::Accounts::kFirstPerson);
  EXPECT_TRUE(Until([&] { return !shown(); }));
}

TEST_F(Exchange, TheDialogOffersOnlyWhatCanBeSpared) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUpOnBlur);
  Step(5);
  auto* dialog = LayerManager::GetLayer<UIFriendGroupCardExchange>(LayerType::FriendGroupCardExchangeLayer);
  ASSERT_TRUE(dialog);
  // Tiles are told apart by their card, while Tap looks for a name. The tile therefore gets a name
  // of its own for the tap and a common one afterwards, or the next tap could hit the old tile.
  // Only active tiles count, so a card further down has to be scrolled to first.
  const auto tap = [&](int card) {
    for (CommonCardItem* tile : Find("ScrollView")->GetAllBelow<CommonCardItem>())
      if (tile->Object().Active() && tile->GetBaseCard() && tile->GetBaseCard()->id == card)
        return tile->Object().SetName("Chosen"), Tap("Chosen"), tile->Object().SetName("Tile"), true;
    return false;
  };
  // Refers to the model's list, not to a copy: after the first OnNextClicked the same name shows
  // the cards that he can give.
  const auto& cards = swaps.CardList();
  const auto stranger = std::ranges::find_if(cards, [](const auto& card) { return !card->active; });
  ASSERT_NE(stranger, cards.end());
  const auto place =
      std::ranges::find(cards, kWanted, [](const auto& card) { return card->id; }) - cards.begin();
  // The list moves by rows of four cards, so a card at place 9 is in row 2.
  Find("ScrollView")->Get<engine::ListView>()->MoveToItem(static_cast<int>(place) / 4);
  Step(3);
  ASSERT_TRUE(tap(kWanted));
  EXPECT_EQ(swaps.SelectedCardId, kWanted);
  dialog->OnNextClicked();
  Step(3);
  // The wanted card drops out of the second list, so nobody can offer a card for itself.
  EXPECT_EQ(std::ranges::count(cards, kWanted, [](const auto& card) { return card->id; }), 0);
  EXPECT_TRUE(swaps.CheckIfCanSelect(cards.front().get())) << "what he can spare comes first";
  EXPECT_FALSE(swaps.CheckIfCanSelect(cards.back().get()));
  dialog->OnNextClicked();
  EXPECT_EQ(swaps.ExchangeState, MomentModel::CardExchangeData::State::SelectMycard) << "nothing is chosen";
  ASSERT_TRUE(tap(cards.front()->id));
  dialog->OnNextClicked();
  EXPECT_TRUE(Until([&] { return swaps.HasOngoingExchange(); }));
  EXPECT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::FriendGroupCardExchangeLayer); }));
}

TEST_F(Exchange, TheLitButtonsSayWhatIsListed) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUpOnBlur);
  Step(5);
  const std::string first_class = "HeroTypeToggleButtons", equipment = "ItemTypeToggleButton";
  // Tells whether the list holds a card of this kind that is, or isn't, of colorTy 1.
  const auto listed = [&](CardItemType kind, bool first) {
    return std::ranges::any_of(swaps.CardList(), [&](const auto& card) {
      return card->ty == kind && (card->colorTy == 1) == first;
    });
  };
  // Each tap builds on the one before. The buttons are lit in turn as follows: equipment, both,
  // equipment, none, first class. With neither lit, hero cards of both sorts are listed and
  // equipment isn't.
  for (const auto& [button, shown] : {std::pair{equipment, "  E"},
                                      {first_class, "1 E"},
                                      {first_class, "  E"},
                                      {equipment, "1+ "},
                                      {first_class, "1  "}}) {
    Tap(button);
    Step(3);
    // One character for each sort, with a space where it is missing: "1 E" means hero cards of
    // colorTy 1 and equipment, but no other hero cards.
    const std::string found{listed(CardItemType::HeroCard, true) ? '1' : ' ',
                            listed(CardItemType::HeroCard, false) ? '+' : ' ',
                            listed(CardItemType::EquipCard, false) ? 'E' : ' '};
    EXPECT_EQ(found, shown);
  }
}

TEST_F(Exchange, AnOfferInTheFeedIsTakenAfterAQuestionAndWhoMayNotIsNotAsked) {
  const std::string id = BenOffers();
  // Looked up anew at each use, since the feed may hand the post to another row or drop it.
  const auto row = [&] { return RowOf(id); };
  ASSERT_TRUE(Until(row));
  const auto today = [](const char* what, int count) {
    Protocol::CoolDown made;
    made.set_what(what);
    made.set_count(count);
    // The argument is evaluated first, so the model already has the new count when the rows hear
    // of the change.
    MessageCenter::DispatchMessage(kExchangesChanged, Singleton<PlayerModel>::Ref().UpdateCoolDown(made));
  };
  const auto says = [&] { return row()->Object().FindBelow("ExchangeButtonTxt")->Get<engine::Text>()->text; };
  // The second limit in the loop bears on kWanted because of its rarity, so that is checked before
  // anything rests on it.
  ASSERT_EQ(Singleton<CardModel>::Ref().GetCardRarity(kWanted), 3);
  for (const auto& [limit, why] : {std::pair{"Card_Swap_Limit", 38}, {"friendGoldCardExchangeCount", 39}}) {
    today(limit, 3);
    EXPECT_EQ(says(), MomentWord(why));
    row()->OnExchangeButtonClicked();
    Step(30);
    EXPECT_TRUE(Shows(LayerType::CircleLayer)) << "he is only told why";
    // Lifts this limit again, so that the next round tests the other one alone and the offer can
    // be taken after the loop.
    today(limit, 0);
  }

  // The client is the taker here, so he gains kGiven and pays with kWanted.
  const int gets = Held(kGiven), gives = Held(kWanted);
  row()->OnExchangeButtonClicked();
  Step(30);
  Tap("OkBtn");
  ASSERT_TRUE(Until([&] { return Held(kGiven) == gets + Copies(kGiven); }));
  EXPECT_EQ(Held(kWanted), gives - Copies(kWanted));
  EXPECT_TRUE(Until([&] { return !row(); })) << "nobody else can take it";
  ben->Send(1942, Protocol::request1942());
  const auto collected = ben->Get<Protocol::response1942>(1942);
  ASSERT_EQ(collected.items_size(), 1);
  EXPECT_EQ(collected.items(0).originaward().bagitem().itemid(), kWanted);
}

TEST_F(Exchange, WhoTakesWhatWasCalledOffMeanwhileHearsOfIt) {
  Protocol::request1943 withdraws;
  withdraws.set_tweetid(BenOffers());
  const auto row = [&] { return RowOf(withdraws.tweetid()); };
  ASSERT_TRUE(Until(row));
  row()->OnExchangeButtonClicked();
  Step(30);
  ben->Send(1943, withdraws);
  // The row is gone but the question is still open, so confirming it sends a request for an offer
  // that no longer exists.
  ASSERT_TRUE(Until([&] { return !row(); }));
  Tap("OkBtn");
  EXPECT_TRUE(Until([] {
    return LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg) ==
           LanguageMgr::LanguageErrorCode(sandbox::kGone);
  }));
}

TEST_F(Exchange, AnOfferStandsThoughItsAnswerWasLost) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUpOnBlur);
  const auto is_open = [] { return LayerManager::IsOpen(LayerType::FriendGroupCardExchangeLayer); };
  MessageCenter::DispatchMessage(kReconnected);
  Step(3);
  EXPECT_TRUE(is_open()) << "nothing was offered";
  Protocol::CoolDown waits;
  waits.set_what("Card_Swap_Limit");
  waits.set_count(1);
  // Changes the model without telling the dialog. Only the reconnect message that follows makes it
  // look at the count, find that an offer stands, and close.
  Singleton<PlayerModel>::Ref().UpdateCoolDown(waits);  // with the new login
  MessageCenter::DispatchMessage(kReconnected);
  Step(3);
  EXPECT_FALSE(is_open());
}

}  // namespace
}  // namespace Game
