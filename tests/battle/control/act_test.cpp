/*
 * Plays a battle through its screen with a simulated finger and checks what the player sees and
 * may do, from dragging cards and choosing targets to ending turns, reading sheets and getting
 * hints. The fixture starts a battle, opens the control layer, deals three cards and gives the
 * player the turn. A test then moves the finger or dispatches messages, steps frames so that
 * layers and animations can follow, and reads models and widgets. Model changes come before the
 * message that announces them, because the listeners look the new state up.
 */
#include <fmt/format.h>
#include <google/protobuf/any.pb.h>

#include <optional>
#include <set>
#include <tuple>
#include <vector>

#include "battle/around/battle_status_help.h"
#include "battle/control/debug_controller.h"
#include "battle/control/pvp_control_ui_layer.h"
#include "battle/control/pvp_role_click.h"
#include "battle/control/role_buff_item.h"
#include "battle/control/stage_view.h"
#include "battle/control/super_skill_tap.h"
#include "battle/control/ui_battle_emoji_view.h"
#include "battle/control/ui_battle_turn_start.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_pos.h"
#include "battle/perform/hurt_value_normal.h"
#include "battle/view/hero_bar.h"
#include "battle/view/pvp_base_card_view.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "foundation/time_tools.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "tasks/tutorial_controller.h"
#include "tasks/ui_tutorial_layer.h"
#include "tests/battle/battle_stage.h"
#include "ui/dialogs/toast.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/stack/input_key_mgr.h"
#include "ui/stack/scene_type.h"

namespace {

using namespace Game;
using PVP::CardPtr;
using PVP::TeamType;

/// A player at the table: the battle's scene and screen, his turn, and his finger. No server: what he has
/// asked for can be seen by the card that has left his hand.
class Acting : public BattleStage {
 protected:
  struct LiveScene : PVP::SceneStage {
    bool IsLive() override { return true; }
  };
  // The owl's tests put this in place of the fixture's stage, because it also reports the state
  // PostMsg.
  struct Resting : LiveScene {
    PVP::SceneState GetState() override { return PVP::SceneState::PostMsg; }
  };

  Acting() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    for (int hero = 1001; hero <= 1008; ++hero)
      AssetBundleManager::Instance().LoadAssetBundle(
          fmt::format("Assets/HotRes/Char/Char_H{}_S0.bundle", hero));
    battle.Init(Start());
    battle.halfRoundNum = 0;
    world.LoadSceneNow(SceneType::PVPScene.Name);
    // The layer gets two frames to come up before it is looked up and before cards are dealt into
    // the hand.
    Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
    Step(2);
    screen = world.FindComponent<PvpControlUILayer>();
    for (const char* card : {"attack 10021", "skill 10022", "item 3001"}) Give(card);
    PVP::Stage::Cards().PlaySortCardAnim(TeamType::My, false, nullptr);
    Turn("10001");
  }
  // The battle is referenced and not owned, so it does not vanish with the fixture and has to be
  // emptied here.
  ~Acting() override { battle.ClearAllBattle(); }

  // Takes words such as "skill 10022": the uid up to the blank, then the card's id; stoi skips the
  // blank itself. Ids above 10000 belong to hero 1002 and get his cell, while 3001 stays without
  // an owner. The uid attack makes a card that costs nothing, any other uid one that costs 2.
  void Give(const std::string& words) {
    Protocol::BCard record;
    record.set_uid(words.substr(0, words.find(' ')));
    record.set_cardid(std::stoi(words.substr(words.find(' '))));
    record.set_cellid(record.cardid() > 10000 ? "10001_1002" : "");
    record.set_mp(record.uid() == "attack" ? 0 : 2);
    record.set_ty(1);
    Singleton<PvpNCardController>::Ref().CreateCardView(cards.AddCard(record, TeamType::My), TeamType::My);
  }
  void Turn(const std::string& team) {
    battle.SetCurrentTeamID(team);
    MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
    // Ninety frames are a second and a half, enough for the announcement of the turn to pass and
    // for the button to answer again.
    Step(90);
  }

  /// As when he draws with a full hand.
  void BeginTurnAndLoseCard(const std::string& team, TeamType side) {
    battle.SetCurrentTeamID(team);
    MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
    Protocol::BCard lost;
    lost.set_uid("lost" + team);
    lost.set_cardid(3001);
    lost.set_ty(static_cast<int>(PVP::CardEventType::CardOverflow));
    PvpNCardController& player = Singleton<PvpNCardController>::Ref();
    // The card goes into the cache first and is played from there. No frame is stepped here, so
    // the caller can watch from the first one how the lost card and the announcement follow each
    // other.
    player.AddCard2Cache({lost}, "", side);
    player.PlayCard();
  }
  bool IsAnnounced() const { return world.FindComponent<UIBattleTurnStart>() != nullptr; }

  /// One of three cards.
  void Offer() {
    Protocol::ShowChooseCardEvent offer;
    offer.set_teamid("10001");
    offer.set_ty(1);
    for (const char* uid : {"one", "two", "three"}) {
      Protocol::BCard& card = *offer.add_cards();
      card.set_uid(uid);
      card.set_cardid(10021);
      card.set_cellid("10001_1002");
    }
    // The controller takes its events packed, and in two steps: they are put into its cache and
    // then played from it. The sixty frames let the offered cards arrive before a test touches
    // them.
    google::protobuf::Any event;
    event.PackFrom(offer);
    auto& choice = Singleton<PvpChooseCardController>::Ref();
    choice.AddChooseCardEventCache(event);
    choice.PlayChooseCardEvent();
    Step(60);
  }

  CardPtr Card(const char* uid) { return cards.GetCard(TeamType::My, uid); }
  // A card counts when it is in the model's list and also has an active view. One that has been
  // taken out of sight to wait for its target therefore reads as not in the hand.
  bool InHand(const char* uid) {
    for (const CardPtr& card : cards.GetCards(TeamType::My))
      if (card->Id == uid) return card->CardView && card->CardView->Object().Active();
    return false;
  }

