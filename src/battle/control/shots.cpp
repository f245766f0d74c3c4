/*
 * Sets up sample battles in chosen situations and registers each under a name, so that the screen
 * can be brought up without a real match. Most setups start from Screen(), let the world run with
 * Wait() until things have settled, and then change the model, send a message or move the finger.
 * They share the global battle model, the card model and the controllers behind Singleton, so the
 * order of steps inside a setup matters. The two ShotOf objects at the end hold the names and the
 * closures to run.
 */
#include <google/protobuf/any.pb.h>

#include <array>
#include <tuple>

#include "battle/around/sample_battle.h"
#include "battle/control/debug_controller.h"
#include "battle/control/stage_view.h"
#include "battle/control/super_skill_tap.h"
#include "battle/control/ui_battle_emoji_view.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/perform/scenery.h"
#include "battle/view/pvp_card_view.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/window/input.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

// The battle's screen, and what opens over it.

namespace Game {

namespace {

using PVP::TeamType;

constexpr std::array kHand{10011, 10030, 10031, 10041, 3001, 10032};

// The timers here take an absolute server time in whole seconds, not a number of seconds left.
int SecondsFromNow(int seconds) {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + seconds;
}

// Runs the world in steps of a sixtieth of a second instead of sleeping. Wait(1 / 60.f) makes
// exactly one step, and zero or less makes none.
void Wait(float seconds) {
  for (float passed = 0; passed < seconds; passed += 1 / 60.f) engine::World::Get().Step(1 / 60.f);
}

/// There is no scene that replays anything, for as long as this world lasts.
class QuietScene : public engine::Component {
  struct Scene : PVP::SceneStage {
    bool IsLive() override { return true; }
  };
  const PVP::OnStage<PVP::SceneStage> scene_{std::make_unique<Scene>()};
  DESCRIBE(QuietScene, engine::Component)
};
DESCRIBED(QuietScene)

/// A finger, counted from the window's left bottom corner.
engine::Vec2 FromBelow(float x, float height) {
  // The finger's y grows downwards in design units, so the height is taken from the window's
  // scaled height: 1080 pixels at scale 1.5 are 720 units, and a height of 50 becomes y 670.
  return {x, engine::ScreenSize().y / engine::DesignScale() - height};
}

/// My turn, with twelve seconds left.
void Screen(const std::function<void(PvpSceneModel&)>& change = {}, int cards = 7) {
  // The quiet scene has to stand before the sample battle begins, so that the battle finds it from
  // its first moment.
  engine::Object::Create("QuietScene").Add<QuietScene>();
  BeginSampleBattle(cards);
  // The change comes before the heroes and the control layer are set up, so they are already built
  // from the changed model.
  if (change) change(Battle());
  if (auto* heroes = engine::World::Get().FindComponent<PvpFightRoot>()) heroes->Init();
  Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
  engine::World::Get().Step(1 / 60.f);
  ShowSampleHands();
  // The messages go out last, after the layer is shown, the world has made a step and the hands
  // are dealt, because what listens to them must exist by then.
  MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent);
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimer, Battle().GetMyTeam()->TeamId,
                                 SecondsFromNow(13));
}

/// A card is drawn out of the hand and let go over the stage.
void Target() {
  Screen();
  Wait(1.5f);
  engine::Input& finger = engine::Input::Get();
  finger.Move(FromBelow(520, 50));
  Wait(0.1f);
  finger.Press(FromBelow(520, 50));
  // Twelve moves, from height 60 to 390, each followed by one frame, so that the drag is seen as a
  // path and not as a jump. The release then comes at 420.
  for (float height = 60; height < 420; height += 30) {
    finger.Move(FromBelow(560, height));
    Wait(1 / 60.f);
  }
  finger.Release(FromBelow(560, 420));
}

// Opens the choice of targets directly, without a tap on the hero's button, so none of the checks
// in OnClickSuperSkill apply. The index picks one of my team's Roles.
void SuperTarget(int hero) {
  Screen();
  Wait(1.5f);
  SuperSkillTap::ShowSelectTarget(Battle().GetMyTeam()->Roles[hero]);
}

/// The mouse rests on the fourth of nine cards.
void BrowseFullHand() {
  Screen({}, 9);
  Wait(1.5f);
  engine::Input::Get().Move(FromBelow(670, 100));
}

/// Many rounds on everybody has some.
void ShowManyEffects() {
  for (const PVP::RolePtr& hero : Battle().GetAllRoles())
    for (const int state : {2003, 501, 502, 504, 505, 508})
      PVP::Stage::Heroes().ShowBuff(hero, state, state == 501 || state == 508 ? 2 : 1, 1, "");
}

