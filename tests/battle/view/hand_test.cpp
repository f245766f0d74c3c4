/*
 * Feeds card events to the controllers as the server would, runs the world, and compares the cards
 * in both hands with their pictures. Tell puts records into the cache and starts the replay; Rest
 * has to follow before places are measured or cards are counted. Hand has bare areas for the
 * cards, while Finger adds the control layer, a live scene and a hand of seven for tests with a
 * pointer. The controller is a singleton, so a fixture empties the battle when it ends.
 */
#include <fmt/format.h>
#include <google/protobuf/any.pb.h>

#include <cmath>
#include <random>
#include <set>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "battle/view/card_library_layer.h"
#include "battle/view/pvp_card_view.h"
#include "battle/view/pvp_enemy_card_view.h"
#include "engine/core/template.h"
#include "foundation/message_center.h"
#include "tests/battle/battle_stage.h"

namespace {

using namespace Game;
using PVP::CardEventType;
using PVP::CardPtr;
using PVP::TeamType;

/// Both hands with their pictures, below a bare canvas.
class Hand : public BattleStage {
 protected:
  Hand() {
    // Loaded first, as the pictures of the cards made later come from it.
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
    battle.Init(Start());
    battle.halfRoundNum = 0;
    PvpNCardController::Area mine, theirs;
    mine.Cards = Area("stretch='0 0 0 0'");
    mine.Effects = Area("stretch='0 0 0 0'");
    // The rival's areas hang from their upper edge, where the player's keep the default pivot.
    theirs.Cards = Area("stretch='0 0 0 0' pivot='0.5 1'");
    theirs.Effects = Area("stretch='0 0 0 0' pivot='0.5 1'");
    player.InitMyCardAnimPos(mine);
    player.InitEnemyCardAnimPos(theirs);
    player.Start();
    // Qualified, since within this class the bare name Hand means the class itself.
    Game::Hand().UnLockAll();
  }
  ~Hand() override { battle.ClearAllBattle(); }

  static engine::Object* Area(const std::string& place) {
    return engine::Template::Parse("<template " + place + "/>", "Area")
        ->Make(LayerManager::GetInstance().GetRootCanvas());
  }
  // Tests count on the price of 2 and on hero 10001_1002: mana and states are set to match them.
  static Protocol::BCard Record(const std::string& uid, CardEventType how, int id = 10021) {
    Protocol::BCard card;
    card.set_uid(uid);
    card.set_cardid(id);
    card.set_mp(2);
    card.set_cellid("10001_1002");
    card.set_ty(static_cast<int>(how));
    return card;
  }
  void Tell(TeamType side, CardEventType how, const std::vector<std::string>& uids,
            const std::string& use = "") {
    // Starts the replay but does not wait for it, so several calls in a row make a burst. For a
    // card that is played, the tests pass its uid in `use` as well.
    std::vector<Protocol::BCard> records;
    for (const std::string& uid : uids) records.push_back(Record(uid, how));
    player.AddCard2Cache(records, use, side);
    player.PlayCard();
  }
  void Draw(int count, TeamType side = TeamType::My) {
    std::vector<std::string> uids;
    // Numbers start at skill100 each time: Draw(3) tells skill100 to skill102, and a second Draw
    // tells the same cards again. Both sides get the same uids, so a card is known by uid and side
    // together.
    for (int i = 0; i < count; ++i) uids.push_back("skill" + std::to_string(100 + i));
    Tell(side, CardEventType::NewCard, uids);
    EXPECT_TRUE(Rest());
  }
  /// Until nothing plays any more, and all cards have come to rest.
  bool Rest() {
    int still = 0;
    // About 50 quiet steps in a row are needed, 2.5 seconds; whatever plays starts the count anew.
    // It gives up after 1000 steps, or 50 seconds.
    for (int i = 0; i < 1000 && still < 50; ++i, ++still) {
      Step(1, 0.05f);
      if (player.IsCardPlaying()) still = 0;
    }
    return still >= 50;
  }
  PvpCardView& View(size_t place) {
    // The cast is unchecked: it counts on the player's own cards having this kind of view. The
    // place must exist, and once the hand has changed it may mean another card.
    return static_cast<PvpCardView&>(*cards.GetCards(TeamType::My)[place]->CardView);
  }
  /// Every card of the hands has one picture, and there are no others.
  void ExpectOnePictureEach() {
    for (const TeamType side : PVP::kSides) {
      std::set<const PvpBaseCardView*> known;
      for (const CardPtr& card : cards.GetCards(side)) {
        // Ends this helper and not the test, so the caller goes on after a failure.
        ASSERT_TRUE(card->CardView) << card->Id << " is lost";
        EXPECT_EQ(card->CardView->GetCard(), card);
        known.insert(card->CardView.Get());
      }
      // Two cards that share one picture make the set smaller than the hand.
      EXPECT_EQ(known.size(), cards.GetCards(side).size());
      for (const auto& area : {player.GetArea(side).Cards, player.GetArea(side).Effects})
        for (PvpBaseCardView* view : area->GetAllBelow<PvpBaseCardView>(true))
          EXPECT_TRUE(known.contains(view)) << view->Object().Name() << " belongs to no card";
    }
  }

  /// And each lies in its place, as it should: laying the fan anew changes nothing.
  void ExpectAllInPlace() {
    for (const TeamType side : PVP::kSides) {
      std::vector<engine::Mat4> places;
      for (const CardPtr& card : cards.GetCards(side)) {
        // Takes the picture for granted, so ExpectOnePictureEach should have passed before.
        const PvpBaseCardView& view = *card->CardView;
        places.push_back(view.Object().ToWorld());
        EXPECT_TRUE(view.Object().Active()) << card->Id << " is hidden";
        EXPECT_EQ(view.RootCanvasGroup->alpha, 1) << card->Id << " is faint";
        // A zoomed card hangs beside its view and not below it.
        EXPECT_EQ(view.CardTransform->Parent(), &view.Object()) << card->Id << " is still lifted";
      }
      // No frame runs between this and the comparison, so the new layout has to be in place at
      // once.
      PVP::Stage::Cards().PlaySortCardAnim(side, false, {});
      for (size_t i = 0; i < places.size(); ++i) {
        const CardPtr card = cards.GetCards(side)[i];
        const engine::Mat4& now = card->CardView->Object().ToWorld();
        // Three axes and the position, so a wrong turn or size is noticed as well as a wrong
        // place.
        for (int column = 0; column < 4; ++column)
          EXPECT_NEAR(glm::distance(now[column], places[i][column]), 0, 0.002f)
              << card->Id << " lay elsewhere";
      }
    }
  }