  // The camera counts y from the bottom, the finger from the top of a design 720 high: 620 on the
  // screen becomes 100 here.
  static engine::Vec2 OnDesign(engine::Vec3 on_screen) { return {on_screen.x, 720 - on_screen.y}; }
  // With y running downwards, taking 70 away moves the point up. The card must have a view, as it
  // is used without a check.
  engine::Vec2 PlaceOf(const char* uid) {
    // Its upper part: the lower one hides below the edge of the screen.
    return OnDesign(engine::Camera::Main()->WorldToScreen(Card(uid)->CardView->Object().Position())) -
           engine::Vec2(0, 70);
  }
  // The point lies one unit above the hero's position and is seen through the scene's camera, not
  // through the main one that shows the cards.
  engine::Vec2 PlaceOf(const char* team, int hero) {
    const PVP::RolePtr role = battle.GetRole(std::string(team) + "_" + std::to_string(hero));
    const auto* camera = world.Find("SceneCamera")->Get<engine::Camera>();
    return OnDesign(camera->WorldToScreen(role->heroPos->Object().Position() + engine::Vec3(0, 1, 0)));
  }
  // Hovers, presses, moves in even steps with a frame after each, and lets go. Eight steps cover
  // an eighth of the way per frame; with one step the whole way lies between two frames.
  void Drag(const char* uid, engine::Vec2 to, int steps = 8) {
    const engine::Vec2 from = PlaceOf(uid);
    engine::Input& finger = engine::Input::Get();
    finger.Move(from);
    Step(2);
    finger.Press(from);
    Step(2);
    for (int i = 1; i <= steps; ++i) {
      finger.Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
      Step();
    }
    finger.Release(to);
    Step(2);
  }
  static bool IsOpen(const LayerType& type) { return LayerManager::IsOpen(type); }

  // A design point well above the hand: a card that is let go here counts as played.
  static constexpr engine::Vec2 kStage{780, 300};
  // Members are set up before the constructor's body runs, so the live stage is already in place
  // when the scene is loaded there.
  PVP::OnStage<PVP::SceneStage> scene{std::make_unique<LiveScene>()};
  PvpControlUILayer* screen = nullptr;
  PvpCardController& input = Hand();
};

TEST_F(Acting, CardsAskForTheirTarget) {
  Drag("attack", kStage);
  EXPECT_TRUE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
  EXPECT_EQ(PvpDirectivitySkillModel::GetSelectTargets().size(), 4u) << "the rival's heroes";
  EXPECT_FALSE(InHand("attack"));

  Tap(PlaceOf("10001", 1001));  // not among them
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer)) << "a tap elsewhere takes it back";
  EXPECT_TRUE(InHand("attack"));
  EXPECT_FALSE(input.CheckLockCardTouch());

  // The card needs time to travel back before PlaceOf can find it at rest in the hand.
  Step(60);
  Drag("attack", kStage);
  int taken_back = 0;
  // Added after the first card has gone home, so that its cancelling is not counted and zero
  // speaks for the second play alone.
  MessageCenter::AddMsgListener(PVP::CardEvent::CancelDirectivityCardEvent,
                                MessageHandler([&](engine::Args) { ++taken_back; }));
  Tap(PlaceOf("101", 1006));
  EXPECT_EQ(taken_back, 0) << "neither the player nor his rival is told that it went home";
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 2u) << "on its way to the server";
  EXPECT_TRUE(input.CheckLockCardTouch()) << "until the server has answered";
  ASSERT_TRUE(cards.GiveBack()) << "the server refuses it";
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 3u);
}

TEST_F(Acting, APullThatIsOverInAFrameCounts) {
  Drag("attack", kStage, 1);
  EXPECT_TRUE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
}

TEST_F(Acting, ACardThatIsPulledDownOutOfTheWindowStaysInTheHand) {
  engine::Input& finger = engine::Input::Get();
  finger.Press(PlaceOf("attack"));
  Step(2);
  finger.Move(kStage);
  Step(2);
  // Without this the test would also pass if the card had never been picked up.
  ASSERT_EQ(cards.CurDragState, PVP::DragState::Draging);
  // The design ends at y 720, so 760 lies below the window's lower edge.
  finger.Move({780, 760});
  Step(2);
  finger.Release({780, 760});
  Step(2);
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
  EXPECT_TRUE(InHand("attack"));
}

TEST_F(Acting, ASecondFingerOpensNoSheetWhileTheFirstHoldsACard) {
  engine::Input& fingers = engine::Input::Get();
  const engine::Vec2 hero = PlaceOf("10001", 1001);
  fingers.Press(PlaceOf("attack"), 1);
  Step(2);
  // The same tap is made twice. In the first round finger 1 still holds the card and no sheet may
  // open; in the second it has let go, and the sheet has to open, which shows that the tap does
  // hit the hero.
  for (const bool holds : {true, false}) {
    fingers.Press(hero, 2);
    Step(2);
    fingers.Release(hero, 2);
    Step(2);
    EXPECT_EQ(IsOpen(LayerType::UIBattleRoleInfoTips), !holds);
    fingers.Release(PlaceOf("attack"), 1);
    Step(60);
  }
}

TEST_F(Acting, AHerosHealthBarCountsAsTheHero) {
  Drag("attack", kStage);
  const engine::Object& bar = *battle.GetRole("101_1006")->heroPos->heroBar->BarTarget;
  // The bar lies on a canvas, so its centre is turned into a screen point by the camera that sees
  // this canvas and not by the scene's.
  const engine::Camera* camera = bar.GetAbove<engine::Canvas>()->SeenBy();
  Tap(OnDesign(camera->WorldToScreen(bar.LocalToWorld({bar.LocalRect().Center(), 0}))));
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 2u) << "on its way to the server";
}