void LateRound() {
  Screen();
  ShowManyEffects();
  PvpHistoryCardController& played = Singleton<PvpHistoryCardController>::Ref();
  // Queues as many cards as the history may hold, going round the six of kHand. Cards 0, 3, 6 and
  // so on are put down to the other side, the rest to mine.
  for (int i = 0; i < PvpHistoryCardController::MaxHistoryCardCount; ++i)
    played.AddHistoryCardForWait(SampleCard(kHand[i % kHand.size()], 900 + i, Battle().GetMyTeam()->TeamId),
                                 i % 3 ? TeamType::My : TeamType::Other);
  played.ExecuteHistoryCard();
  Wait(0.5f);
  Singleton<HeroVoiceTipsController>::Ref().PlayHeroVoice(Battle().GetMyTeam()->Roles[1]->CellId,
                                                          HeroVoiceEnum::Voice1);
}

void DealOpeningHand() {
  engine::Object::Create("QuietScene").Add<QuietScene>();
  BeginSampleBattle(0);
  PvpCardModel& cards = Cards();
  const std::string me = Battle().GetMyTeam()->TeamId;
  for (int i = 0; i < 4; ++i) {
    // The cards go into the model before the layer is shown, and so does InitEndTime below; the
    // battle itself begins with no cards in hand.
    cards.InitCards[TeamType::My].push_back(SampleCard(kHand[i], i + 1, me));
    cards.InitCards[TeamType::My].back().set_ty(static_cast<int>(PVP::CardEventType::InitCardBegin));
  }
  cards.InitCards[TeamType::Other] = cards.InitCards[TeamType::My];
  // The other side gets copies of the same four cards. The added 9 keeps their uids apart from
  // mine, so that a uid still names a single card.
  for (Protocol::BCard& card : cards.InitCards[TeamType::Other]) card.set_uid(card.uid() + "9");
  cards.InitEndTime = SecondsFromNow(13);
  Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
}

void OpeningHand() {
  DealOpeningHand();
  // The third card needs its view before it can be clicked, and the views come only while the
  // world runs. Without a PvpCardView the click is left out.
  Wait(1.5f);
  if (auto* view = dynamic_cast<PvpCardView*>(Cards().GetCards(TeamType::My)[2]->CardView.Get()))
    view->OnClickCard(nullptr);
}

/// Of his first battle.
void FirstOpeningHand() {
  // Cleared before the hand is dealt, so that whatever opens with it already finds no arena data.
  Singleton<NewArenaModel>::Ref().newArena = nullptr;
  DealOpeningHand();
}

void OfferedCards() {
  Screen();
  Wait(1.2f);
  Protocol::ShowChooseCardEvent offer;
  offer.set_teamid(Battle().GetMyTeam()->TeamId);
  offer.set_ty(1);
  // Takes the last three of kHand, 10041, 3001 and 10032, with the numbers 90 to 92.
  for (int i = 0; i < 3; ++i) *offer.add_cards() = SampleCard(kHand[i + 3], 90 + i, offer.teamid());
  google::protobuf::Any event;
  // The controller takes the offer packed in an Any. It is put into the cache first and played
  // from there by the next call.
  event.PackFrom(offer);
  Singleton<PvpChooseCardController>::Ref().AddChooseCardEventCache(event);
  Singleton<PvpChooseCardController>::Ref().PlayChooseCardEvent();
}

/// A tap on a hero tells about him.
void HeroTip() {
  Screen();
  const PVP::RolePtr hero = Battle().GetMyTeam()->Roles[0];
  // The talent's id is built from the hero's: hero 101 would get talent 1011.
  hero->TalentID = hero->Id * 10 + 1;
  hero->Equips = {std::make_shared<EquipCard>(2003, 4, 0)};
  // The first entry names std::tuple, and the braced ones after it take their type from it. A new
  // row therefore needs an int, an int, a string and a float, in this order.
  for (const auto& [id, turns, key, value] : {std::tuple{501, 2, "LE1", 0.3f},
                                              {509, 2, "LE21", 3.f},
                                              {2003, 99, "LE2", 1.f},
                                              {512, 0, "LE13_0", -1.f},
                                              {515, 99, "LE6", -0.5f},
                                              {516, 99, "LE5_1", 0.25f}}) {
    auto state = std::make_shared<PVP::State>();
    state->StateCfgId = id;
    state->NowStack = id == 516 ? 2 : 1;  // two have fallen
    state->NowDuration = static_cast<float>(turns);
    state->Owner = hero->CellId;
    state->Seqtypes = {key};
    state->Seqvalues = {value};
    // The states go straight into the model and no message tells of them; they are there when the
    // tap comes.
    hero->Buffs.push_back(state);
  }
  Wait(1.5f);
  const auto& places = engine::World::Get().FindComponent<PvpFightRoot>()->heroPositions;
  const engine::HitBox& body = *places[hero->Pos]->heroCollider;
  // The middle of the hero's collider is projected to screen pixels and then divided by the design
  // scale, since FromBelow expects design units: 600 pixels at scale 1.5 are 400.
  engine::Vec2 breast(StageView::SceneCamera()->WorldToScreen(body.Object().LocalToWorld(body.center)));
  breast /= engine::DesignScale();
  engine::Input::Get().Press(FromBelow(breast.x, breast.y));
  Wait(0.1f);
  engine::Input::Get().Release(FromBelow(breast.x, breast.y));
}