  PvpNCardController& player = Singleton<PvpNCardController>::Ref();
};

TEST_F(Hand, LiesInAFan) {
  struct Case {
    int cards;
    std::vector<engine::Vec3> places;  // x, y, turn
  };
  for (const Case& row : {Case{1, {{4.3f, 50, -0.35f}}},
                          {2, {{-104.6f, 43.5f, 7.15f}, {114.8f, 42.1f, -7.85f}}},
                          {4,
                           {{-278.2f, 10.5f, 16.15f},
                            {-89.8f, 46, 5.15f},
                            {101.9f, 44.8f, -5.85f},
                            {289.9f, 7.1f, -16.85f}}}}) {
    // Each row begins with a fresh battle, and its cards are cleared away below, so that the next
    // row counts its own cards alone.
    battle.Init(Start());
    player.Start();
    Draw(row.cards);
    for (size_t i = 0; i < row.places.size(); ++i) {
      const engine::Object& root = View(i).Object();
      EXPECT_NEAR(root.AnchoredPosition().x, row.places[i].x, 0.1f) << row.cards << " cards, place " << i;
      EXPECT_NEAR(root.AnchoredPosition().y, row.places[i].y, 0.1f);
      // Brings the angle into the range from -180 to 180: 343.15 becomes -16.85.
      EXPECT_NEAR(std::remainder(root.LocalEuler().z, 360.f), row.places[i].z, 0.01f);
      EXPECT_FLOAT_EQ(root.LocalScale().x, 0.6f);
    }
    player.ClearCardArea();
    battle.ClearAllBattle();
  }
}

TEST_F(Hand, ShowsAPriceAtItsSizeWheneverItChanges) {
  auto cheaper = std::make_shared<PVP::State>();
  cheaper->NowStack = 1;
  cheaper->Seqtypes = {"LE14_0"};
  // Takes 1 from the price: the record says 2, so the card has to show 1.
  cheaper->Seqvalues = {-1};
  battle.GetMyTeam()->Buffs.push_back(cheaper);
  Draw(1);
  PvpCardView& view = View(0);
  const engine::Text& price = *view.Object().FindBelow("UiPower_AutoReSize")->Get<engine::Text>();
  EXPECT_EQ(price.text, "1");
  EXPECT_EQ(price.Object().LocalScale(), engine::Vec3(price.unit)) << "it changed as the card came";

  view.PlayCardPowerAnim(7);
  // 0.3 seconds in, the number is still larger than at rest. The picture is recycled in just this
  // moment.
  Step(6, 0.05f);
  ASSERT_GT(price.Object().LocalScale().x, price.unit);
  battle.GetMyTeam()->Buffs.clear();
  view.DoRecycle();
  Tell(TeamType::My, CardEventType::RemoveCard, {"skill100"}, "skill100");
  EXPECT_TRUE(Rest());
  Draw(1);
  // Only if the same picture comes back can a leftover size show at all, so this is asserted
  // before the size is checked.
  ASSERT_EQ(&View(0), &view) << "the same picture serves again";
  EXPECT_EQ(price.Object().LocalScale(), engine::Vec3(price.unit)) << "it changed as the last card went";
}

TEST_F(Hand, LosesNoCardInABurstOfEvents) {
  // Uses skill100 to skill105 for the player and skill100 to skill104 for the rival; the events
  // below refer to these numbers.
  Draw(6);
  Draw(5, TeamType::Other);
  Tell(TeamType::My, CardEventType::NewCard, {"skill201", "skill202", "skill203"});
  Tell(TeamType::My, CardEventType::RemoveCard, {"skill101"}, "skill101");
  Tell(TeamType::Other, CardEventType::RemoveCard, {"skill102"}, "skill102");
  Tell(TeamType::My, CardEventType::NewCard, {"skill201"});  // told twice
  Tell(TeamType::My, CardEventType::CardOverflow, {"skill301", "skill302"});
  Tell(TeamType::My, CardEventType::ReplaceCard, {"skill102", "skill103"});
  Tell(TeamType::My, static_cast<CardEventType>(77), {"skill104"});
  // The rival does not hold skill999; it must neither stop the replay nor take another card along.
  Tell(TeamType::Other, CardEventType::RemoveCard, {"skill103", "skill104", "skill999"});
  // The player's own finger is quicker than the replay.
  View(0).Zoom(nullptr);
  // Just three frames, so the finger acts while the burst still plays.
  Step(3);
  View(2).PlayCard(TeamType::My, nullptr);
  EXPECT_TRUE(Rest()) << "the battle has stopped";
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 7u);
  // Five, less skill102, skill103 and skill104.
  EXPECT_EQ(cards.GetCards(TeamType::Other).size(), 2u);
  ExpectOnePictureEach();
}

TEST_F(Hand, GivesACardWithoutAPictureOneWhenItIsToldAgain) {
  Draw(2);
  // Takes the picture but leaves the card in the hand, so the next Draw meets a known card without
  // one.
  PVP::Stage::Cards().DestoryCardView(cards.GetCards(TeamType::My)[0], true, 0);
  EXPECT_TRUE(Rest());
  // The same two uids again: they have to mend the hand instead of adding to it.
  Draw(2);
  ExpectOnePictureEach();
  ExpectAllInPlace();
}

TEST_F(Hand, TurnsTheRivalsSuperSkillOverBeforeItStrikes) {
  Draw(2, TeamType::Other);
  // This card was not drawn before, so it has no picture in the rival's hand and one has to be
  // made for it.
  player.AddCard2Cache({Record("skill1005", CardEventType::RemoveCard, 10053)}, "skill1005", TeamType::Other);
  player.PlayCard();
  Step(5, 0.05f);
  EXPECT_TRUE(player.IsCardPlaying()) << "the battle has gone on before anybody could read the card";
  EXPECT_TRUE(Rest());
  // Once it has been played, the card waits to enter the history.
  EXPECT_EQ(Singleton<PvpHistoryCardController>::Ref().CheckWaitQueue(), 1u);
  ExpectOnePictureEach();
}