/// It costs five rounds' anger: a tap beside those whom it means must not cast it.
TEST_F(Acting, ASuperSkillForAWholeSideIsCastThereAndPutBackElsewhere) {
  int asked = 0;
  engine::Object::Create("StartUp").Add<DoOnMainThread>();
  DoOnMainThread::OpenLoadingIcon = [&](float, int) { ++asked; };  // whatever is asked of the server
  // Seven more cards make ten with the three from the fixture, so the places are also tried
  // against a full and wide hand.
  for (int i = 4; i <= 10; ++i) Give(fmt::format("card{} 10022", i));
  world.Find("Sway")->Get<engine::Animator>()->SetEnabled(false);  // every place stays where it is
  // A point to tap and the side it stands for. Where whose is empty it equals neither side, so a
  // tap there is expected to put the skill back.
  struct Place {
    std::string name;
    std::optional<TeamType> whose;
    engine::Vec2 point;
  };
  // The shapes go from 2.4 to 1 down to 4 to 3. The layout moves with the shape, so the places are
  // gathered anew for each size after it has settled.
  for (const engine::Vec2& size :
       std::vector<engine::Vec2>{{1560, 650}, {1560, 720}, {1280, 720}, {1560, 1170}}) {
    engine::SetScreenSize(size);
    Step(90);
    std::vector<Place> places{{"the floor", {}, size / 2.f}};
    // Adds four points just inside the corners of an area, at 4 and 96 percent of its width and
    // height, because mistakes in hit areas show at the edges first. An area from 0 to 100 gives 4
    // and 96. The result is in screen pixels with y counted from the top.
    const auto add = [&](const std::string& name, std::optional<TeamType> whose, const engine::Object& object,
                         const engine::Camera& camera, engine::Rect area) {
      for (const float x : {0.04f, 0.96f})
        for (const float y : {0.04f, 0.96f}) {
          const engine::Vec3 corner(area.min + area.size * engine::Vec2(x, y), 0);
          const engine::Vec3 on_screen = camera.WorldToScreen(object.LocalToWorld(corner));
          places.push_back({name, whose, {on_screen.x, size.y - on_screen.y}});
        }
    };
    for (const PVP::RolePtr& hero : battle.GetAllRoles()) {
      const TeamType side = battle.IsMyTeam(hero->TeamId) ? TeamType::My : TeamType::Other;
      // The box is reduced to its x and y. Its lower corner is the centre less half the size: a
      // centre at 1 and a size of 2 reach from 0 to 2.
      const engine::HitBox& figure = *hero->heroPos->heroCollider;
      add(hero->CellId, side, figure.Object(), *world.Find("SceneCamera")->Get<engine::Camera>(),
          {engine::Vec2(figure.center - figure.size / 2.f), engine::Vec2(figure.size)});
      const engine::Object& bar = *hero->heroPos->heroBar->BarTarget;
      add("bar of " + hero->CellId, side, bar, *bar.GetAbove<engine::Canvas>()->SeenBy(), bar.LocalRect());
    }
    const engine::Object& button = battle.GetMyTeam()->Roles[1]->heroPos->heroBar->superSkillTap->Button();
    add("the button itself", {}, button, *button.GetAbove<engine::Canvas>()->SeenBy(), button.LocalRect());
    std::vector<const engine::Object*> widgets{Find("btnTurn")};
    for (const CardPtr& card : cards.GetCards(TeamType::My))
      widgets.push_back(card->CardView->Object().FindBelow("Touch"));
    for (const engine::Object* widget : widgets)
      add(widget->Name(), {}, *widget, *engine::Camera::Main(), widget->LocalRect());

    const PVP::RolePtr hero = battle.GetMyTeam()->Roles[1];
    // The two kinds that aim at rivals share their words and their side and differ in the ring
    // that is lit. The third aims at the player's own team.
    for (const auto& [kind, whom, words, ring] :
         {std::tuple(PVP::CardType::OtherAll, TeamType::Other, "battle_target_enemies", "OtherAllTargetAnim"),
          std::tuple(PVP::CardType::OtherRandom, TeamType::Other, "battle_target_enemies",
                     "OtherRandomTargetAnim"),
          std::tuple(PVP::CardType::MyAll, TeamType::My, "battle_target_team", "MyAllTargetAnim")}) {
      hero->SuperSkillData->SuperSkillCardType = hero->SuperSkillData->CardData->Type = kind;
      // Start() sets the maximum to 100, so this fills the anger. It is filled again for each
      // kind, and the refresh lets the buttons take note of it.
      hero->Anger = 100;
      SuperSkillTap::RefreshTurnOfAll();
      Step(2);
      for (const Place& place : places) {
        if (place.point.y >= size.y) continue;  // the foot of a card
        SCOPED_TRACE(
            fmt::format("{}, {} {} of {} {}", place.name, place.point.x, place.point.y, size.x, size.y));
        PvpRoleClick::OnClickSuperSkill(hero);
        Step(2);
        ASSERT_TRUE(IsOpen(LayerType::UIBattleSuperSkillDialogLayer));
        EXPECT_EQ(Find("TextWhom")->Get<engine::Text>()->text, LanguageMgr::LanguageUI(words));
        const engine::Object* lit = world.Find(ring);
        EXPECT_TRUE(lit && lit->Layer() == engine::RenderLayer("SelectTarget")) << "above the dark";
        asked = 0;
        // The places are in pixels while Tap expects design units, hence the division.
        Tap(place.point / engine::DesignScale());
        // One request is expected on the side that is meant and none elsewhere. The bar of the
        // casting hero is an exception: a tap there puts the skill back even when his own team is
        // meant.
        EXPECT_EQ(asked, place.whose == whom && place.name != "bar of " + hero->CellId);
        EXPECT_FALSE(IsOpen(LayerType::UIBattleSuperSkillDialogLayer));
        // No answer will come to end the request, so its traces and the locks are removed by hand
        // before the next place is tried.
        DoOnMainThread::ClearNetWorkInfo();
        input.UnLockAll();
        Step(2);
      }
    }
  }
}

TEST_F(Acting, BackTakesBackASuperSkillAndOnlyThat) {
  engine::Object::Create("Keys").Add<InputKeyMgr>();
  const PVP::RolePtr hero = battle.GetMyTeam()->Roles[1];
  hero->Anger = 100;
  SuperSkillTap::RefreshTurnOfAll();
  Step(2);
  // Kept for comparison, since the same intent has to be on top afterwards. If Back went one layer
  // too far, the battle's own screen would be gone.
  const IntentPtr battle_screen = LayerManager::GetCurLayerIntent();
  PvpRoleClick::OnClickSuperSkill(hero);
  Step(30);
  ASSERT_TRUE(IsOpen(LayerType::UIBattleSuperSkillDialogLayer));
  engine::Input::Get().Tap(engine::Key::Back);
  Step(30);
  EXPECT_EQ(LayerManager::GetCurLayerIntent(), battle_screen);
  EXPECT_FALSE(PvpRoleClick::HasSelectSuperSkill());
}

