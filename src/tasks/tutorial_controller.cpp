/*
 * Leads from one tutorial level to the next and at last into the lobby. RequestTutorialLevel asks
 * the server for a battle, and the push at its end reaches HearTutorialEnd, which stores progress,
 * awards and result. TriggerTutorial then chains film, profiles and instruction, each screen
 * receiving the next step as its callback, until OnNext asks for another level or leaves. All of
 * them read the shared TutorialModel, so the push has to update it before any step is chosen.
 */
#include "tasks/tutorial_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/perform/pvp_scene.h"
#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "foundation/after_event.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "model/player/tutorial_model.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "net/from_server.h"
#include "proto/proto_Request/TutorialRequest.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "publisher/sdk_manager.h"
#include "tasks/interludes.h"
#include "tasks/story_controller.h"
#include "tasks/ui_story_layer.h"
#include "tasks/ui_tutorial_level_first_card_layer.h"
#include "tasks/ui_tutorial_level_reward_layer.h"
#include "ui/award/award_controller.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

// The levels, and the steps between them. The hints stand in tutorial_hints.cpp.

namespace Game {

// The controller is fetched when the event comes, not while static objects are still being made.
// The event says nothing about levels; the method called checks for that itself.
static const AfterEvent kLessonAnew(kMayGoOn, [] {
  Singleton<TutorialController>::Ref().RequestTutorialLevelOnReconnect();
});

namespace {

constexpr int kInterlude = Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_GRAY | Intent::ACTION_ANIM_NONE;

TutorialModel& Progress() {
  return Singleton<TutorialModel>::Ref();
}

void EnterLobby() {
  GameSceneManager::Instance().EnterHomeScene(true);
}

/// A screen that hands on when it closes. One that cannot be shown does so at once: the road never ends here.
void ShowInterlude(const LayerType& type, Bundle extras, const Action& callback) {
  // The callback is put into the bundle and also kept here, because only the outcome of ShowLayer
  // decides which of the two is used. An empty callback is allowed and simply ends the chain.
  if (!LayerManager::ShowLayer(type, kInterlude,
                               std::move(extras.Put(UITutorialInterlude::kCallback, callback))) &&
      callback)
    callback();
}

/// What no profile screen shows: the lobby tells of it.
std::shared_ptr<const Awards> WithoutCards(const Awards& awards) {
  auto others = std::make_shared<Awards>();
  for (const Protocol::CAwardMsg& award : awards) {
    const auto* item = Cfg_Item_JsonReader::GetConfig(award.originaward().bagitem().itemid());
    // An item that the table does not know counts as None and is kept, so the lobby still tells of
    // it.
    const ItemType type = item ? item->GetItemType() : ItemType::None;
    if (type != ItemType::Hero && type != ItemType::Equip && type != ItemType::Battle) *others->Add() = award;
  }
  return others;
}

}  // namespace

// ---------------------------------------------------------------- the levels

void TutorialController::OnReq2201(int id, ReplyAction callback) {
  Protocol::request2201 request;
  request.set_tutorialid(id);
  Ask(request, std::move(callback));
}

void TutorialController::OnReq2203(ReplyAction callback) {
  Ask(Protocol::request2203(), std::move(callback));
}

void TutorialController::RequestTutorialLevel() {
  // Passes no callback: kTutorialLevel hears the reply and updates the progress.
  OnReq2201(Progress().CurTutorialLevel());
}

void TutorialController::RequestTutorialLevelOnReconnect() {
  if (!Progress().IsTutorialLevel()) return;
  // Leaves the old battle before the new one is asked for, so that the level does not start on top
  // of its remains.
  Singleton<PvpSceneController>::Ref().ExitFight();
  RequestTutorialLevel();
}

namespace {

void HearTutorialLevel(const Protocol::response2201& reply) {
  // A reply without a tutorial leaves the progress as it is.
  if (reply.has_tutorial()) Progress().Update(TutorialModel::ParseTutorial(reply.tutorial()));
}
const FromServer kTutorialLevel(2201, HearTutorialLevel);

// Handles the end of a level, whether it was fought or skipped. Progress and lineup are taken over
// before the branches, since OnNext and the last check here go by the new count.
void HearTutorialEnd(const Protocol::response2202& push) {
  TutorialController& tutorial = Singleton<TutorialController>::Ref();
  const auto awards = AwardController::OnRefreshAward(push.awards());
  // An empty list means no news and must not wipe the progress. The number reported is one less
  // than the entries: 3 of them report 2.
  if (!push.tutorials().empty()) {
    Progress().InitTutorial(push.tutorials());
    SDKManager::AddSDKEvents("reportTutorialLevel", static_cast<float>(push.tutorials_size() - 1));
  }
  Singleton<TeamLineupModel>::Ref().InitTeamLineup(push.lups());
  AudioMgr::StopEffect();
  tutorial.CloseTutorial(true);
  const bool skipped = push.skiptype() == 1 || push.skiptype() == 2;
  // A skipped level has no result to show: the battle is left and the next step follows at once.
  if (skipped) {
    Singleton<PvpSceneController>::Ref().ExitFight();
    tutorial.OnNext();
  } else {
    constexpr int kAtOnce = 2;
    const bool won = push.res() == 1;
    std::any cards;
    if (awards) {
      // Otherwise `cards` stays an empty std::any, which the Victory step takes as no cards at
      // all.
      if (push.skiptype() == 0) cards = TutorialController::Cards(awards->CreateCardDetailList());
      Progress().Awards = WithoutCards(push.awards());
    }
    Singleton<PlayerModel>::Ref().BaseInfo.battleCount = push.battlecount();
    PvpSceneModel& battle = Battle();
    // Status and result are stored before BattleEndEvent goes out, so that its listeners find them
    // in place.
    battle.battleStatus = won ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
    battle.SetBattleResult(won, push.endtype() == kAtOnce, PVP::BattleType::PVPTutorial, cards);
    if (push.endtype() == kAtOnce) tutorial.ShowUIBattleResultLayer(won, cards, PVP::BattleType::PVPTutorial);
    MessageCenter::DispatchMessage(PVP::RoleEvent::BattleEndEvent);
  }
  if (!Progress().IsTutorialLevel()) SDKManager::AddSDKEvents("reportFinishGuide");
}
const FromServer kTutorialEnd(2202, HearTutorialEnd);

}  // namespace

// Reads the stored progress instead of counting by itself, so the same call repeats a level for as
// long as the count has not moved on. Past the last level a newcomer is first asked for his name,
// and the lobby follows as the next step.
void TutorialController::OnNext() {
  if (Progress().CurTutorialLevel() < TutorialModel::Count) return RequestTutorialLevel();
  if (Singleton<PlayerModel>::Ref().BaseInfo.isNewbie)
    TriggerTutorial(TutorialType::ForceChangeName, {.next = &EnterLobby});
  else
    EnterLobby();
}

void TutorialController::OnStartFight() {
  lesson_picture_ = nullptr;
  // Without a scene there is nothing to start, and the call merely lets go of the picture.
  if (PvpScene* scene = PvpScene::Instance()) scene->StartFight();
}

void TutorialController::ShowUIBattleResultLayer(bool isWin, const std::any& resultExtra,
                                                 PVP::BattleType type) {
  Singleton<PvpSceneController>::Ref().ShowBattleResultLayer(type, isWin, resultExtra);
}

bool TutorialController::NeedPauseState() {
  return Progress().IsTutorialLevel();
}

void TutorialController::Log(int position, int tutorialLevel) {
  ReportTutorialStep(position, tutorialLevel);
}
void TutorialController::LogByStep(int stepId) {
  ReportStep(stepId);
}

// ---------------------------------------------------------------- the steps

bool TutorialController::HasMissedLesson() const {
  // Both conditions are needed: `taught_` is set when the instruction closes, and a half round of
  // 1 or more means that the battle is under way, too late for a lesson.
  return !taught_ && Battle().halfRoundNum < 1;
}

void TutorialController::TriggerTutorial(TutorialType type, Params params) {
  // Read once and captured by value, because the scene may finish loading much later. For Victory
  // the push has already moved the count, so this is the level to come and its film is the one
  // shown.
  const int level = Progress().CurTutorialLevel();
  GameSceneManager& scenes = GameSceneManager::Instance();
  constexpr const char* kBundle = "assets/hotres/ui/ui_tutoriallevel.bundle";
  switch (type) {
    case TutorialType::PlayingInstrution:
      return ShowPlayingInstrutionLayer(level, [this] {
        // Set when the instruction closes, not when it opens: somebody cut off while reading still
        // counts as having missed the lesson.
        taught_ = true;
        OnStartFight();
      });
    case TutorialType::Defeat:
      return OnNext();
    case TutorialType::Victory:
      LayerManager::Close(LayerType::UI_Tutorial_Victory_Prefab);
      return scenes.EnterCommonScene(kBundle, [this, level, cards = std::move(params.cards)] {
        // The pointer form of any_cast gives null for an empty or foreign value instead of
        // throwing.
        const auto* won = std::any_cast<Cards>(&cards);
        // Without cards and with levels left, the film leads straight on. After the last level an
        // empty list goes through the profiles, which pass it on at once to the reward screen.
        if (!won && Progress().IsTutorialLevel()) return ShowUIVideoLayer(level, [this] { OnNext(); });
        ShowCardProfileLayer(won ? *won : Cards(), [this] {
          Progress().IsTutorialLevel() ? OnNext() : ShowUIRewardLayer(Company());
        });
      });
    case TutorialType::Begin:
      // Each level starts untaught; left over from the battle before, the flag would hide a missed
      // lesson.
      taught_ = false;
      // Asked for before the film so that it can load meanwhile, and held until OnStartFight.
      // Level 2 looks for "UI_Tutorial_Illustration_2".
      lesson_picture_ = engine::FindSprite(fmt::format("UI_Tutorial_Illustration_{}", level));
      return scenes.EnterCommonScene(
          kBundle, [this, level, next = std::move(params.next)] { ShowUIVideoLayer(level, next); });
    case TutorialType::ForceChangeName:
      return scenes.EnterCommonScene("assets/hotres/ui/ui_separated.bundle",
                                     [this, next = std::move(params.next)] { ChangeName(next); });
    default:
      ShowUITutorialLayer(type, std::move(params));
  }
}

void TutorialController::ChangeName(Action next) {
  // Runs when the story ends, or inside Trigger itself when there is no story to tell.
  const auto ended = [this, next] {
    UnregisterStoryEvent();
    // Where nobody could ask him he keeps the name that he has, or this would go on forever.
    Singleton<PlayerModel>::Ref().BaseInfo.isNewbie = false;
    if (next) next();
  };
  // On false `ended` has already run. Registering after that would leave listeners that nobody
  // takes away.
  if (!Singleton<StoryController>::Ref().Trigger(StoryController::StoryType::ChangeName, ended)) return;
  RegisterStoryEvent();
  LogByStep(10601);
}

void TutorialController::RegisterStoryEvent() {
  // Removing first keeps a second call from adding the listeners twice, which would report each
  // step double.
  UnregisterStoryEvent();
  using Self = TutorialController;
  MessageCenter::AddMsgListener(UIStoryLayer::OptionViewAppearedEvent, this,
                                &Self::OnStoryOptionViewAppearedEvent);
  MessageCenter::AddMsgListener(UIStoryLayer::OptionClickedEvent, this, &Self::OnStoryOptionClickedEvent);
  MessageCenter::AddMsgListener(UIStoryLayer::ViewWillDismiss, this, &Self::OnStoryViewWillDismiss);
}
void TutorialController::UnregisterStoryEvent() {
  MessageCenter::RemoveMsgListener(typeid(*this));
}
void TutorialController::OnStoryOptionViewAppearedEvent() {
  LogByStep(10602);
}
void TutorialController::OnStoryOptionClickedEvent() {
  LogByStep(10603);
}
void TutorialController::OnStoryViewWillDismiss() {
  LogByStep(10607);
}

// ---------------------------------------------------------------- screens

void TutorialController::ShowChangeNameLayer(Action callback) {
  ShowInterlude(LayerType::UI_Tutorial_ChangeName, {}, callback);
}

void TutorialController::ShowPlayingInstrutionLayer(int level, Action callback) {
  ShowInterlude(LayerType::UI_TutorialLevel_Playing_Instrution,
                Bundle().Put(UITutorialInterlude::kTutorialLevel, level), callback);
}

void TutorialController::ShowUIVideoLayer(int level, Action callback) {
  ShowInterlude(LayerType::UI_TutorialLevel_Video, Bundle().Put(UITutorialInterlude::kTutorialLevel, level),
                callback);
}

void TutorialController::ShowCardProfileLayer(const Cards& cards, Action callback) {
  // Picks one kind and drops null cards on the way; a card of any other kind appears on none of
  // the three screens.
  const auto of = [&](CardDetailType kind) {
    Cards some;
    std::ranges::copy_if(cards, std::back_inserter(some),
                         [&](const CardDetailPtr& card) { return card && card->ty == kind; });
    return some;
  };
  // The later lists are copied into the callbacks, as `cards` may be gone by the time a screen
  // closes. With two heroes and an item, the hero screen comes first, the empty equipment list is
  // passed over, and the item screen leads to `callback`.
  ShowClassifiedCardProfileLayer(
      of(CardDetailType::HeroCard),
      [this, equipment = of(CardDetailType::EquipCard), items = of(CardDetailType::ItemCard), callback] {
        ShowClassifiedCardProfileLayer(
            equipment, [this, items, callback] { ShowClassifiedCardProfileLayer(items, callback); });
      });
}

// Expects cards of one kind with a first one that is not null. An empty list shows nothing and
// hands on at once, which lets ShowCardProfileLayer chain all kinds without asking which are
// there.
void TutorialController::ShowClassifiedCardProfileLayer(const Cards& cards, Action callback) {
  if (cards.empty()) {
    if (callback) callback();
    return;
  }
  const LayerType* type = &LayerType::UI_TutorialLevel_Hero_Profile_1;
  const CardDetailType kind = cards.front()->ty;
  if (kind == CardDetailType::ItemCard) type = &LayerType::UI_TutorialLevel_Item_Profile;
  if (kind == CardDetailType::EquipCard) type = &LayerType::UI_TutorialLevel_Equip_Profile;
  // Heroes keep the first screen only while the progress stands at Level2; at any other level they
  // get the second.
  if (kind == CardDetailType::HeroCard && Progress().CurTutorialLevel() != TutorialModel::Level2)
    type = &LayerType::UI_TutorialLevel_Hero_Profile_2;
  ShowInterlude(*type, Bundle().Put(UITutorialLevelProfileBaseLayer::CardDetailListKey, cards), callback);
}

void TutorialController::ShowUIFirstCardLayer(Action callback) {
  LayerManager::ShowLayer(LayerType::UI_TutorialLevel_FirstCard_Prefab,
                          Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_BLUR | Intent::ACTION_ANIM_NONE,
                          Bundle().Put(UITutorialLevelFirstCardLayer::kDone, std::move(callback)));
}

void TutorialController::ShowUIPreludeTaskLayer() {
  // The fight normally begins from the map. If the map cannot be shown, the waiting battle has to
  // be started here or it would wait on.
  if (!LayerManager::ShowLayer(LayerType::UI_TutorialLevel_Prelude_Task_Prefab, kInterlude)) OnStartFight();
}

void TutorialController::ShowUIRewardLayer(const Cards& cards) {
  // Both ways end in OnNext: directly without cards, otherwise when the screen closes.
  if (cards.empty()) return OnNext();
  ShowInterlude(LayerType::UI_TutorialLevel_Reward_Prefab,
                Bundle().Put(UITutorialLevelRewardLayer::CardDetailListKey, cards), [this] { OnNext(); });
}

// Takes no callback, because this layer does not lead on: the Victory step closes it before it
// changes the scene.
void TutorialController::ShowVictoryLayer(int level) {
  LayerManager::ShowLayer(LayerType::UI_Tutorial_Victory_Prefab,
                          Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE,
                          Bundle().Put(UITutorialInterlude::kTutorialLevel, level));
}

// Takes the heroes from the lineup of the Level4 row. A missing row gives an empty list and an id
// without a card is left out; ShowUIRewardLayer copes with both.
TutorialController::Cards TutorialController::Company() {
  Cards heroes;
  if (const auto* act = Cfg_NewerLevel_JsonReader::GetConfig(TutorialModel::Level4))
    for (const int hero : act->lineUpHeroes)
      if (CardDetailPtr card = CreateSingleCardDetail(hero, 0, -1, 0, 1)) heroes.push_back(std::move(card));
  return heroes;
}

}  // namespace Game