TEST_F(Hand, FoldsTheCardThatTheRivalTakesFromAnOpenOffer) {
  Protocol::ShowChooseCardEvent offer;
  offer.set_teamid("101");
  offer.set_ty(2);
  for (const char* uid : {"skill31", "skill32"}) Add(offer.mutable_cards(), uid, 10051, "101_1005");
  Protocol::ShowChooseOneEvent taken;
  taken.set_teamid("101");
  *taken.add_cards() = offer.cards(1);
  auto& choice = Singleton<PvpChooseCardController>::Ref();
  google::protobuf::Any event;
  event.PackFrom(offer);
  choice.AddChooseCardEventCache(event);
  event.PackFrom(taken);
  choice.AddChooseCardEventCache(event);
  // Both events are in the queue by now, so the taking has to wait until the offer has been shown.
  choice.PlayChooseCardEvent();
  const auto lies = [&] { return cards.GetChooseCard(TeamType::Other) != nullptr; };
  ASSERT_TRUE(lies());
  // The fold is recognised by an object named Sheet among the rival's effects.
  const auto folds = [&] { return player.GetArea(TeamType::Other).Effects->FindBelow("Sheet") != nullptr; };
  std::set<std::string> lit;
  // Looks at every frame while the offer lies: the fold may not begin before it is gone, and each
  // card whose light goes on is noted.
  for (int frames = 0; lies() && frames < 300; ++frames) {
    ASSERT_FALSE(folds());
    for (const CardPtr& card : cards.GetChooseCard(TeamType::Other)->cards)
      if (card->CardView && card->CardView->Object().FindBelow("BattleEffectLight2")->Active())
        lit.insert(card->Id);
    Step();
  }
  EXPECT_FALSE(lies());
  // The second card of the offer was taken, so no other may light up, not even for a single frame.
  EXPECT_EQ(lit, std::set<std::string>{"skill32"}) << "which one he takes";
  EXPECT_TRUE(folds());
}

TEST_F(Hand, LeavesNoPictureBehindWhenTheBattleEnds) {
  Draw(2);
  Draw(2, TeamType::Other);
  engine::Object* dialog = Area("stretch='0 0 0 0'");
  // Outside both hands' areas, so emptying those alone would not reach this picture.
  View(0).Object().SetParent(dialog);  // lifted out to be looked at
  player.AddCard2Cache({Record("skill1005", CardEventType::RemoveCard, 10053)}, "skill1005", TeamType::Other);
  player.PlayCard();
  // Ends the battle in the middle of the super skill, while its picture lies among the effects.
  Step(5, 0.05f);
  ASSERT_TRUE(player.IsCardPlaying()) << "the rival's super skill lies on the table, and in no hand";
  battle.ClearAllBattle();
  for (const engine::Object* place :
       {dialog, player.GetArea(TeamType::My).Cards.Get(), player.GetArea(TeamType::Other).Cards.Get(),
        player.GetArea(TeamType::Other).Effects.Get()})
    EXPECT_TRUE(place->GetAllBelow<PvpBaseCardView>(true).empty());
}

TEST_F(Hand, GoesOnWhenItsPicturesAreTakenAway) {
  Draw(3);
  Tell(TeamType::My, CardEventType::RemoveCard, {"skill101"}, "skill101");
  Tell(TeamType::My, CardEventType::NewCard, {"skill201"});
  // Far enough that something plays, and not far enough that it has ended.
  Step(10);
  player.ClearCardArea();
  // The parents of the pictures vanish at once, during the replay.
  for (const TeamType side : PVP::kSides) player.GetArea(side).Cards->DestroyNow();
  EXPECT_TRUE(Rest());
  // Three, less skill101, plus skill201: the cards are counted right even without pictures.
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 3u);
}

TEST_F(Hand, GlowsWhereACardCanBePlayed) {
  Draw(1);
  const CardPtr card = cards.GetCards(TeamType::My)[0];
  struct Case {
    const char* why;
    int mana;
    const char *on_card, *on_hero;
    bool glows;
  };
  // The card costs 2, so 2 mana light it and 1 does not. The other rows change one state on the
  // card or on its hero.
  for (const Case& row : {Case{"enough mana", 2, "", "", true},
                          {"too dear", 1, "", "", false},
                          {"free of charge", 0, "LE101", "", true},
                          {"never outlined", 6, "LE106", "", false},
                          {"no skills", 6, "", "LE24", false},
                          {"no attacks", 6, "", "LE23", true}}) {
    const auto state = [](const char* key) {
      const auto made = std::make_shared<PVP::State>();
      made->Seqtypes = {key};
      made->Seqvalues = {1};
      made->NowStack = 1;
      return PVP::States{made};
    };
    battle.GetMyTeam()->Mananow = row.mana;
    card->Buffs = state(row.on_card);
    battle.GetRole("10001_1002")->Buffs = state(row.on_hero);
    // The states were set directly and no event tells of them, so the view is made to look again.
    View(0).CardPowerFull();
    EXPECT_EQ(card->CanAcion, row.glows) << row.why;
    EXPECT_EQ(View(0).HasOutline(), row.glows) << row.why;
    // The shade is the opposite of the glow: exactly one of the two is to be seen.
    EXPECT_NE(View(0).Object().FindBelow("Shade")->Active(), row.glows) << row.why;
  }
  // The last row left the card glowing, and the check below depends on it. A new row that ends
  // dark belongs further up.
  battle.SetTurnMe(false);
  card->Buffs.clear();
  View(0).CardPowerFull();
  EXPECT_TRUE(View(0).HasOutline()) << "in the other turn it keeps what it showed";
}

TEST_F(Hand, LiftsTheCardUnderThePointer) {
  Draw(4);
  PvpCardView& view = View(1);
  const engine::Vec3 place = view.Object().Position();
  const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(place);
  // The camera counts from below, the pointer from above.
  engine::Input::Get().Move({on_screen.x, 720 - on_screen.y});
  Step(2);
  EXPECT_EQ(cards.LastEnterCard, view.GetCard());
  EXPECT_TRUE(view.GetCard()->IsZoom);
  EXPECT_GT(view.CardTransform->Position().y, place.y);
  EXPECT_EQ(view.CardTransform->Parent(), view.Object().Parent()) << "above all other cards";
  // If this part rose too, it would slip away from under the pointer and the card would flicker.
  EXPECT_EQ(view.Object().Position(), place) << "what feels the pointer stays";
  // A corner far from the hand. The other pointer tests also park the finger here.
  engine::Input::Get().Move({5, 5});
  Step(60);
  EXPECT_FALSE(view.GetCard()->IsZoom);
  EXPECT_EQ(view.CardTransform->Parent(), &view.Object());
  EXPECT_NEAR(glm::distance(view.Object().Position(), place), 0, 1e-3f);
  ExpectOnePictureEach();
}