TEST_F(Acting, PlaysTheCardThatTheFingerHasReached) {
  battle.GetMyTeam()->Mananow = battle.GetMyTeam()->ClientMananow = 9;
  const engine::Vec2 from = PlaceOf("attack"), to = PlaceOf("skill");
  // The second round repeats everything with another pointer, so nothing may rely on the finger
  // being number 0.
  for (const int pointer : {0, 1}) {
    engine::Input& hand = engine::Input::Get();
    hand.Move(from, pointer);
    Step(2);
    hand.Press(from, pointer);
    Step(2);
    for (int i = 1; i <= 8; ++i) {  // along the hand, over its neighbours
      hand.Move(from + (to - from) * (i / 8.f), pointer);
      // Two frames at each point give the card under the finger time to become the selected one
      // before the finger goes on.
      Step(2);
    }
    // From here the finger leaves the hand upwards. The card it reached last has to stay selected,
    // not the one on which it was pressed.
    for (int i = 1; i <= 8; ++i) {
      hand.Move(to + (kStage - to) * (i / 8.f), pointer);
      Step();
    }
    EXPECT_EQ(cards.SelectCard->Id, "skill");
    hand.Release(kStage, pointer);
    Step(2);
    // Cancelling sends the card home, so the next pointer starts with the same hand.
    MessageCenter::DispatchMessage(PVP::CardEvent::CancelDirectivityCardEvent);
    Step(60);
  }
}

TEST_F(Acting, ACardThatWaitsForItsTargetMayBecomeAnother) {
  Drag("attack", kStage);
  Protocol::BCard record;
  // The uid is that of the waiting card while the card's id and its owner change. The question
  // about the old card's target therefore has to close.
  record.set_uid("attack");
  record.set_cardid(10011);
  record.set_cellid("10001_1001");
  record.set_ty(1);
  PVP::Stage::Cards().PlayReplaceCardAnim(cards.ReplaceCard(record, TeamType::My), TeamType::My, nullptr);
  Step();
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
  EXPECT_TRUE(InHand("attack")) << "the player sees what it is now";
  EXPECT_FALSE(input.CheckLockCardTouch());
}

TEST_F(Acting, WhatCannotBePlayedStaysInTheHand) {
  // Both counts are lowered together, so the skill is too dear by whichever of them is asked.
  battle.GetMyTeam()->Mananow = battle.GetMyTeam()->ClientMananow = 1;
  Drag("skill", kStage);
  EXPECT_TRUE(InHand("skill")) << "costs 2";
  EXPECT_EQ(cards.GetCards(TeamType::My).size(), 3u);
  EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));

  Drag("attack", PlaceOf("attack") + engine::Vec2(0, -20));  // let go over the hand
  EXPECT_TRUE(InHand("attack"));

  Turn("101");
  Drag("attack", kStage);
  EXPECT_TRUE(InHand("attack")) << "it is not his turn";
  EXPECT_FALSE(cards.UseDirectivityCard);
}

TEST_F(Acting, TheTurnEndsOnce) {
  int ends = 0;
  MessageCenter::AddMsgListener(PvpSceneController::ClickEndTurnEvent,
                                MessageHandler([&](engine::Args) { ++ends; }));
  Turn("101");
  Tap("btnTurn");
  EXPECT_EQ(ends, 0) << "not his to end";
  Turn("10001");
  EXPECT_TRUE(screen->IsUIInControl);
  Tap("btnTurn");
  // The first tap has already taken control from the screen, so this one must not send a second
  // end.
  Tap("btnTurn");
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(screen->IsUIInControl);
  Drag("attack", kStage);
  EXPECT_TRUE(InHand("attack")) << "the turn is over";
}

/// Lit means that a press ends the turn, and only then does it glow.
TEST_F(Acting, TheTurnButtonIsGreyUntilACardIsChosen) {
  auto& choice = Singleton<PvpChooseCardController>::Ref();
  const auto expect = [](bool lit, const char* when) {
    EXPECT_EQ(Find("btnTurn")->Get<engine::Button>()->interactable, lit) << when;
    EXPECT_EQ(Find("Fx_CountDownEffect")->Active(), lit) << when;
  };
  // Claims that nothing can be played any more. It is sent again after a change to see whether it
  // lights a button that ought to stay grey.
  const auto nothing_left = [] {
    MessageCenter::DispatchMessage(PVP::CardEvent::EnableSkillActionEvent, false);
  };
  nothing_left();
  expect(true, "nothing else is left to do");
  Offer();
  expect(false, "he must choose");
  nothing_left();
  expect(false, "though nothing can be played");
  choice.ChooseOneCard(cards.GetChooseCard(TeamType::My)->cards.front());
  expect(true, "he has chosen");

  // The first choice was made by the player. This one is settled by an event and the third offer
  // is simply cleared; after each of them the button has to come back.
  Offer();
  Protocol::ShowChooseOneEvent taken;
  taken.set_teamid("10001");
  taken.add_cards()->set_uid("two");
  google::protobuf::Any event;
  event.PackFrom(taken);
  choice.AddChooseCardEventCache(event);
  choice.PlayChooseCardEvent();
  Step(60);
  expect(true, "the server has chosen for him");

  Offer();
  cards.ClearAllChooseCard();
  expect(true, "the offer is gone");

  Turn("101");
  nothing_left();
  expect(false, "it is not his turn");
  // Set before the turn begins, so that the turn belongs to his team and is still not his to end.
  battle.IsWatch = true;
  Turn("10001");
  MessageCenter::DispatchMessage(PvpSceneController::TurnGoesOnEvent);
  nothing_left();
  expect(false, "he only watches");
  battle.IsWatch = false;
}

TEST_F(Acting, ACardThatWaitsForItsTargetGoesHomeWhenOthersAreOffered) {
  Drag("attack", kStage);
  ASSERT_TRUE(cards.UseDirectivityCard);
  Offer();
  EXPECT_FALSE(cards.UseDirectivityCard);
  EXPECT_TRUE(InHand("attack"));
  const CardPtr offered = cards.GetChooseCard(TeamType::My)->cards.front();
  // The tap has to reach the offered card itself, which it could not if the question about the
  // waiting card still lay above it.
  Tap(OnDesign(engine::Camera::Main()->WorldToScreen(offered->CardView->Object().Position())));
  Step(60);
  EXPECT_FALSE(cards.GetChooseCard(TeamType::My)) << "he can choose";
}

TEST_F(Acting, ACardThatIsHeldWhileOthersAreOfferedGoesHome) {
  engine::Input& finger = engine::Input::Get();
  finger.Press(PlaceOf("attack"));
  Step(2);
  for (const float way : {0.3f, 0.6f, 1.0f}) {
    // A weighted mean of the card's place and the stage: at 0.3 it is seven tenths of the first
    // and three tenths of the second. The place is asked for again at each step, so its share
    // follows the card.
    finger.Move(PlaceOf("attack") * (1 - way) + kStage * way);
    Step(2);
  }
  ASSERT_EQ(cards.CurDragState, PVP::DragState::Draging);
  // The offer comes while the finger is still down, and the release on the stage follows it. That
  // release must no longer count as playing the card.
  Offer();
  finger.Release(kStage);
  Step(30);
  EXPECT_FALSE(cards.UseDirectivityCard) << "its question would lie over the offer";
  EXPECT_TRUE(InHand("attack"));
}

