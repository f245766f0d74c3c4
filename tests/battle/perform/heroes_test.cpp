/*
 * Drives the heroes of a battle through role, place and stage calls and reads the outcome from the
 * scene: transforms, sprites, bar widths, active flags and texts. The fixture fills the battle
 * model first, then builds a scene with eight places and lets Init tie the roles to them, so that
 * a test reaches both model and view through At. Views move over time, which is why many checks
 * come after a Step. The last tests need no battle: they build a bare actor, ask for a number font
 * and shake two cameras.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "battle/control/super_skill_tap.h"
#include "battle/core/once.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/hero_chat_tips_controller.h"
#include "battle/perform/hero_voice_and_tips.h"
#include "battle/perform/hurt_value_normal.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/perform/shaken_camera.h"
#include "battle/perform/state_effects.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "config/skill_tables.h"
#include "engine/core/template.h"
#include "engine/ui/event_system.h"
#include "foundation/debug_model.h"
#include "foundation/message_center.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "tests/battle/battle_stage.h"

namespace Game {
namespace {

using PVP::RoleStatus;

/// Eight heroes on the places of the battle scene, without the rest of it.
class Heroes : public BattleStage {
 protected:
  // The order counts: the battle is filled before root->Init, because the places are bound to
  // roles that must exist by then. The tombstone paths are set on the teams before any hero can
  // fall.
  Heroes() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
    battle.ClearAllBattle();
    battle.Init(Start());
    for (const PVP::TeamPtr& team : battle.teamList)
      team->tombstonePath = LoadConfigMgr::GetResourceCode("Battle_Fallen");
    std::string places, names;
    // Both strings grow in the same round, so that each name listed in heroPositions has a node of
    // that name in the template.
    for (int i = 0; i < 8; ++i) {
      places += "<use template=\"Battle_HeroPlace\" name=\"Place" + std::to_string(i) + "\"/>";
      names += " Place" + std::to_string(i);
    }
    engine::Object* scene = engine::Template::Parse(
                                "<template><Camera name=\"SceneCamera\" position=\"0 0 -13\" "
                                "orthographic=\"0\"/><node name=\"fightRoot\">"
                                "<component type=\"PvpFightRoot\" heroPositions=\"" +
                                    names + "\"/>" + places + "</node></template>",
                                "Stage")
                                ->Make();
    root = scene->GetBelow<PvpFightRoot>();
    root->Init();
  }
  ~Heroes() override { battle.ClearAllBattle(); }

  // The place runs from 0 to 7 and is not checked. Places 0 to 3 are mine, 4 to 7 the rival's.
  HeroPos& At(size_t place) { return *root->heroPositions[place]; }
  bool Shows(size_t place) { return At(place).Actor->spriteRenderer->Enabled(); }
  // The status is stored first, so that the check after it finds the new one.
  void Become(size_t place, RoleStatus status) {
    At(place).bindRole->SetStatus(status);
    At(place).bindRole->CheckRoleStatus();
  }
  /// Of the first hero.
  void TellState(int what, int id, int stacks) {
    // Takes the way of a battle event: it is filled in, wrapped and played, and twenty steps pass
    // before the caller looks. The uid is made from the config id, so Add, Set and Del with the
    // same id concern the same state, as 516 is "state516" each time.
    Protocol::StateEvent event;
    event.set_ownerid(At(0).bindRole->CellId);
    event.set_stateuid("state" + std::to_string(id));
    event.set_statecfgid(id);
    event.set_ty(what);
    event.set_stacknum(stacks);
    PVP::StateEventInfo(event).Play();
    Step(20);
  }
  static constexpr int kAdd = static_cast<int>(PVP::StateActionType::Add),
                       kSet = static_cast<int>(PVP::StateActionType::Set),
                       kDel = static_cast<int>(PVP::StateActionType::Del);
  // The part has to exist, since the result of the search is used unchecked.
  float WidthOf(size_t place, const char* part) {
    return At(place).heroBar->Object().FindBelow(part)->Size().x;
  }

  engine::Ref<PvpFightRoot> root;
};

TEST_F(Heroes, StandOnTheirPlacesAndFaceEachOther) {
  for (size_t place = 0; place < 8; ++place) {
    ASSERT_TRUE(At(place).Actor) << place;
    EXPECT_EQ(At(place).bindRole->Pos, static_cast<int>(place));
    EXPECT_EQ(At(place).bindRole->heroPos, &At(place));
    // The rival's figures are mirrored by a negative scale rather than turned.
    EXPECT_EQ(At(place).Actor->Object().LocalScale().x, place < 4 ? 1 : -1);
    for (const auto& pose : At(place).Actor->ActorFrame) EXPECT_TRUE(pose.ActionSprite) << place;
    EXPECT_GT(At(place).Actor->ActorFrame[GameActor::Idle].HeadBipPos.y, 1.5f);
    EXPECT_TRUE(At(place).heroBar);
  }
  EXPECT_TRUE(log.Lines().empty()) << log.Lines().front().text;
  // Seven places are left after this, which the second Init must report. It comes last because the
  // scene is spoilt by it, and after the check that the log was empty until now.
  root->heroPositions.pop_back();
  root->Init();
  EXPECT_EQ(log.Lines().back().text, "do not have 8 hero position,check the scene file!");
}

TEST_F(Heroes, OnlyMineLearnAnotherTalentAtARehearsal) {
  // Announces a worn talent for the hero on this place and returns the icon his bar shows
  // afterwards. The talent id is built from the hero's, so hero 12 would get talent 121.
  const auto icon_after = [&](size_t place) {
    const int hero = At(place).bindRole->Id;
    MessageCenter::DispatchMessage(kCollectableWorn, CollectingType::Talent, hero, hero * 10 + 1);
    return At(place).heroBar->Object().FindBelow("ImgBuff")->Get<engine::Image>()->sprite;
  };
  const auto none = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(
      UIBattleHeroTalentBarBuff::GetTalentIconPath(0));
  // The message carries a hero id but no side, so the bar itself has to tell whether the hero is
  // mine.
  EXPECT_NE(icon_after(0), none);
  EXPECT_EQ(icon_after(4), none) << "the rival has brought the same hero";
}

TEST_F(Heroes, FallAndAreCalledBack) {
  // The reference to the letter is kept, so that it can be compared after a second report of the
  // same death and looked at again after the hero has come back.
  Become(5, RoleStatus::Die);
  const engine::Ref<RecycleAsset> letter = At(5).DeadFxObj;
  ASSERT_TRUE(letter);
  EXPECT_FALSE(Shows(5));
  At(5).RefreshRoleStatus(RoleStatus::Die, true);
  EXPECT_EQ(At(5).DeadFxObj, letter);  // no second one
  Step(60);
  Become(5, RoleStatus::Alive);
  // The figure is back at once, while the letter is given 120 steps to disappear.
  EXPECT_TRUE(Shows(5));
  Step(120);
  EXPECT_FALSE(letter->Object().Active());

  // Again while the dust still settles.
  Become(5, RoleStatus::Die);
  // Ten steps leave each change unfinished when the next begins. Whatever the interrupted return
  // had still to do may neither show the figure again nor take away the letter of the second fall.
  Step(10);
  Become(5, RoleStatus::Alive);
  Step(10);
  Become(5, RoleStatus::Die);
  Step(120);
  EXPECT_FALSE(Shows(5));
  EXPECT_TRUE(At(5).DeadFxObj);
}

TEST_F(Heroes, MoveTheirLimbsFromPoseToPose) {
  for (size_t place = 0; place < 8; ++place) {
    GameActor& actor = *At(place).Actor;
    const Puppet& limbs = *actor.puppet();
    ASSERT_TRUE(limbs.body()) << place;
    // A pose is named by text in the steps, so a step with a misspelt name is found here rather
    // than in the middle of a movement.
    for (const Puppet::Movement& movement : limbs.Movements)
      for (const Puppet::Step& step : movement.steps)
        EXPECT_TRUE(limbs.body()->poses.contains(step.pose)) << movement.name << " " << step.pose;
    for (const GameActor::ActorActionAnimation& whole : actor.ActorActionAnimations) {
      // Adds up the frame times of the whole animation and takes off the seconds of the given
      // steps; what is left must be zero. Frames of 0.1, 0.2 and 0.1 need steps that make 0.4
      // together. Looping animations are passed over, as they have no end to agree on. A name
      // counts up to its first dot, so "Atk.arm" would belong to "Atk", and a name without a dot
      // is compared whole. The member pointer lets two kinds of steps share the check.
      const auto expect_end = [&](const std::string& name, const auto& steps, auto seconds) {
        if (whole.IsLoop || name.substr(0, name.find('.')) != whole.AnimationName) return;
        float length = 0;
        for (const auto& frame : whole.Frames) length += frame.totalTime;
        for (const auto& step : steps) length -= step.*seconds;
        EXPECT_NEAR(length, 0, 0.001f) << name << " does not end with its movement";
      };
      for (const auto& moved : actor.transformAnimationAtlas()->Animations)
        expect_end(moved.AnimationName, moved.FramesData, &TransformAnimationFrame::FramesTotalTime);
      for (const auto& moved : limbs.Movements) expect_end(moved.name, moved.steps, &Limbs::Step::seconds);
    }

    actor.PlayAction(GameActor::Atk, true);
    float farthest = 0, fastest = 0;
    // This has to be a copy, because the pose of the limbs changes with each step below.
    const Puppet::Pose start = limbs.pose();
    // Follows the attack step by step until the actor passes to another action. For each limb it
    // keeps the farthest turn from the start and the greatest change between two neighbouring
    // steps; the older pose is replaced after the body has measured against it. An attack that
    // never ended would keep this loop running.
    for (Puppet::Pose before = start; actor.actorAction == GameActor::Atk; before = limbs.pose()) {
      Step(1);
      for (size_t part = 0; part < start.size(); ++part) {
        farthest = std::max(farthest, std::abs(limbs.pose()[part].turn - start[part].turn));
        fastest = std::max(fastest, std::abs(limbs.pose()[part].turn - before[part].turn));
      }
    }
    // The two bounds work against each other: limbs that hardly move fail the first, limbs that
    // get there in a single step fail the second.
    EXPECT_GT(farthest, 40) << place;
    EXPECT_LT(fastest, 75) << place << ": a blow is quick, but no jump";
  }
}

TEST_F(Heroes, TurnTheColourOfWhatIsDoneToThem) {
  constexpr int kHealed = 5091, kShielded = 100111, kStrengthened = 100112, kWeakened = 100122;
  const engine::SpriteRenderer& figure = *At(0).Actor->spriteRenderer;
  // Shows one hit on the first hero and reads his colour three steps later, while the tint is
  // still to be seen.
  const auto happens = [&](int step) {
    PVP::Stage::Performs().ShowHit(
        {.effect = Cfg_SkillEffect_JsonReader::GetConfig(step), .defender = At(0).bindRole});
    Step(3);
    return figure.color;
  };
  // Each colour is compared with the one before it, so neighbours in the list must differ, while
  // the first and the third could be alike.
  engine::Color last = engine::Color::White;
  for (const int step : {kHealed, kShielded, kStrengthened, kWeakened}) {  // each cuts the last one short
    const engine::Color colour = happens(step);
    EXPECT_NE(colour, engine::Color::White) << step;
    EXPECT_NE(colour, last) << step;
    last = colour;
  }
  Step(30);
  EXPECT_EQ(figure.color, engine::Color::White);
}

TEST_F(Heroes, WithoutPicturesDoNotStopTheBattle) {
  const PVP::RolePtr role = At(1).bindRole;
  // Takes away the actor, then the path of the tombstone and at last the role's way to its place.
  // There is hardly a check here, because reaching the end without a crash is what is asked.
  At(1).Actor->Object().DestroyNow();
  battle.GetMyTeam()->tombstonePath.clear();
  Become(1, RoleStatus::Die);
  Become(1, RoleStatus::Alive);
  EXPECT_FALSE(At(0).LoadRole(nullptr, false));
  At(1).ShowNumber(-3, "A", false);
  // The place still knows its role, so Become reaches it, but the role no longer finds the place.
  role->heroPos = nullptr;
  Become(1, RoleStatus::Die);
  Step(60);
}

TEST_F(Heroes, DuckOnceHitAndBurnForTheFallen) {
  const auto tell = [&](int what, int id, int stacks) { TellState(what, id, stacks); };
  tell(kAdd, 515, 1);
  EXPECT_TRUE(At(0).Actor->Ducks());
  At(0).Actor->PlayAction(GameActor::Atk, true);
  // After 15 steps the attack is still under way. After 60 more it is over, and the hero ducks
  // again without a new event because the state was not removed.
  Step(15);
  EXPECT_FALSE(At(0).Actor->Ducks());  // nobody strikes from behind a screen
  Step(60);
  EXPECT_TRUE(At(0).Actor->Ducks());
  tell(kDel, 515, 0);
  EXPECT_FALSE(At(0).Actor->Ducks());

  // Counts the flames that are switched on themselves. The effect must already hang on the hero,
  // since the search is used unchecked, so this may be called only after the Add.
  const auto fires = [&] {
    const engine::Object& fire = At(0).Actor->Object().GetBelow<GrowsWithState>()->Object();
    return std::ranges::count_if(fire.Children(), &engine::Object::ActiveSelf);
  };
  tell(kAdd, 516, 1);
  EXPECT_EQ(fires(), 1);
  // Set replaces the number of stacks instead of adding to it: 1 and then 3 make three fires, not
  // four.
  tell(kSet, 516, 3);
  EXPECT_EQ(fires(), 3);
}

TEST_F(Heroes, ThrowWhatTheirCardsPromise) {
  engine::World::Get().Step(1 / 60.f);
  // Spreads the heroes along x, mine from -3 to -6 and the rival's from 3 to 6. A throw from place
  // 0 to place 6 thus goes from -3 to 5 and has 8 units to cross, well above the 2 asked for at
  // its start.
  for (size_t place = 0; place < 8; ++place)
    At(place).Object().SetLocalPosition({place < 4 ? -3.0f - place : 3.0f + place - 4, 0, 0});
  // The thrown thing must be in the world as soon as the skill is opened, still far from its
  // target, and close to the target's middle 16 steps later. The last 90 steps let the throw play
  // out before the next one looks for an object of the same name. A failed ASSERT leaves only this
  // lambda, so the other cards are still tried.
  const auto throws = [&](int card, size_t from, size_t to) {
    PVP::Stage::Performs().OpenSkill({.skill = Cfg_SkillDefine_JsonReader::GetConfig(card),
                                      .attacker = At(from).bindRole,
                                      .targets = {At(to).bindRole}});
    const engine::Object* thing = engine::World::Get().Find("Flight");
    ASSERT_TRUE(thing) << card;
    const engine::Vec3 target = At(to).GetMiddleBip()->Position();
    EXPECT_GT(glm::distance(thing->Position(), target), 2) << card;
    Step(16);  // the blow
    EXPECT_LT(glm::distance(thing->Position(), target), 0.6f) << card << " from " << from;
    Step(90);
  };
  for (const int card : {10010, 10012, 10031, 10062}) {
    throws(card, 0, 6);
    throws(card, 5, 1);
  }
}

TEST_F(Heroes, AndTheirCardsAndEffectsAreHiddenForTesters) {
  TellState(kAdd, 515, 1);
  // The state has to be told first, as the effect is taken from the front of the hero's buffs.
  const engine::Object& effect = At(0).bindRole->Buffs.front()->StateEffectObj->Object();
  engine::Object& hand = engine::Object::Create("hand");
  engine::Object& their_hand = engine::Object::Create("theirs");
  Singleton<PvpNCardController>::Ref().InitMyCardAnimPos({.Cards = hand});
  Singleton<PvpNCardController>::Ref().InitEnemyCardAnimPos({.Cards = their_hand});
  DebugModel& switches = Singleton<DebugModel>::Ref();
  // Hidden first and then shown, so that the second round has to undo what the first has done.
  for (const bool show : {false, true}) {
    switches.SetIsShowFx(show);
    EXPECT_EQ(effect.ActiveSelf(), show);
    switches.SetIsShowCard(show);
    EXPECT_EQ(hand.ActiveSelf(), show);
    EXPECT_EQ(their_hand.ActiveSelf(), show);
    switches.SetIsShowPlayer(show);
    EXPECT_EQ(At(0).Actor->Object().ActiveSelf(), show);
  }
}

TEST_F(Heroes, ReadyMarksShowInMyTurnOnly) {
  // The same request is made in both turns, so the difference can come only from whose turn it is.
  battle.SetTurnMe(false);
  At(0).ShowReadyFx1(true);
  EXPECT_FALSE(At(0).ReadyFx1->ActiveSelf());
  battle.SetTurnMe(true);
  At(0).ShowReadyFx1(true);
  At(0).ShowReadySuperSkilFx(true);
  EXPECT_TRUE(At(0).ReadyFx1->ActiveSelf());
  At(0).HideAllFx();
  EXPECT_FALSE(At(0).ReadyFx1->ActiveSelf() || At(0).ReadySuperSkillFx->ActiveSelf());
  const engine::Object* mark = At(4).heroCollider->Object().Child(0);
  At(4).SetHeroTargetEffect(true);
  EXPECT_TRUE(mark->Active());
  EXPECT_EQ(mark->Layer(), engine::RenderLayer("Default")) << "below every dialog";
  // The hero changes his layer before the mark is shown a second time; that second call must keep
  // the mark on the hero's layer and not put it back on the default one.
  PvpFightRoot::ChangeLayer(&At(4).Object(), engine::RenderLayer("SelectTarget"));
  At(4).SetHeroTargetEffect(true);
  EXPECT_EQ(mark->Layer(), engine::RenderLayer("SelectTarget")) << "he stands above the darkened battle";
}

TEST_F(Heroes, BarsShowHealthShieldAndAnger) {
  Step(2);
  const PVP::RolePtr role = At(0).bindRole;
  const float full = WidthOf(0, "HpBarPre");
  role->CurHp = role->MaxHp() - 10;
  role->Shield = 50;
  At(0).heroBar->heroBarHp->SetShielProgress();
  // Health and shield together exceed the maximum, so the bar is measured by their sum. With a
  // maximum of 100 there are 90 health and 50 shield: the health takes 90 of 140 parts of the
  // width, the shield strip ends at the full width and the text reads 140.
  const float all = static_cast<float>(role->CurHp + 50);
  EXPECT_NEAR(WidthOf(0, "HpBar"), full * static_cast<float>(role->CurHp) / all, 0.01f);
  Step(30);
  EXPECT_NEAR(WidthOf(0, "ShieldBar"), full, 0.01f);
  EXPECT_EQ(At(0).heroBar->Object().FindBelow("TextVal_AutoReSize")->Get<engine::Text>()->text,
            std::to_string(role->CurHp + 50));

  role->Shield = 0;
  At(0).heroBar->heroBarHp->SetShielProgress();
  EXPECT_EQ(WidthOf(0, "ShieldBar"), 0);

  // A blow during healing: the bar is there at once, the paler strip follows.
  role->CurHp = role->MaxHp();
  At(0).heroBar->heroBarHp->SetProgress();
  // Three steps leave the growth to full health unfinished, so the next change meets a bar that
  // still moves.
  Step(3);
  role->CurHp = role->MaxHp() / 2;
  At(0).heroBar->heroBarHp->SetProgress();
  const float half = full * static_cast<float>(role->CurHp) / static_cast<float>(role->MaxHp());
  EXPECT_NEAR(WidthOf(0, "HpBar"), half, 0.01f);
  EXPECT_GT(WidthOf(0, "HpBarPre"), half);
  Step(60);
  EXPECT_NEAR(WidthOf(0, "HpBarPre"), half, 0.01f);

  role->Anger = role->MaxAnger - 1;
  At(0).heroBar->heroBarMp->SetProgress();
  Step(30);
  // Kept for the last check, where it is measured against the width MpBar has with full anger.
  const float nearly = WidthOf(0, "MpBar");
  EXPECT_LT(nearly, 0.95f * full) << "it must not look full";
  role->Anger = role->MaxAnger;
  At(0).heroBar->heroBarMp->SetProgress();
  // The bar for full anger starts from nothing and has 30 steps to catch up with MpBar.
  EXPECT_EQ(WidthOf(0, "MpBarFull"), 0);
  Step(30);
  EXPECT_NEAR(WidthOf(0, "MpBarFull"), WidthOf(0, "MpBar"), 0.01f);
  const float stretched = At(0).heroBar->Object().FindBelow("MpBarFull")->LocalScale().x;
  EXPECT_NEAR(WidthOf(0, "MpBarFull") * stretched, full, 0.1f) << "and now it must";
  // One point short, the bar has its plain share of its own width, 99 of 100 parts if the maximum
  // is 100. That this stays below 0.95 of the health bar shows that MpBar is the narrower one; the
  // full width is reached only by MpBarFull with its scale.
  const float share = static_cast<float>(role->MaxAnger - 1) / static_cast<float>(role->MaxAnger);
  EXPECT_NEAR(nearly, share * WidthOf(0, "MpBar"), 0.01f);
}

TEST_F(Heroes, EveryBlowShowsItsNumber) {
  // Joins the visible texts that begin with a minus, wherever they are in the world. An empty
  // result means that no number is shown, and two at once would read like "-5-6".
  const auto shown = [&] {
    std::string numbers;
    for (const engine::Object* top : world.Roots())
      for (const engine::Text* text : top->GetAllBelow<engine::Text>())
        if (text->Object().Active() && text->text.starts_with('-')) numbers += text->text;
    return numbers;
  };
  for (const char* number : {"-5", "-6", "-7"}) {  // the later ones are taken from the pool
    At(0).ShowNumber(std::atoi(number), "A", false);
    Step(5);
    // A reused number that kept its old text would read "-5" here when "-6" is due.
    EXPECT_EQ(shown(), number);
    Step(100);
    EXPECT_EQ(shown(), "");
  }
  At(0).ShowShieldHit(true);
  Step(5);
  EXPECT_EQ(shown(), "") << "a number tells health only";
}

TEST_F(Heroes, AnAngryHeroCanBeTapped) {
  battle.SetTurnMe(true);
  // Turn and anger are written straight into the model, so the refresh is called by hand after
  // both.
  At(1).bindRole->Anger = 100;
  SuperSkillTap::RefreshTurnOfAll();
  Step(2);
  const engine::Object* bar = At(1).heroBar->Object().FindBelow("TextVal_AutoReSize");
  const engine::Camera* camera = At(1).heroBar->Get<engine::Canvas>()->SeenBy();
  // Finds the point of the screen where the bar's number is drawn, as the camera of that bar sees
  // it, and asks what a tap would meet there. The first hit must belong to the button, so nothing
  // of the bar may come before it.
  const auto hits = engine::EventSystem::HitAll(engine::Vec2(camera->WorldToScreen(bar->Position())));
  ASSERT_FALSE(hits.empty());
  EXPECT_EQ(hits.front().graphic->Object().Parent()->Name(), "BtnSuperSkill");
}

TEST_F(Heroes, StatesHaveOneIconEach) {
  HeroPanelBuff& row = *At(2).heroBar->heroPanelBuff;
  row.AddBuff(508, 1, 2, "");
  row.AddBuff(508, 3, 2, "");
  row.AddBuff(501, 1, 2, "");
  row.AddBuff(2003, 1, 2, "");  // equipment has a place of its own
  // Four calls make two icons: the second 508 goes to the icon already there, 501 gets another,
  // and 2003 sets the equipment flag without being counted.
  EXPECT_EQ(row.BuffCount(), 2u);
  EXPECT_TRUE(row.HaveEquipIcon);
  row.RemoveBuff(508);
  // 999 was not added, so taking it away must change nothing. 508 goes with one call although it
  // was added twice, which leaves 501.
  row.RemoveBuff(999);
  EXPECT_EQ(row.BuffCount(), 1u);
  Become(2, RoleStatus::Die);
  EXPECT_EQ(row.BuffCount(), 0u);
}

TEST_F(Heroes, ManyStatesKeepOffTheNextHerosBar) {
  for (const int hero : {0, 1}) {  // in front and behind
    HeroPanelBuff& row = *At(hero).heroBar->heroPanelBuff;
    for (const int state : {501, 502, 504, 505, 508, 509}) row.AddBuff(state, 1, 2, "");
    Step(2);
    std::vector<float> places;
    const engine::Object& icons = *At(hero).heroBar->Object().FindBelow("PanelSkillBuff");
    for (const engine::Object* icon : icons.Children())
      if (icon->ActiveSelf()) places.push_back(icon->AnchoredPosition().x);
    EXPECT_EQ(places.size(), icons.Children().size()) << "each has its icon";
    const auto [left, right] = std::ranges::minmax(places);
    EXPECT_GT(right, left);
    // The positions are single points, so the width of one icon is added to the distance of the
    // outermost two. Icons from 0 to 100 that are 20 wide take up 120.
    EXPECT_LE(right - left + icons.Children().back()->Size().x, WidthOf(hero, "BarTarget"));
  }
}

TEST_F(Heroes, ChangePlacesInRehearsals) {
  const engine::Vec3 first = At(0).Object().LocalPosition();
  // He is moved away first, so that he cannot be found in the right place by chance. His uid heads
  // the list and brings him to the first place; the empty and the unknown uid behind it must do no
  // harm.
  At(2).Object().SetLocalPosition({5, 5, 5});
  root->MovePosition({At(2).bindRole->UID, "", "nobody"});
  EXPECT_EQ(At(2).Object().LocalPosition(), first);
}

TEST_F(Heroes, ChatOnceAndGoOn) {
  TutorialModel& tutorial = Singleton<TutorialModel>::Ref();  // done: else only the owl speaks
  tutorial.Add(
      std::make_shared<TutorialModel::Tutorial>(TutorialModel::Tutorial{.id = TutorialModel::Count}));
  HeroChatTipsController& chat = Singleton<HeroChatTipsController>::Ref();
  battle.SetTurnMe(true);
  // The end must be told exactly once, whether the chat runs out by itself or is stopped. Steps
  // follow the stop as well, so that a second call would be counted.
  for (const bool stops : {false, true}) {
    int ended = 0;
    chat.Play([&] { ++ended; });
    Step(10);
    EXPECT_EQ(ended, 0);
    if (stops) chat.Stop(nullptr);
    Step(stops ? 2 : 1200);
    EXPECT_EQ(ended, 1) << stops;
  }
  // With nobody left to speak the end comes from within Play, before any step. A caller that waits
  // for it would otherwise wait forever.
  for (const auto& role : battle.GetAllRoles()) role->SetStatus(RoleStatus::Die);
  int ended = 0;
  chat.Play([&] { ++ended; });
  EXPECT_EQ(ended, 1);
}

TEST_F(Heroes, SpeakForAMomentAlsoWithoutAVoice) {
  int ended = 0;
  Singleton<HeroVoiceTipsController>::Ref().PlayHeroChat(At(0).bindRole->CellId, std::string(48, 'w'), "",
                                                         [&] { ++ended; });
  // 19 steps of a tenth make 1.9 seconds, when the end may not have come yet; three more make 2.2,
  // by which it must have.
  Step(19, 0.1f);
  EXPECT_EQ(ended, 0);
  Step(3, 0.1f);
  EXPECT_EQ(ended, 1);
}

// One row of the table: the time that passes, the two flags handed to the animation, and the
// action whose sprite must then be seen.
struct PoseCase {
  const char* name;
  float seconds;
  bool loops, back;
  GameActor::ActorAction shown;
};
class Poses : public GameStage, public testing::WithParamInterface<PoseCase> {};

TEST_P(Poses, FollowTheirTimes) {
  const PoseCase& row = GetParam();
  auto& actor = engine::Object::Create("Actor").Add<GameActor>();
  actor.BuildSubObject();
  std::vector<engine::SpritePtr> sprites;
  // Each action gets a sprite object of its own, so comparing pointers tells which one is shown.
  // They are stored in the order of ActorFrame and can be looked up by the action's number.
  for (auto& frame : actor.ActorFrame) {
    auto sprite = std::make_shared<engine::Sprite>();
    sprite->size = {100, 256};
    frame.ActionSprite = sprites.emplace_back(sprite);
  }
  // Cast lasts until 0.1, Hit until 0.3 and Atk until 0.4 seconds.
  actor.ActorActionAnimations = {{GameActor::Cast,
                                  "Cast",
                                  row.loops,
                                  row.back,
                                  {{0.1f, GameActor::Cast}, {0.2f, GameActor::Hit}, {0.1f, GameActor::Atk}}}};
  actor.PlayAction(GameActor::Cast, true);
  // The whole time passes in one step, so the actor has to skip the frames that lie between.
  world.Step(row.seconds);
  EXPECT_EQ(actor.spriteRenderer->sprite, sprites[row.shown]);
  // The sprites are 256 high, and half of that divided by 100 is 1.28.
  EXPECT_FLOAT_EQ(actor.spriteRenderer->Object().LocalPosition().y, 1.28f);
}
// 0.35 falls into the last frame and 0.2 into the second. 0.45 is 0.05 past the end, so the loop
// shows the first frame again, while 2 seconds without loop or way back stay on the last.
INSTANTIATE_TEST_SUITE_P(Battle, Poses,
                         testing::Values(PoseCase{"one_long_frame", 0.35f, false, true, GameActor::Atk},
                                         PoseCase{"begins_again", 0.45f, true, true, GameActor::Cast},
                                         PoseCase{"holds_the_last", 2, false, false, GameActor::Atk},
                                         PoseCase{"second", 0.2f, false, true, GameActor::Hit}),
                         [](const auto& row) { return std::string(row.param.name); });

// An A counts as the second letter too: "DA" gives 1 although "D" alone gives 4. A state without a
// letter of its own, such as "F", shares the 5 of "E".
TEST(Numbers, HaveTheLettersOfTheirKind) {
  for (const auto& [state, font] : std::vector<std::pair<const char*, int>>{
           {"A2", 1}, {"DA", 1}, {"B", 2}, {"C", 3}, {"D", 4}, {"E", 5}, {"", 5}, {"F", 5}})
    EXPECT_EQ(HurtValueNormal::GetStateFontIndex(state), font) << state;
}

using Eye = GameStage;

TEST_F(Eye, TremblesAndComesToRest) {
  const auto camera = [](int index) -> ShakenCamera& {
    return engine::Object::Create("Shake").Add<ShakenCamera>(
        [=](ShakenCamera& made) { made.CameraIndex = index; });
  };
  engine::LogRecorder log;
  ShakenCamera& first = camera(40);
  ShakenCamera& second = camera(40);
  // The second camera asks for 40 as well, which is taken, and gets the next number. The blow
  // below is aimed at 40, so it may move the first camera only.
  EXPECT_EQ(second.CameraIndex, 41);
  EXPECT_EQ(log.Lines().size(), 2u);
  const auto& blow = engine::Object::Create("Blow").Add<ShakenInstance>([](ShakenInstance& shake) {
    shake.AffectCameraIndex = 40;
    shake.TotalTime = 0.3f;
    shake.DelayTime = 0;
    shake.Params.Magnitude = 2;
    shake.Params.Roughness = 14;
  });
  Step(5);
  EXPECT_NE(first.Object().LocalPosition(), engine::Vec3(0));
  EXPECT_EQ(second.Object().LocalPosition(), engine::Vec3(0));
  while (!blow.IsOverLife()) Step();
  // The place must be exactly zero again, with no remainder of the last swing.
  EXPECT_EQ(first.Object().LocalPosition(), engine::Vec3(0)) << "in the frame in which the last shake ends";
}

}  // namespace
}  // namespace Game