class NameTags : public Hand, public testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(WindowHeights, NameTags, testing::Values(720.f, 877.f, 1170.f));

TEST_P(NameTags, StandBesideTheNextCard) {
  // Of the three heights only 1170 counts as tall.
  const bool tall = GetParam() > 1000;
  engine::SetScreenSize({1560, GetParam()});
  Step();
  Draw(9);
  const auto tag = [&](size_t place) { return View(place).Object().FindBelow("NameTag"); };
  for (size_t i = 0; i < 9; ++i) {
    ASSERT_TRUE(tag(i));
    EXPECT_EQ(tag(i)->Active(), i < 8 || !tall) << i << ": a tall window shows the whole last card";
    if (!tag(i)->Active()) break;
    EXPECT_EQ(tag(i)->GetBelow<engine::Text>()->text, cards.GetCards(TeamType::My)[i]->Name);
    EXPECT_FALSE(View(i).Object().FindBelow("UiDesc")->Active()) << "half of it would be hidden";
    // The last card has no neighbour to measure against.
    if (i == 8) break;
    const engine::Object& next = View(i + 1).Object();
    const engine::Object& name = tag(i)->GetBelow<engine::Text>()->Object();
    // Upper and lower corner of the name's right edge. The cards are turned against each other, so
    // one may reach further than the other.
    for (const float side : {-0.5f, 0.5f}) {
      const engine::Vec2 corner = name.Size() * engine::Vec2(0.5f, side);
      // Measured in the neighbour's own space, where its left edge lies at minus half its width,
      // however it is turned.
      EXPECT_LE(next.WorldToLocal(name.LocalToWorld({corner, 0})).x, -next.Size().x / 2) << i;
    }
  }
  View(3).Zoom(nullptr);
  EXPECT_FALSE(View(3).CardTransform->FindBelow("NameTag")->Active()) << "the whole face is in sight";
}

TEST_F(Hand, RemembersTheLastSevenCards) {
  auto& history = Singleton<PvpHistoryCardController>::Ref();
  engine::Object& strip = *Area("rect='800 300 10 10'");
  history.Init(&strip, Area("rect='0 0 10 10'"));
  // Numbers start at skill0 with each call, so the same uid comes into the history several times
  // and has to count as a new entry.
  const auto play = [&](int count) {
    for (int i = 0; i < count; ++i)
      history.AddHistoryCardForWait(Record("skill" + std::to_string(i), CardEventType::RemoveCard),
                                    TeamType::My);
    history.ExecuteHistoryCard();
    Step(60);
  };
  const auto places = [&] {
    std::vector<int> found;
    for (const engine::Object* tile : strip.Children())
      found.push_back(static_cast<int>(std::lround(tile->LocalPosition().x)));
    return found;
  };
  play(3);
  // Tiles stand 71 apart, leftward from the strip's origin: three reach to -213.
  EXPECT_EQ(places(), (std::vector{-213, -142, -71}));
  play(5);
  // Eight have been played by now and seven remain: 7 times 71 is 497.
  EXPECT_EQ(places(), (std::vector{-497, -426, -355, -284, -213, -142, -71}));
  // A finger that has held a tile never lifts from quite the same point.
  engine::Vec2 finger = engine::Vec2(engine::Camera::Main()->WorldToScreen(strip.Children()[3]->Position()));
  finger.y = 720 - finger.y;
  engine::Input::Get().Press(finger);
  // Held long enough that the strip takes it for a hold and stops moving.
  Step(60);
  play(1);
  EXPECT_EQ(history.CheckWaitQueue(), 1u) << "it stands still meanwhile";
  // Let go one point beside the press; the hold has to end all the same.
  engine::Input::Get().Release(finger + engine::Vec2(1, 0));
  Step(60);
  EXPECT_EQ(history.CheckWaitQueue(), 0u);
  // More than the strip can hold, in one go: both the tiles and the list behind them must stop at
  // seven.
  play(8);
  EXPECT_EQ(places().size(), 7u);
  EXPECT_EQ(cards.HistoryCards.size(), 7u);
  // The strip is full again, so a tile lies under the same point as before.
  engine::Input::Get().Press(finger);
  Step(60);
  EXPECT_TRUE(history.IsHold);
  // Clears the strip while the finger is down, when no release can reach the tile any more.
  history.ClearHistoryCardArea();
  EXPECT_TRUE(places().empty());
  EXPECT_FALSE(history.IsHold) << "the tile was taken from under the finger";
}

/// The whole screen, and a finger on the hand.
class Finger : public Hand {
 protected:
  // Says that the scene is live, though none has been loaded.
  struct LiveScene : PVP::SceneStage {
    bool IsLive() override { return true; }
  };
  Finger() {
    // The layer first, then Start, then the cards, and last the turn event, after which the hand
    // can be played.
    Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
    Step(2);
    player.Start();
    Draw(7);
    MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
    Step(90);
    Rest();
  }
  static engine::Vec2 DesignPoint(engine::Vec3 place) {
    // Right for a window 720 high; tests with other heights subtract from their own height.
    const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(place);
    return {on_screen.x, 720 - on_screen.y};
  }
  /// The hand finds its places in a window of this height. Gives how far down the stage reaches.
  float Resize(float height) {
    engine::SetScreenSize({1560, height});
    EXPECT_TRUE(Rest());
    // Thirty above the edge of the drag area, counted from the top, so a finger that ends here has
    // clearly crossed it.
    return height - engine::Camera::Main()->WorldToScreen(Find("CardDragMaxArea")->Position()).y - 30;
  }
  void Glide(engine::Vec2 from, engine::Vec2 to, int frames = 10) {
    // The start itself is not sent, the end is met exactly: ten frames from 0 to 100 give 10, 20
    // and so on to 100.
    for (int i = 1; i <= frames; ++i) {
      engine::Input::Get().Move(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(frames)));
      Step();
    }
  }
  // A member, so the live scene is in place before the constructor's body shows the layer.
  PVP::OnStage<PVP::SceneStage> scene_{std::make_unique<LiveScene>()};
};