TEST_F(Acting, ATurnThatWasEndedBeforeACardOfferedAChoiceGoesOn) {
  Tap("btnTurn");
  ASSERT_FALSE(screen->IsUIInControl);
  Offer();
  auto& choice = Singleton<PvpChooseCardController>::Ref();
  choice.ChooseOneCard(cards.GetChooseCard(TeamType::My)->cards.front());
  Step(60);
  EXPECT_TRUE(battle.CheckTurnMe());
  Drag("attack", kStage);
  EXPECT_TRUE(cards.UseDirectivityCard) << "he may still play";
  // Closes the question without a target, so that nothing lies over the button when it is tapped.
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);
  Step(30);
  Tap("btnTurn");
  EXPECT_FALSE(screen->IsUIInControl) << "and end it in earnest";
}

TEST_F(Acting, ATurnWhoseTimeRanOutDuringAChoiceGoesOnWhenItGetsMore) {
  Offer();
  MessageCenter::DispatchMessage(PVP::RoleEvent::TimeOut);
  Singleton<PvpChooseCardController>::Ref().ChooseOneCard(cards.GetChooseCard(TeamType::My)->cards.front());
  Step(60);
  // Ten seconds from now, in whole seconds of server time. The model keeps the new end and the
  // message tells the listeners, so both have to get the same value.
  const int end = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 10;
  battle.SetRoundTimeOut("10001", end);
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimer, "10001", end);
  Drag("attack", kStage);
  EXPECT_TRUE(cards.UseDirectivityCard) << "he may play";
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);
  Step(30);
  Tap("btnTurn");
  EXPECT_FALSE(battle.CheckTurnMe()) << "and end his turn";
}

TEST_F(Acting, NumbersJumpOverTheHandButNeverOverAQuestion) {
  // The camera with the greater depth is drawn later and therefore on top. The numbers begin above
  // the widgets and have to drop below them once the question about leaving is open.
  const engine::Camera *numbers = StageView::NumbersCamera(), *widgets = StageView::UiCamera();
  ASSERT_TRUE(numbers && widgets);
  EXPECT_GT(numbers->depth, widgets->depth);
  Singleton<DebugController>::Ref().OnClickExit();
  Step(2);
  EXPECT_LT(numbers->depth, widgets->depth);
}

TEST_F(Acting, CardsThatAreOfferedCloseWhatHeReads) {
  const IntentPtr battle_screen = LayerManager::GetCurLayerIntent();
  for (const PVP::Screen offer : {PVP::Screen::InitCard, PVP::Screen::ChooseCard}) {
    // Two things are opened, a hero's sheet and the question about leaving. An offer that closed
    // just the topmost of them would leave the other above the battle's screen.
    world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetMyTeam()->Roles[0]);
    Singleton<DebugController>::Ref().OnClickExit();
    PVP::Stage::Screens().Show(offer);
    PVP::Stage::Screens().Close(offer, true);
    EXPECT_EQ(LayerManager::GetCurLayerIntent(), battle_screen);
  }
}

TEST_F(Acting, WhatWasSaidAboutALastTurnEndsWithIt) {
  Turn("101");
  ToastManage::MakeUIText("It's not your turn");
  Step(2);
  ASSERT_TRUE(world.FindComponent<GameManaTips>());
  Turn("10001");
  EXPECT_FALSE(world.FindComponent<GameManaTips>());
}

TEST_F(Acting, AHerosSheetIsReadInPeaceUntilTheNextTouch) {
  world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetMyTeam()->Roles[0]);
  Turn("101");
  Protocol::BCard record;
  record.set_uid("theirs");
  record.set_cardid(10051);
  const CardPtr card = cards.AddCard(record, TeamType::Other);
  PVP::Stage::Cards().CreateCardView(card, TeamType::Other);
  PVP::Stage::Cards().PlayFlopCardAnim(card, TeamType::Other, nullptr);
  Step(2);
  ASSERT_TRUE(IsOpen(LayerType::UIBattleRoleInfoTips));
  // Gives the sorting order of the canvas on which an object lies; the greater one is drawn over
  // the other.
  const auto order = [](const engine::Object& object) { return object.GetAbove<engine::Canvas>()->Order(); };
  EXPECT_GT(order(card->CardView->Object()), order(*Find("TipsRoot"))) << "what the rival plays is seen";
  Turn("10001");
  EXPECT_TRUE(IsOpen(LayerType::UIBattleRoleInfoTips));
  Tap({780, 60});
  EXPECT_FALSE(IsOpen(LayerType::UIBattleRoleInfoTips));
}

TEST_F(Acting, AHerosSheetIsWrittenAnewWhereItIsReadAndUnderTheFinger) {
  const PVP::RolePtr hero = battle.GetMyTeam()->Roles[0];
  world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(hero);
  Step(2);
  // The middle of the sheet's upper edge, taken as its position plus half its height. The sheet
  // may grow but this edge has to stay: if it gets 40 higher, its position must drop by 20.
  const auto place = [] {
    const engine::Object& sheet = *Find("TipsRoot");
    return engine::Vec2(sheet.LocalPosition()) + engine::Vec2(0, sheet.Size().y / 2);
  };
  const engine::Vec2 before = place();
  const float size = Find("TipsRoot")->Size().y;
  // The finger stays down while the effects arrive and is lifted at the end, so the sheet is
  // rewritten in the middle of a touch, and the release still has to close it.
  engine::Input::Get().Press({780, 60});
  Step(2);
  // Two lines at the same height would fall together in the set, so a size of 2 shows that they do
  // not lie on each other.
  std::set<float> lines;
  for (const int id : {502, 515}) {  // Stage Fright, Head Down
    PVP::StateEventInfo event;
    event.defender = hero;
    event.OwnerId = hero->CellId;
    event.StateUId = std::to_string(id);
    event.StateCfgId = id;
    event.stackNum = 1;
    event.Play();
  }
  Step(2);
  for (const RoleBuffItem* line : Find("PanelBuffs")->GetAllBelow<RoleBuffItem>())
    lines.insert(line->Object().LocalPosition().y);
  EXPECT_EQ(lines.size(), 2u) << "each has its own";
  EXPECT_GT(Find("TipsRoot")->Size().y, size);
  EXPECT_EQ(place(), before);
  engine::Input::Get().Release({780, 60});
  Step(2);
  EXPECT_FALSE(IsOpen(LayerType::UIBattleRoleInfoTips));
}