/// A turn begins, so late that everybody is tired.
void Turn(bool mine) {
  Screen();
  Wait(1.5f);
  PvpSceneModel& battle = Battle();
  battle.RoundNum = 10;
  // The round and the team are changed at once, but the message follows 0.55 seconds later, so its
  // listeners already read the new turn from the model.
  battle.SetCurrentTeamID((mine ? battle.GetMyTeam() : battle.GetOtherTeam())->TeamId);
  engine::World::Get().FindComponent<PvpFightRoot>()->Invoke(
      "turn", 0.55f, 0, [] { MessageCenter::DispatchMessage(PVP::CardEvent::EventTurnEvent); });
}

void ShowGiveUp() {
  Screen();
  Wait(1.5f);
  Singleton<DebugController>::Ref().OnClickExit();
}

/// The list is open, and both sides have said something.
void Emojis() {
  Screen();
  Wait(1.5f);
  auto* emojis = engine::World::Get().FindComponent<UIBattleEmojiView>();
  const auto& all = Singleton<CollectingModel>::Ref().BattleEmojis();
  // The list must hold at least ten emojis, as the seventh and the tenth are played.
  emojis->PlayEmoji(all[6], true);
  emojis->PlayEmoji(all[9], false);
  emojis->OnEmojiClicked();
}

/// Where else battles are fought.
void In(const BattlePlace& place) {
  // The scenery is switched before the battle starts on it. Without sceneObjRoot nothing is shown
  // at all, not even the usual screen.
  const engine::Object* stage = engine::World::Get().Find("sceneObjRoot");
  if (!stage) return;
  for (Scenery* scenery : stage->GetAllBelow<Scenery>()) scenery->Show(place);
  Screen();
}

std::map<std::string, std::function<void()>> Screens() {
  // Makes a setup in which the given flag of the model is set and the player is the watcher. The
  // flag is captured by value, because the closure runs long after this call has returned.
  const auto as = [](bool PvpSceneModel::* role) {
    return [=] {
      Screen([=](PvpSceneModel& battle) {
        battle.*role = true;
        battle.WatcherUserID = Singleton<PlayerModel>::Ref().AccountInfo.userId;
      });
      Singleton<PvpInitCardController>::Ref().ClearInitCard();
    };
  };
  return {{"UI_Battle_MainLayer_Prefab", [] { Screen(); }},
          {"battle.late", LateRound},
          {"battle.hand.full", [] { Screen({}, 9); }},
          {"battle.hand.browse", BrowseFullHand},
          {"battle.replay", as(&PvpSceneModel::IsTv)},
          {"battle.watch", as(&PvpSceneModel::IsWatch)},
          {"battle.give_up", ShowGiveUp},
          {"UI_Battle_TurnStartEffect", [] { Turn(true); }},
          {"UI_Battle_TurnTheirsEffect", [] { Turn(false); }},
          {"UI_Battle_DirectivitySkill_Dialog_Prefab", Target},
          {"UI_Battle_SuperSkill_Dialog_Prefab", [] { SuperTarget(0); }},
          {"battle.super.all", [] { SuperTarget(2); }},
          {"battle.super.late",
           [] {
             SuperTarget(2);
             ShowManyEffects();
           }},
          {"UI_Battle_InitCard_Dialog_Prefab", OpeningHand},
          {"battle.hint.opening", FirstOpeningHand},
          {"UI_Battle_ChooseCard_Dialog_Prefab", OfferedCards},
          {"UI_Battle_RoleInfo_Tips_Prefab", HeroTip},
          {"UI_Battle_EmojiBubble", Emojis}};
}
// Built while the program's globals are set up, before there is a world. Screens() may therefore
// only store closures and must not run one.
const ShotOf kScreens(Screens());

std::map<std::string, std::function<void()>> ShotsOfPlaces() {
  std::map<std::string, std::function<void()>> samples;
  // Each closure keeps a reference to its place, not a copy, so the list behind BattlePlaces() has
  // to outlive them.
  for (const BattlePlace& place : BattlePlaces())
    samples["battle.in." + std::string(place.name)] = [&place] { In(place); };
  return samples;
}
const ShotOf kInPlaces(ShotsOfPlaces());

}  // namespace

}  // namespace Game