TEST_F(Finger, FindsEveryCardByItsName) {
  for (const float height : {720.f, 877.f, 1170.f}) {
    engine::SetScreenSize({1560, height});
    EXPECT_TRUE(Rest());  // the hand follows the window
    for (size_t i = 0; i < 7; ++i) {
      SCOPED_TRACE(std::to_string(i) + " at " + std::to_string(height));
      const engine::Object* tag = View(i).Object().FindBelow("NameTag");
      // Where the tag is hidden, the name on the card's own face is the one to be read.
      const engine::Object* name = tag->Active() ? tag->Child(0) : View(i).Object().FindBelow("UiName");
      // The middle of the name's lower edge: if this is on the screen, the name is not cut off.
      const engine::Vec3 foot = name->LocalToWorld({0, -name->Size().y / 2, 0});
      EXPECT_GE(engine::Camera::Main()->WorldToScreen(foot).y, 0) << "below the screen's edge";
      const engine::Vec3 middle = engine::Camera::Main()->WorldToScreen(name->Position());
      constexpr int kFinger = 1;
      // Pressed without a move before it, as on a touch screen: the press alone has to lift the
      // card.
      engine::Input::Get().Press({middle.x, height - middle.y}, kFinger);
      Step(2);
      EXPECT_TRUE(View(i).GetCard()->IsZoom);
      engine::Input::Get().Release({middle.x, height - middle.y}, kFinger);
      Step(60);
      EXPECT_FALSE(View(i).GetCard()->IsZoom);
    }
  }
}

TEST_F(Hand, LiesOpenUntilTheBattleBegins) {
  Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
  Step(2);
  player.Start();
  // No turn event follows, so this is still the opening hand and not the fan of a running battle.
  Tell(TeamType::My, CardEventType::InitCardBegin, {"skill1", "skill2", "skill3", "skill4"});
  EXPECT_TRUE(Rest());
  const auto sizes = [&] {
    std::vector<float> found;
    for (size_t i = 0; i < 4; ++i) found.push_back(View(i).Object().LocalScale().x);
    return found;
  };
  const std::vector<float> open = sizes();
  engine::SetScreenSize({1560, 1170});
  EXPECT_TRUE(Rest());
  // Compared exactly: a taller window must not change the size of the open cards at all.
  EXPECT_EQ(sizes(), open);
}

TEST_F(Finger, CarriesTheCardThatItPressedAndNoOther) {
  std::vector<engine::Vec3> places;
  // Noted before the press, to see later that no neighbour has moved.
  for (size_t i = 0; i < 7; ++i) places.push_back(View(i).Object().Position());
  PvpCardView& view = View(2);
  // At the seam: the next card covers most of this one.
  const engine::Vec2 seam = DesignPoint(view.Object().LocalToWorld({-110, 60, 0})), stage{900, 260};
  engine::Input::Get().Move(seam);
  Step(2);
  engine::Input::Get().Press(seam);
  Step(2);
  Glide(seam, stage);
  EXPECT_TRUE(view.IsAnimDrag);
  // Gives the card time to catch up with the finger.
  Step(12);
  EXPECT_NEAR(glm::distance(DesignPoint(view.Object().Position()), stage), 0, 2) << "right under the finger";
  for (size_t i = 0; i < 7; ++i)
    if (i != 2)
      EXPECT_NEAR(glm::distance(View(i).Object().Position(), places[i]), 0, 0.01f) << "neighbour " << i;

  // Meanwhile the hand grows: the card comes back to where it belongs now.
  Tell(TeamType::My, CardEventType::NewCard, {"skill900"});
  Step(90);
  EXPECT_NEAR(glm::distance(DesignPoint(view.Object().Position()), stage), 0, 2) << "the finger has it still";
  // Back down into the hand, so that the release returns the card and does not play it.
  Glide(stage, seam);
  engine::Input::Get().Release(seam);
  engine::Input::Get().Move({5, 5});
  Step(60);
  EXPECT_TRUE(Rest());
  EXPECT_FALSE(view.IsAnimDrag);
  const engine::Vec3 back = view.Object().Position();
  // Lays the hand anew. If the card had returned to its old place, it would move now.
  player.JustSortCard(TeamType::My);
  EXPECT_TRUE(Rest());
  EXPECT_NEAR(glm::distance(view.Object().Position(), back), 0, 0.01f) << "nothing is left to put right";
  ExpectOnePictureEach();
}

TEST_F(Finger, ReadsWhatToDoNextOnEitherSideOfTheScreen) {
  const engine::Vec2 card = DesignPoint(View(3).Object().FindBelow("NameTag")->Child(0)->Position());
  const engine::Object& tips = *View(3).Object().FindBelow("TutorialUseCardTips");
  engine::Input::Get().Press(card);
  Step(2);
  // Both edges, the middle, and once more the left after the right, so the tips also have to
  // change back.
  for (const float x : {40.f, 780.f, 1400.f, 1540.f, 40.f}) {
    Glide(card, {x, 300});
    Step(30);
    // Both ends of the tips have to stay within the width of 1560.
    const engine::Rect rect = tips.LocalRect();
    EXPECT_GE(DesignPoint(tips.LocalToWorld({rect.min, 0})).x, 0) << x;
    EXPECT_LE(DesignPoint(tips.LocalToWorld({rect.Max(), 0})).x, 1560) << x;
  }
}