TEST_F(Acting, AnyTouchClosesAHerosSheetAndNothingElseIsDoneButACardPulled) {
  const auto place = [this](const char* part) {
    return OnDesign(engine::Camera::Main()->WorldToScreen(Find(part)->Position()));
  };
  const auto open = [&] {
    world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetMyTeam()->Roles[0]);
    Step(60);
  };
  // Neither the sheet nor an icon on it keeps a tap for itself.
  for (const char* part : {"TipsRoot", "SuperSkillIcon"}) {
    open();
    Tap(place(part));
    EXPECT_FALSE(IsOpen(LayerType::UIBattleRoleInfoTips)) << part;
  }
  open();
  Drag("item", place("TipsRoot"));
  EXPECT_FALSE(IsOpen(LayerType::UIBattleRoleInfoTips)) << "a card was pulled over it";
  EXPECT_FALSE(InHand("item"));
  // Brings the card home and frees the hand, so that the emojis are tried from a clean start.
  MessageCenter::DispatchMessage(PVP::CardEvent::CancelDirectivityCardEvent);
  input.UnLockAll();
  Step(60);
  world.FindComponent<UIBattleEmojiView>()->OnEmojiClicked();
  Step(60);
  Drag("attack", kStage);
  EXPECT_FALSE(Find("EmojiMask")->Active());
  EXPECT_FALSE(InHand("attack")) << "nor do the emojis keep it";
}

TEST_F(Acting, ATurnIsAnnouncedOnceLostCardsWereRead) {
  PvpNCardController& player = Singleton<PvpNCardController>::Ref();
  player.Start();
  for (const auto& [team, side] : {std::pair("101", TeamType::Other), std::pair("10001", TeamType::My)}) {
    BeginTurnAndLoseCard(team, side);
    // The object's name is made from the card's uid: lost101 is found as card_lost101.
    const auto lies = [&] { return world.Find(std::string("card_lost") + team) != nullptr; };
    // The limit of 100 frames keeps a card that never finishes from holding the test forever. In
    // each frame before that the card must be lying there and the announcement must be absent.
    for (int frames = 0; player.IsCardPlaying() && frames < 100; ++frames) {
      EXPECT_TRUE(lies() && !IsAnnounced()) << team << " " << frames;
      Step();
    }
    Step(5);
    EXPECT_TRUE(IsAnnounced()) << team;
    // While the announcement stands the button is dead, even in his own turn. Once it has gone,
    // the side decides.
    EXPECT_FALSE(Find("btnTurn")->Get<engine::Button>()->interactable);
    Step(90);
    EXPECT_FALSE(IsAnnounced());
    EXPECT_EQ(Find("btnTurn")->Get<engine::Button>()->interactable, side == TeamType::My);
  }
}

TEST_F(Acting, AShortTurnIsNotAnnouncedOnceItIsOver) {
  PvpNCardController& player = Singleton<PvpNCardController>::Ref();
  player.Start();
  BeginTurnAndLoseCard("101", TeamType::Other);
  for (int frames = 0; !IsAnnounced() && frames < 100; ++frames) Step();
  Step(5);
  ASSERT_TRUE(IsAnnounced());
  // The next turn begins while the rival's announcement is still up. That one has to go at once
  // and must not lie over the card that is lost now.
  BeginTurnAndLoseCard("10001", TeamType::My);
  for (int frames = 0; player.IsCardPlaying() && frames < 100; ++frames) {
    EXPECT_FALSE(IsAnnounced()) << "over the lost card " << frames;
    Step();
  }
  Step(5);
  EXPECT_TRUE(IsAnnounced());
  // Waits for the announcement to end, then watches another second for a repeat.
  for (int frames = 0; IsAnnounced() && frames < 100; ++frames) Step();
  for (int frames = 0; frames < 60; ++frames) {
    EXPECT_FALSE(IsAnnounced()) << "again " << frames;
    Step();
  }
}

TEST_F(Acting, EachEffectStandsOnceInTheirListAlsoAfterALostLine) {
  // Puts the effect straight into the hero's list without an event.
  const auto suffer = [&](int id) {
    auto state = std::make_shared<PVP::State>();
    state->StateCfgId = id;
    battle.GetMyTeam()->Roles[0]->Buffs.push_back(state);
  };
  for (const int id : {516, 515, 511}) suffer(id);
  Singleton<PvpSceneController>::Ref().ShowBattleStatusHelpLayer();
  Step(30);
  // The hero with the three effects goes with the old battle. The list is still open and has to be
  // filled again from the new one.
  battle.ClearAllBattle();
  battle.Init(Start());
  MessageCenter::DispatchMessage(BattleReconnectController::RebuiltEvent);
  auto& list = *Find("ScrollView")->Get<engine::ListView>();
  for (int row = 0; row < list.Count(); ++row) {
    list.MoveToItem(row);
    Step(2);
    std::set<std::string> names;
    // insert reports false for a name that is already in the set, which is how a doubled effect
    // would show. The set starts empty for each row, so the names are compared among the items
    // that exist at that place in the list.
    for (const auto* effect : list.Object().GetAllBelow<UIBattleStatusHelpItem>())
      EXPECT_TRUE(names.insert(effect->Object().FindBelow("TextName")->Get<engine::Text>()->text).second);
  }
}

TEST_F(Acting, ABlockedSuperSkillShakesItsHead) {
  const PVP::RolePtr hero = battle.GetMyTeam()->Roles[0];
  auto state = std::make_shared<PVP::State>();
  state->Seqtypes = {std::string(PVP::StateType::NoSuperSkill)};
  state->Seqvalues = {1};
  hero->Buffs.push_back(state);
  HeroBar& bar = *hero->heroPos->heroBar;
  // Being active is not enough, because the lock can also fade: at half opacity or less it counts
  // as unseen.
  const auto is_seen = [&] {
    const engine::Object& lock = *bar.Object().FindBelow("Lock");
    return lock.Active() && lock.Get<engine::Image>()->color.a > 0.5f;
  };
  EXPECT_FALSE(is_seen());
  // The second tap shows that the shake can start afresh. The lock is looked for after 12 frames,
  // a fifth of a second, and must have gone a second later.
  for (int tap = 1; tap <= 2; ++tap) {
    bar.superSkillTap->OnClickSuperSkill();
    Step(12);
    EXPECT_TRUE(is_seen()) << tap;
    Step(60);
    EXPECT_FALSE(is_seen()) << tap;
  }
}