/// Where the finger crosses the neighbours, too: slowly or quickly, to both sides, from anywhere on the card.
TEST_F(Finger, PullsTheCardThatItPressedOutOfAFullHandAtAnySlant) {
  engine::Input& finger = engine::Input::Get();
  for (int count = 8; count <= 10; ++count) {
    // Finger has dealt seven, so with each round the hand has exactly `count` cards.
    Tell(TeamType::My, CardEventType::NewCard, {"skill" + std::to_string(count)});
    for (const float height : {720.f, 877.f}) {
      const float stage = Resize(height);
      for (int i = 0; i < count; ++i) {
        std::vector<engine::Vec2> points;  // where it lies free, a thumb's breadth above the screen's edge
        for (float x = 200; x < 1360; x += 6) {
          const engine::Graphic* hit = engine::EventSystem::HitTest({x, 70});
          if (hit && hit->Object().IsChildOf(View(i).Object())) points.emplace_back(x, height - 70);
        }
        ASSERT_FALSE(points.empty()) << i;
        // The leftmost, a middle and the rightmost of the free points.
        for (const engine::Vec2 from : {points.front(), points[points.size() / 2], points.back()}) {
          for (const float slant : {-4.f, -3.2f, -2.f, -1.f, -0.4f, 0.f, 0.4f, 1.f, 2.f, 3.2f, 4.f}) {
            for (const float speed : {7.f, 30.f, 150.f}) {
              // The slant is the way sideways for each unit upward: 2 with 300 to climb leads 600
              // aside.
              const engine::Vec2 to = from + engine::Vec2(slant, -1) * (from.y - stage);
              if (to.x < 0 || to.x > 1560) continue;
              finger.Move(from);
              Step(2);
              finger.Press(from);
              Step();
              SCOPED_TRACE(fmt::format("{} of {} at {}, from {}, slant {}, speed {}", i + 1, count, height,
                                       from.x, slant, speed));
              const engine::Vec2 half = (from + to) / 2.f;
              // The speed is in points a frame: 450 at 30 take 15 frames. Rounded up, so a short
              // way still has one.
              const int frames = static_cast<int>(std::ceil(glm::distance(from, half) / speed));
              Glide(from, half, frames);
              // A flatter one could still become a stroll.
              if (std::abs(slant) <= 2) EXPECT_TRUE(View(i).GetCard()->IsZoom) << "he sees which one he has";
              Glide(half, to, frames);
              EXPECT_TRUE(View(i).IsAnimDrag);
              // Cancelled before the release, so the card returns to the hand and the next try
              // finds it complete.
              engine::EventSystem::Get().Cancel();
              finger.Release(to);
              finger.Move({5, 5});
              Step(30);
            }
          }
        }
      }
    }
  }
}

/// A thumb turns about its root: its way to the stage bends by an eighth of its length, and may end close by.
TEST_F(Finger, PullsTheCardThatItPressedOnABentWay) {
  constexpr float kBend = 1 / 8.f;
  for (const char* uid : {"skill8", "skill9", "skill10"}) Tell(TeamType::My, CardEventType::NewCard, {uid});
  engine::Input& finger = engine::Input::Get();
  for (const float height : {720.f, 877.f}) {
    const float stage = Resize(height);
    for (size_t i = 0; i < 10; ++i) {
      const engine::Vec3 name = View(i).Object().FindBelow("NameTag")->Child(0)->Position();
      const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(name);
      const engine::Vec2 from{on_screen.x, height - on_screen.y};
      for (const float slant : {-3.2f, -2.f, -1.f, -0.4f, 0.4f, 1.f, 2.f, 3.2f}) {
        // The straight way. It is also the measure for the bend, which grows with its length.
        const engine::Vec2 way = engine::Vec2(slant, -1) * (from.y - stage);
        if (from.x + way.x < 0 || from.x + way.x > 1560) continue;
        for (const float bend : {-kBend, kBend}) {
          SCOPED_TRACE(fmt::format("{} at {}, slant {}, bend {}", i + 1, height, slant, bend));
          finger.Move(from);
          Step(2);
          finger.Press(from);
          Step();
          // Eight moves. An eighth is exact in binary, so the sum meets 1 and the last move is not
          // lost.
          for (float part = 0.125f; part <= 1; part += 0.125f) {
            // An arc that is 0 at both ends and highest in the middle: 4 * 1/8 * 1/2 * 1/2 is an
            // eighth of the way.
            const float aside = 4 * bend * part * (1 - part);
            // (-y, x) stands at right angles to the way and is as long; the sign of the bend
            // chooses the side.
            finger.Move(from + way * part + engine::Vec2(-way.y, way.x) * aside);
            Step();
          }
          EXPECT_TRUE(View(i).IsAnimDrag);
          engine::EventSystem::Get().Cancel();
          finger.Release(from + way);
          finger.Move({5, 5});
          Step(30);
        }
      }
    }
  }
}

/// Where the glow of a card lies over its neighbour, too.
TEST_F(Finger, HasTheCardThatItSeesOnTop) {
  for (const char* uid : {"skill8", "skill9", "skill10"}) Tell(TeamType::My, CardEventType::NewCard, {uid});
  engine::Input& finger = engine::Input::Get();
  for (const float height : {720.f, 877.f}) {
    const float stage = Resize(height);
    for (size_t i = 0; i < 10; ++i) {
      // Without an outline there would be no glow to press on.
      ASSERT_TRUE(View(i).HasOutline());
      const engine::Object& glow = *View(i).Object().FindBelow("OutLineEffect");
      for (const float up : {-40.f, 20.f, 100.f}) {
        // From just outside the glow's left edge to well within it. Even at -3 this card is
        // expected, and not the one beside it.
        for (const float aside : {-3.f, 1.f, 7.f, 15.f}) {
          SCOPED_TRACE(fmt::format("{} at {}, {} beside its rim, {} up", i + 1, height, aside, up));
          const engine::Vec3 place = glow.LocalToWorld({glow.LocalRect().min.x + aside, up, 0});
          const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(place);
          const engine::Vec2 rim{on_screen.x, height - on_screen.y};
          finger.Move(rim);
          Step();
          finger.Press(rim);
          Step();
          // Leads up and a little to the right, in six frames.
          Glide(rim, {rim.x + 40, stage}, 6);
          EXPECT_TRUE(View(i).IsAnimDrag);
          engine::EventSystem::Get().Cancel();
          finger.Release(rim);
          finger.Move({5, 5});
          Step(30);
        }
      }
    }
  }
}