TEST_F(Acting, AHeroWearsHisCostumeOnHisSheet) {
  const PVP::RolePtr hero = battle.GetMyTeam()->Roles[0];
  hero->SkinID = 10011;
  hero->TalentID = 10012;  // brings a card of its own
  world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(hero);
  // The pictures follow the costume 10011, although the talent is set to 10012.
  EXPECT_EQ(Find("SuperSkillIcon")->FindBelow("ImgIcon")->Get<engine::Image>()->sprite,
            engine::FindSprite("Skill_10011_3"));
  EXPECT_EQ(Find("TalentIcon")->Get<engine::Image>()->sprite, engine::FindSprite("Skill_10011_4"));
}

TEST_F(Acting, WhatDoesNotFitAHerosSheetStandsBesideIt) {
  const PVP::RolePtr hero = battle.GetMyTeam()->Roles[0];
  // The rounds build on each other: the first adds nothing, the second two effects, and the third
  // ten more, starting again at the top of the ids.
  for (const size_t effects : {0, 2, 12}) {
    for (const int id : {501, 502, 504, 505, 508, 509, 515, 516, 503, 506, 507, 511}) {
      if (hero->Buffs.size() == effects) break;
      auto state = std::make_shared<PVP::State>();
      state->StateCfgId = id;
      state->NowStack = 1;
      hero->Buffs.push_back(state);
    }
    world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(hero);
    Step(2);
    const engine::Object& sheet = *Find("TipsRoot");
    // Without effects the sheet stands 50 higher. Its height may reach 710, just within the
    // design's 720, and what does not fit goes to the panel at its left.
    EXPECT_EQ(sheet.LocalPosition().y, effects ? 0 : 50);
    EXPECT_LE(sheet.Size().y, 710);
    EXPECT_EQ(Find("PanelLeftMoreBuffs")->Active(), effects == 12) << effects;
    Tap({780, 60});
    Step(30);
  }
}

TEST_F(Acting, WhoDoesNothingInHisTurnIsNoticedOnceAfterSixSeconds) {
  int noticed = 0;
  const MessageHandler notice =
      MessageCenter::AddMsgListener(PVP::RoleEvent::BattleIdleEvent, [&](engine::Args) { ++noticed; });
  const auto rest = [this](float seconds) { Step(static_cast<int>(seconds * 60)); };
  for (const char* team : {"10001", "101"}) {
    battle.BattleIdleTime = 0;
    Turn(team);
    // Turn() has itself let ninety frames pass, so the idle time is set back once more, together
    // with the count.
    noticed = battle.BattleIdleTime = 0;
    rest(4);
    EXPECT_EQ(noticed, 0) << team;
    // Fourteen seconds have now passed in all, more than twice the six, so a notice that repeated
    // itself would have been counted twice. For the rival's turn none is expected.
    rest(10);
    EXPECT_EQ(noticed, team == std::string("10001")) << team;
  }
  MessageCenter::RemoveMsgListener(PVP::RoleEvent::BattleIdleEvent, notice);
}

TEST_F(Acting, StatesWithoutAnIconStillChangeTheBar) {
  PVP::StateEventInfo event;
  event.defender = battle.GetRole("10001_1001");
  event.OwnerId = event.defender->CellId;
  event.StateUId = "talent";
  event.StateCfgId = 10111;
  event.stackNum = 1;
  event.Seqtypes = {"LE4"};
  // The hero has 30 of 30. The state raises the maximum by 30 and leaves his health as it is, so
  // the bar shrinks to half.
  event.Seqvalues = {30};
  const engine::Object& health = *event.defender->heroPos->heroBar->Object().FindBelow("HpBar");
  const float full = health.Size().x;
  event.Play();
  Step(60);
  EXPECT_FLOAT_EQ(health.Size().x, full / 2) << "30 of 60";
}

TEST_F(Acting, NewcomersAreToldOnceThatCardsCanBeSwapped) {
  auto& opening = Singleton<PvpInitCardController>::Ref();
  cards.InitCards[TeamType::My].emplace_back().set_ty(static_cast<int>(PVP::CardEventType::InitCardBegin));
  // The swap ends in this very second, so there is no time for the lesson. Twenty seconds are
  // added further down, and the lesson then has to appear, which shows that the first try was not
  // counted as told.
  cards.InitEndTime = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  opening.ShowMaskDialog();
  Step(2);
  EXPECT_FALSE(IsOpen(LayerType::UI_Tutorial_Prefab)) << "not where there is no time for it";
  opening.CloseMaskDialog();
  Step(60);
  cards.InitEndTime += 20;
  opening.ShowMaskDialog();
  Step(2);
  EXPECT_TRUE(IsOpen(LayerType::UI_Tutorial_Prefab));
  opening.CloseMaskDialog();
  Step(60);
  EXPECT_FALSE(IsOpen(LayerType::UI_Tutorial_Prefab)) << "it goes with the cards";
  EXPECT_FALSE(IsOpen(LayerType::InitCardDialogLayer));
  opening.ShowMaskDialog();
  EXPECT_FALSE(IsOpen(LayerType::UI_Tutorial_Prefab));
  opening.CloseMaskDialog();
}

TEST_F(Acting, TheOwlSaysEachTurnThatNothingIsLeft) {
  const PVP::OnStage<PVP::SceneStage> resting{std::make_unique<Resting>()};
  // With an empty hand there is indeed nothing left to play. The owl still has to wait for the
  // message that says so: six seconds of silence before it are not enough.
  for (const char* card : {"attack", "skill", "item"}) cards.RemoveCardByClient(card, TeamType::My);
  const auto speaks = [] { return IsOpen(LayerType::UI_Tutorial_Prefab); };
  Singleton<TutorialController>::Ref().RegisterEvent();
  for (int turn = 0; turn < 2; ++turn) {
    Turn("10001");
    Step(360);
    EXPECT_FALSE(speaks()) << "who only waits is left alone";
    // Whatever he reads meanwhile.
    if (turn) world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetMyTeam()->Roles[0]);
    MessageCenter::DispatchMessage(PVP::CardEvent::EnableSkillActionEvent, false);
    Step(60);
    EXPECT_TRUE(speaks());
    Turn("101");
    EXPECT_FALSE(speaks());
  }
}