/// Over a neighbour, on its way out.
TEST_F(Finger, KeepsTheCardWhileItHesitatesAndTrembles) {
  Tell(TeamType::My, CardEventType::NewCard, {"skill8"});
  ASSERT_TRUE(Rest());
  engine::Input& finger = engine::Input::Get();
  // The same line as in Resize, for the height of 720 that is kept here.
  const float stage = DesignPoint(Find("CardDragMaxArea")->Position()).y - 30;
  // Starts from the default seed, so the finger trembles alike in each run.
  std::mt19937 random;
  const auto trembling = [&] { return static_cast<float>(random() % 7) - 3; };
  for (size_t i = 0; i < 8; ++i) {
    for (const float slant : {-1.4f, -1.f, 1.f, 1.4f}) {
      for (const float share : {0.3f, 0.6f, 0.9f}) {
        SCOPED_TRACE(fmt::format("{}, slant {}, after {}", i + 1, slant, share));
        const engine::Vec2 from = DesignPoint(View(i).Object().FindBelow("NameTag")->Child(0)->Position());
        const engine::Vec2 out = from + engine::Vec2(slant, -1) * (from.y - stage);
        const engine::Vec2 halt = glm::mix(from, out, share);
        finger.Move(from);
        Step(2);
        finger.Press(from);
        Step();
        Glide(from, halt, 20);
        for (int frame = 0; frame < 60; ++frame) {
          // Drawn in a statement of its own: the order in which two arguments are evaluated is not
          // fixed, and the path would depend on the compiler.
          const float aside = trembling();
          // Up to 3 points around the halt, for 60 frames. It adds up to no direction, so it must
          // not be read as a stroll to the neighbour.
          finger.Move(halt + engine::Vec2(aside, trembling()));
          Step();
        }
        Glide(halt, out);
        EXPECT_TRUE(View(i).IsAnimDrag);
        engine::EventSystem::Get().Cancel();
        finger.Release(out);
        finger.Move({5, 5});
        Step(30);
      }
    }
  }
}

/// As the fan lies: up to its middle, and down again.
TEST_F(Finger, StrollsOverEveryCardOfAFullHand) {
  for (const char* uid : {"skill8", "skill9", "skill10"}) Tell(TeamType::My, CardEventType::NewCard, {uid});
  for (const float height : {720.f, 877.f}) {
    engine::SetScreenSize({1560, height});
    ASSERT_TRUE(Rest());
    std::vector<engine::Vec2> names;
    for (size_t i = 0; i < 10; ++i) {
      const engine::Vec3 name = View(i).Object().FindBelow("NameTag")->Child(0)->Position();
      const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(name);
      names.emplace_back(on_screen.x, height - on_screen.y);
    }
    // Slowly, and in one jump from name to name, where no point between them is reported.
    for (const int frames : {8, 1}) {
      engine::Input::Get().Press(names[0]);
      Step(2);
      for (size_t i = 0; i < 10; ++i) {
        if (i > 0) Glide(names[i - 1], names[i], frames);
        // Looked at as the finger arrives, without a frame to spare.
        EXPECT_TRUE(View(i).GetCard()->IsZoom) << i << " at " << height << ", in " << frames;
      }
      engine::Input::Get().Release(names[9]);
      engine::Input::Get().Move({5, 5});
      Step(60);
    }
  }
}

/// From the card on which a stroll has ended, in a rest or a turn, and not from the one that it began with.
TEST_F(Finger, PullsTheCardToWhichItStrolled) {
  Tell(TeamType::My, CardEventType::NewCard, {"skill8"});
  ASSERT_TRUE(Rest());
  engine::Input& finger = engine::Input::Get();
  const float stage = DesignPoint(Find("CardDragMaxArea")->Position()).y - 30;
  std::vector<engine::Vec2> names;
  for (size_t i = 0; i < 8; ++i)
    names.push_back(DesignPoint(View(i).Object().FindBelow("NameTag")->Child(0)->Position()));
  for (size_t first = 0; first < 8; ++first) {
    for (size_t last = 0; last < 8; ++last) {
      for (const float slant : {-3.2f, -1.f, 0.f, 1.f, 3.2f}) {
        for (const int rest : {0, 15}) {
          for (const int frames : {6, 20}) {
            const engine::Vec2 out = names[last] + engine::Vec2(slant, -1) * (names[last].y - stage);
            // A steep way out, or one against the stroll, can be told from the stroll itself. From
            // card 2 to 5 a slant of 3.2 merely goes on to the right, while -3.2 turns back.
            const bool turns = std::abs(slant) <= 1 || (slant > 0) != (last > first);
            // A flat way out in the direction of the stroll is tried only after a rest, since
            // without one nothing sets it apart.
            if (first == last || out.x < 0 || out.x > 1560 || (!rest && !turns)) continue;
            SCOPED_TRACE(fmt::format("{} to {}, slant {}, rests {}, {}", first, last, slant, rest, frames));
            finger.Move(names[first]);
            Step(2);
            finger.Press(names[first]);
            Step();
            Glide(names[first], names[last], frames);
            // With a rest of 0 the finger goes on at once.
            Step(rest);
            Glide(names[last], out, frames);
            EXPECT_TRUE(View(last).IsAnimDrag);
            engine::EventSystem::Get().Cancel();
            finger.Release(out);
            finger.Move({5, 5});
            Step(30);
          }
        }
      }
    }
  }
}

/// Whatever the server tells and the finger does at the same time.
TEST_F(Finger, FindsAWholeHandAfterAnyMuddle) {
  std::mt19937 random;
  // From 0 to below - 1; `below` must not be 0, so an empty hand is asked for first.
  const auto roll = [&](int below) { return static_cast<int>(random() % static_cast<unsigned>(below)); };
  engine::Input& finger = engine::Input::Get();
  // Goes on rising over all seeds, so a new card does not get the uid of an earlier one.
  int number = 1000;
  for (unsigned seed = 0; seed < 20; ++seed) {
    SCOPED_TRACE(seed);
    // Fixes the acts of this round. The hand is carried over from the rounds before, so a later
    // seed run alone may not fail in the same way.
    random.seed(seed);
    bool down = false;
    for (int act = 0; act < 60; ++act) {
      const TeamType side = PVP::kSides[roll(2)];
      const PVP::Cards hand = cards.GetCards(side);
      const std::string some = hand.empty() ? "" : hand[roll(static_cast<int>(hand.size()))]->Id;
      // x from 250 to 1309, y either from 60 to 159 or from 620 to 719: up on the stage, or down
      // on the hand.
      const engine::Vec2 place{250 + roll(1060), 60 + roll(2) * 560 + roll(100)};
      switch (roll(15)) {
        case 0:
        case 1:
          // Keeps to ten cards, beyond which cards come as an overflow in case 5.
          if (hand.size() < 10) Tell(side, CardEventType::NewCard, {"skill" + std::to_string(++number)});
          break;
        case 2:
          // Played, as `use` names the card; in the next case it is merely removed.
          Tell(side, CardEventType::RemoveCard, {some}, some);
          break;
        case 3:
          Tell(side, CardEventType::RemoveCard, {some});
          break;
        case 4:
          Tell(side, CardEventType::ReplaceCard, {some});
          break;
        case 5:
          Tell(side, CardEventType::CardOverflow, {"skill" + std::to_string(++number)});
          break;
        case 6:
          // There may be no card to give back, and then nothing happens. Otherwise the hand is
          // unlocked and the card gets a new picture before it is laid in.
          if (const CardPtr refused = cards.GiveBack()) {
            Game::Hand().UnLockAll();
            player.CreateCardView(refused, TeamType::My);
            PVP::Stage::Cards().PlayNoMoveAddCardAnimNoEffect(refused, TeamType::My, {});
          }
          break;
        case 7:
          MessageCenter::DispatchMessage(PVP::CardEvent::ExitCard);
          break;
        case 8:
          if (hand.size() > 1) player.JustSortCard(side);
          break;
        case 9:
          // Press and release alternate, so the finger is not pressed twice without a release.
          down ? finger.Release(place) : finger.Press(place);
          down = !down;
          break;
        case 10:
          battle.SetCurrentTeamID(side == TeamType::My ? "10001" : "101");
          MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
          break;
        case 11:
          MessageCenter::DispatchMessage(PVP::RoleEvent::TimeOut);
          break;
        // The three values left over go to the finger, so moves are more frequent than the other
        // acts.
        default:
          finger.Move(place);
      }
      // From 0 to 11 frames, so some acts fall together before anything has been drawn.
      Step(roll(12), 1 / 30.f);
    }
    // Lifts the finger, closes the choice of a target and calls it off. A card still held or aimed
    // would not lie in its place.
    if (down) finger.Release({5, 5});
    finger.Move({5, 5});
    Step(2);
    LayerManager::CloseDownTo(LayerType::UIBattleDirectivitySkillDialogLayer);
    MessageCenter::DispatchMessage(PVP::CardEvent::CancelDirectivityCardEvent);
    ASSERT_TRUE(Rest()) << "the battle has stopped";
    ExpectOnePictureEach();
    // Needs a picture for each card, so it is left out when one is missing.
    if (!HasFailure()) ExpectAllInPlace();
    // Stops at the first bad round, as the ones after it would begin with a broken hand.
    if (HasFailure()) return;
    Game::Hand().UnLockAll();
  }
}

/// The open library follows the battle, line by line.
TEST_F(Hand, ShowsWhatMayStillBeDrawn) {
  const PVP::TeamPtr team = battle.GetMyTeam();
  const auto hold = [&](const std::vector<int>& skills) {
    google::protobuf::RepeatedPtrField<Protocol::BCard> records;
    for (const int skill : skills) {
      // The uid says what it is: a card that moves stays the same.
      Protocol::BCard* record = Add(&records, "skill" + std::to_string(skill), skill, "10001_1002");
      // Small numbers belong to no hero, so their record names no cell.
      if (skill < 10000) record->clear_cellid();
    }
    // Hands over the whole library each time, not the difference; the layer has to work out what
    // came and what went.
    team->OnCardLibraryChanged(records);
    Step();
  };
  const auto column = [&](const char* path) {
    std::string names;
    // The first character is the number of the group: "4" becomes 4. Only single digits work.
    for (const auto* line : Find("GroupItem")->Child(path[0] - '0')->GetAllBelow<UIBattleSimpleCardView>())
      names += line->card()->SkillId + " ";
    return names;
  };
  hold({10021, 10022, 10024, 3001});
  PVP::Team::LibraryChanges changes;
  ASSERT_TRUE(team->TryGenerateCardLibraryHandlerParams(changes));
  LayerManager::ShowLayer(LayerType::UIBattleCardLibraryLayer, 148,
                          Bundle().Put(UIBattleCardLibraryLayer::CardLibraryItemHandlerParamsKey, changes));
  EXPECT_EQ(column("1"), "10021 10022 10024 ");
  EXPECT_EQ(column("4"), "3001 ");
  hold({10024, 10020, 10022});
  // Told as 10024, 10020, 10022 and shown by number; 10021 is gone and 10020 has come in between.
  EXPECT_EQ(column("1"), "10020 10022 10024 ");
  EXPECT_EQ(column("4"), "");
  // An empty library has to clear the lines while the layer stays open.
  hold({});
  EXPECT_EQ(column("1"), "");
  hold({10021, 3001});
  EXPECT_EQ(column("1") + column("4"), "10021 3001 ") << "nothing old is remembered";

  const auto is_large = [] { return Find("TouchToCloseButton")->Active(); };
  Step(30);
  Tap("ui_battle_simplecard_prefab");
  EXPECT_TRUE(is_large());
  // The first step back closes the large card alone, the second the library.
  LayerManager::GoBack();
  EXPECT_FALSE(is_large());
  LayerManager::GoBack();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::UIBattleCardLibraryLayer));
}

TEST_F(Hand, ShowsCostumesAndTalentsHoweverOftenTheLibraryIsOpened) {
  const PVP::TeamPtr team = battle.GetMyTeam();
  // Set before the library is opened, as the portrait is chosen from it.
  team->Roles[1]->SkinID = 10021;
  google::protobuf::RepeatedPtrField<Protocol::BCard> records;
  Add(&records, "skill1", 10024, "10001_1002");  // brought by a talent
  team->OnCardLibraryChanged(records);
  // The second time shows whether the lines are dressed anew when the layer has been open before.
  for (int time = 1; time <= 2; ++time) {
    PVP::Team::LibraryChanges changes;
    ASSERT_TRUE(team->TryGenerateCardLibraryHandlerParams(changes));
    LayerManager::ShowLayer(LayerType::UIBattleCardLibraryLayer, 148,
                            Bundle().Put(UIBattleCardLibraryLayer::CardLibraryItemHandlerParamsKey, changes));
    const engine::Object& column = *Find("GroupItem")->Child(1);
    EXPECT_TRUE(column.FindBelow("TalentIcon")->Active()) << "opened " << time << " times";
    // The portrait of the costume, not the hero's usual one.
    EXPECT_EQ(column.FindBelow("ImgOwner")->Get<engine::Image>()->sprite,
              engine::FindSprite("Hero_10021_Portrait"));
    LayerManager::Close(LayerType::UIBattleCardLibraryLayer);
    // Lets the closing finish before the layer is opened again.
    Step(2);
  }
}

}  // namespace