TEST_F(Acting, TheOwlAdvisesABlowRatherThanTheDearestCard) {
  const PVP::OnStage<PVP::SceneStage> resting{std::make_unique<Resting>()};
  battle.GetMyTeam()->Mananow = battle.GetMyTeam()->ClientMananow = 9;
  Give("all 10032");
  // Dearer than the skill, which costs 2, and still within the 9 mana. Advice that went by price
  // alone would name this card.
  Card("all")->Power = Card("all")->ServerPower = 4;
  Singleton<TutorialController>::Ref().RegisterEvent();
  Turn("10001");
  // Seven seconds in which the player does nothing.
  Step(420);
  const auto* owl = world.FindComponent<UITutorialLayer>();
  ASSERT_TRUE(owl) << "he hesitates";
  EXPECT_EQ(owl->GetParams().name, Card("skill")->Name);
  world.FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetMyTeam()->Roles[0]);
  Step(2);
  const auto* sheet = Find("TipsRoot")->GetAbove<engine::Canvas>();
  EXPECT_GT(sheet->Order(), owl->GetUIRootCanvas()->Order()) << "his glove stays off what the player reads";
}

TEST_F(Acting, TheOwlWarnsOfTheFriendsOfTheFirstWhoFallsBeforeTheyStrike) {
  const PVP::OnStage<PVP::SceneStage> resting{std::make_unique<Resting>()};
  TutorialModel& tutorial = Singleton<TutorialModel>::Ref();
  tutorial.Clear();
  tutorial.Add(
      std::make_shared<TutorialModel::Tutorial>(TutorialModel::Tutorial{.id = TutorialModel::Count}));
  // Settings are kept outside the fixture, so the stored state is put back to 0 before the hint is
  // expected.
  engine::Settings::SetInt(TutorialController::TutorialStateKey("HeroAttribute"), 0);
  Singleton<TutorialController>::Ref().RegisterEvent();
  // Says that the player can act, waits a second and a half and tells whether the owl is speaking.
  // Without the state on a rival this has to stay silent.
  const auto play = [&] {
    MessageCenter::DispatchMessage(PVP::CardEvent::EnableSkillActionEvent, true);
    Step(90);
    return IsOpen(LayerType::UI_Tutorial_Prefab);
  };
  Turn("10001");
  EXPECT_FALSE(play());
  PVP::StateEventInfo fury;
  fury.defender = battle.GetRole("101_1005");
  fury.OwnerId = fury.defender->CellId;
  fury.StateUId = "fury";
  fury.StateCfgId = TutorialController::BUFF_SKILL_ID;
  fury.stackNum = 1;
  fury.Play();
  EXPECT_TRUE(play());
  // The card is played a second and a half after the hint came up, too soon to count as read, so
  // the hint has to return. The next time two more seconds pass before a card is played, and after
  // those 210 frames it must not come again.
  MessageCenter::DispatchMessage(PVP::CardEvent::PlayCard);
  Step(60);
  EXPECT_TRUE(play()) << "he had no time to read";
  Step(120);
  MessageCenter::DispatchMessage(PVP::CardEvent::PlayCard);
  Step(60);
  EXPECT_FALSE(play()) << "told is told";
  tutorial.Clear();
}

/// The hands are dealt all the same.
TEST_F(Acting, TheBattleBeginsAlsoWhenTheRivalsPanelLacksANumber) {
  struct Begins : LiveScene {
    void LoadUILayerFinish() override { begun = true; }
    bool begun = false;
  };
  auto made = std::make_unique<Begins>();
  // Taken before the pointer is moved away. The move hands over ownership and leaves the object
  // where it is, so the reference holds as long as begins does.
  const Begins& stage = *made;
  const PVP::OnStage<PVP::SceneStage> begins{std::move(made)};
  LayerManager::CloseOwnLayer(screen->GetIntent());
  Step(2);
  Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
  // The text is destroyed before the new layer has had a frame, so it is already missing when the
  // layer sets itself up.
  Find("TxtEnmeyPowerNow")->DestroyNow();
  Step(2);
  EXPECT_TRUE(stage.begun);
}

/// Whatever happens in the middle of a choice, the next turn finds a whole hand, and a player who may act.
TEST_F(Acting, NothingLocksTheNextTurn) {
  // One mishap, with the function that brings it about while the attack card waits for its target.
  // For the turn that passes the function is empty, because the turns after it are the mishap.
  struct Row {
    const char* name;
    std::function<void()> happens;
  };
  const Row rows[] = {
      {"time runs out", [] { MessageCenter::DispatchMessage(PVP::RoleEvent::TimeOut); }},
      {"the connection breaks",
       [] { MessageCenter::DispatchMessage(BattleReconnectController::DisconnectEvent); }},
      {"the card is replaced", [] { MessageCenter::DispatchMessage(PVP::RoleEvent::CardReplaceEvent); }},
      {"the turn passes", [] {}},
      {"a play is never answered", [this] { Tap(PlaceOf("101", 1005)); }},
  };
  for (const Row& row : rows) {
    SCOPED_TRACE(row.name);
    Drag("attack", kStage);
    ASSERT_TRUE(cards.UseDirectivityCard);
    row.happens();
    Step(5);
    Turn("101");
    Turn("10001");
    // Stands for the server's late refusal. Only the last row has sent a card off, so the result
    // is not asserted.
    cards.GiveBack();
    EXPECT_FALSE(cards.UseDirectivityCard);
    EXPECT_FALSE(IsOpen(LayerType::UIBattleDirectivitySkillDialogLayer));
    EXPECT_FALSE(input.CheckLockCardTouch());
    EXPECT_FALSE(input.CheckLockCardDrag());
    EXPECT_TRUE(screen->IsUIInControl);
    // A card can be back in the model without a view. It gets one here, so that the hand can be
    // checked and the next row can drag the card again.
    if (!Card("attack")->CardView)
      Singleton<PvpNCardController>::Ref().CreateCardView(Card("attack"), TeamType::My);
    PVP::Stage::Cards().PlaySortCardAnim(TeamType::My, false, nullptr);
    Step(60);
    EXPECT_TRUE(InHand("attack"));
  }
}

}  // namespace
