/*
 * Carries each battle event from the server to what changes on the screen. Arriving events are
 * queued in FightModel; PopMsg takes out the oldest, ExecutePopMsg finds its handler by the
 * message's type name, and Unpack parses it and calls the matching Apply. The handlers then update
 * the battle's model, hand cards to the card player, or build performances in FightModel, which
 * ShowFight advances frame by frame. The controller has no fields of its own: queue, fragments and
 * performances belong to FightModel. Live events additionally pass through the DoSomethingFor
 * functions on arrival, before they are queued.
 */
#include "battle/core/fight_controller.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <unordered_map>

#include "battle/core/battle_events.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

using PVP::CardEvent;
using PVP::CardEventType;
using PVP::RoleEvent;
using PVP::TeamType;

namespace {

FightModel& Fight() {
  return Singleton<FightModel>::Ref();
}
PvpNCardController& CardPlayer() {
  return Singleton<PvpNCardController>::Ref();
}

// --- what happens as soon as the server has said it

void DoSomethingForCard(const Protocol::CardGroupEvent& event) {
  PvpCardModel& model = Cards();
  const auto first = [&](CardEventType ty) {
    return std::find_if(event.cards().begin(), event.cards().end(),
                        [&](const Protocol::BCard& card) { return card.ty() == static_cast<int>(ty); });
  };
  // For the other side one group raises the count by one at most, however many of its cards are
  // removals.
  if (!Battle().IsMyTeam(event.teamid())) {
    if (first(CardEventType::RemoveCard) != event.cards().end()) model.AddPlayEnemyFlopCardCount();
    return;
  }
  // Unlocks before looking for a replaced card, because a group of my side without one returns
  // early and would otherwise leave the hand locked.
  Hand().UnLock(HandLock::Answer);
  const auto replaced = first(CardEventType::ReplaceCard);
  if (replaced == event.cards().end()) return;
  if (const PVP::CardPtr card = model.GetCard(replaced->uid())) card->ServerReplaceCard = true;
}

// Tells listeners about a death on arrival, ahead of the blow that shows it. The hero's status is
// not set here; SkillEffectPerform::AddRoleEvent does that once the event has its turn.
void DoSomethingForRoleAttr(const Protocol::AttributeEvent& event) {
  // Type 1 is HP in the table of KindOf, and fvalue is the value after the change, so a hero who
  // falls from 30 to 0 passes and one who falls to 5 does not.
  if (event.ty() != 1 || event.fvalue() != 0) return;
  const PVP::RolePtr role = Battle().GetRole(event.defcell());
  if (!role) return;
  engine::LogUsual("role die!! {0}, {1}", role->Name, static_cast<int>(role->Status()));
  MessageCenter::DispatchMessage(CardEvent::CardOwnerDieEvent, role->CellId);
}

// --- what happens when it is its turn to be shown

void Apply(const Protocol::AttributeEvent& event) {
  Fight().AddEvent(event);
}
void Apply(const Protocol::StateEvent& event) {
  Fight().AddEvent(event);
}

void Apply(const Protocol::ReplaceCellEvent& event) {
  Fight().AddEvent(event);
}

void Apply(const Protocol::TurnEvent& event) {
  // Comes first, since TryPlayFight starts nothing while any performance is still being built.
  Fight().FinishForgotten();
  Battle().SetCurrentTeamID(event.teamid());
  if (const PVP::TeamPtr team = Battle().GetTeam(event.teamid())) {
    // One number fills all four fields: an event with mp 5 leaves current and maximum mana at 5,
    // for the client's pair as well.
    team->Mananow = team->Manamax = team->ClientMananow = team->ClientManamax = event.mp();
    team->CardLibraryNum = team->CardNum = event.cardnum();
    team->RoundTime = event.roundtime();
  }
  // Each new turn leaves less of what lasts.
  for (const PVP::RolePtr& role : Battle().GetAllRoles())
    for (const PVP::StatePtr& state : role->Buffs) {
      // Buffs are matched by uid. One that the event does not list is not removed; it is marked as
      // lasting for good.
      const auto told = std::ranges::find(event.states(), state->Uid, &Protocol::BState::uid);
      state->NowDuration = told == event.states().end() ? PVP::State::kForGood : told->nowduration();
    }
  // Sent last, so that listeners read the new team, mana and durations.
  MessageCenter::DispatchMessage(CardEvent::EventTurnEvent);
}

// Any team id but my own is taken for the other side. isMine implies that mine is set, which is
// why the last line uses it without another test.
void Apply(const Protocol::CardLibEvent& event) {
  const PVP::TeamPtr mine = Battle().GetMyTeam();
  const bool isMine = mine && mine->TeamId == event.teamid();
  if (const PVP::TeamPtr team = isMine ? mine : Battle().GetOtherTeam()) {
    team->CardLibraryNum = event.num();
    // Type 0 sets the total outright; other types can only raise it. With a total of 20, a num of
    // 18 leaves 20 and a num of 22 makes it 22.
    team->CardNum = event.ty() == 0 ? event.num() : std::max(team->CardNum, event.num());
  }
  MessageCenter::DispatchMessage(RoleEvent::UpdateUIStateEvent);
  if (isMine) mine->OnCardLibraryChanged(event.cards());
}

void Apply(const Protocol::ReplaceCardEvent& event) {
  Protocol::BCard card = event.newcard();
  // The type is overwritten on a copy, so that a single replacement takes the same way through the
  // card player as a group of cards.
  card.set_ty(static_cast<int>(CardEventType::ReplaceCard));
  CardPlayer().AddCard2Cache({card}, "", Battle().SideOf(event.teamid()));
  CardPlayer().PlayCard();
}

void Apply(const Protocol::CardGroupEvent& event) {
  // Cards that belong to the use of a skill wait inside its performance, and CardEventInfo::Play
  // passes them on later. Those without a uid go to the card player right away.
  if (!event.skuid().empty()) return Fight().AddEvent(event);
  CardPlayer().AddCard2Cache({event.cards().begin(), event.cards().end()}, "",
                             Battle().SideOf(event.teamid()));
  CardPlayer().PlayCard();
}

void Apply(const Protocol::ShowPkgStartFragment& event) {
  Fight().BeginDamage(event.skillid(), event.uid());
}
void Apply(const Protocol::ShowPkgEndFragment& event) {
  Fight().EndDamage(event.skillid());
}
void Apply(const Protocol::SkillStartFragment& event) {
  Fight().CreatePerform(event.skuid(), event.skcfgid());
}
// The message tells that the performance is completely built, not that it has been seen.
void Apply(const Protocol::SkillEndFragment& event) {
  Fight().FinishBuildPerform(event.skuid(), event.atkcell());
  MessageCenter::DispatchMessage(CardEvent::EventSkillEndFragmentd);
}

// Pops whatever lies on top and compares afterwards. If a trigger ends while a talent is on top,
// the talent is gone from the stack and a warning is all that follows. kNames is indexed by the
// popped value and must keep the order of FightFragment.
void End(FightFragment fragment, std::string_view name) {
  static constexpr std::string_view kNames[] = {"None", "Talent", "Normal", "Trigger"};
  const FightFragment popped = Fight().PopFightFrament();
  if (popped != fragment)
    engine::LogWarning("OnMsg{}EndFragment Error! pop {}!!", name, kNames[static_cast<size_t>(popped)]);
}

void Apply(const Protocol::TalentStartFragment&) {
  Fight().PushFightFrament(FightFragment::Talent);
}
void Apply(const Protocol::TalentEndFragment&) {
  End(FightFragment::Talent, "Talent");
}
void Apply(const Protocol::NormalStartFragment&) {
  Fight().PushFightFrament(FightFragment::Normal);
}
void Apply(const Protocol::NormalEndFragment&) {
  End(FightFragment::Normal, "Normal");
}
void Apply(const Protocol::TriggerStartFragment& event) {
  Fight().PushFightFrament(FightFragment::Trigger);
  Fight().mTrigger = event.trigger();
}
void Apply(const Protocol::TriggerEndFragment& event) {
  End(FightFragment::Trigger, "Trigger");
  Fight().mTrigger.clear();
  // Counts up first and then halves as a whole number: half rounds 2 and 3 both give round 1, and
  // 4 gives round 2. Other triggers leave both counters alone.
  if (event.trigger() == "trigger_turn_start") Battle().RoundNum = ++Battle().halfRoundNum / 2;
}

void Apply(const Protocol::CardEndFragment&) {
  MessageCenter::DispatchMessage(CardEvent::EventCardEndFragment);
}

// Packs the typed event again, so that one cache can hold both kinds of choice in the order of
// their coming.
void Offer(const google::protobuf::Message& event) {
  google::protobuf::Any packed;
  packed.PackFrom(event);
  Singleton<PvpChooseCardController>::Ref().AddChooseCardEventCache(packed);
  Singleton<PvpChooseCardController>::Ref().PlayChooseCardEvent();
}
void Apply(const Protocol::ShowChooseCardEvent& event) {
  Offer(event);
}
void Apply(const Protocol::ShowChooseOneEvent& event) {
  Offer(event);
}

void Apply(const Protocol::ResumeMPEvent& event) {
  const PVP::TeamPtr mine = Battle().GetMyTeam();
  // The other side's mana is ignored here. For mine the current values change and the maximum
  // stays.
  if (!mine || mine->TeamId != event.teamid()) return;
  mine->Mananow = mine->ClientMananow = event.mp();
  MessageCenter::DispatchMessage(RoleEvent::UpdateMpEvent);
}

void Apply(const Protocol::StartFightEvent& event) {
  CardPlayer().AddStartFightCache(event);
  CardPlayer().PlayCard();
}
void Apply(const Protocol::EmtyCardLibEvent& event) {
  MessageCenter::DispatchMessage(RoleEvent::EmtyCardLibEvent, event.skillid());
}
// Fills the cache without calling PlayCard, unlike the handlers of card groups; the same goes for
// dead cards below.
void Apply(const Protocol::ShowCardInLibEvent& event) {
  CardPlayer().AddCardInLibCardCache(event);
}
void Apply(const Protocol::ShowCardDeadEvent& event) {
  CardPlayer().AddDeadCardCache(event);
}

void Apply(const Protocol::ErrEvent& event) {
  constexpr int kPlayRefused = 6;
  // Other errors, or a refusal that arrives outside my turn, leave this lock as it is. The card
  // below is given back in either case.
  if (event.ty() == kPlayRefused && Battle().CheckTurnMe()) Hand().UnLock(HandLock::Answer);
  // The card left the hand when it was played: without this nobody would ever see it again, also when the
  // turn has ended meanwhile.
  if (const PVP::CardPtr card = Cards().GiveBack()) {
    CardPlayer().CreateCardView(card, TeamType::My);
    // Sorting the hand is left to the callback that the animation receives; it does not happen at
    // this point.
    PVP::Stage::Cards().PlayNoMoveAddCardAnimNoEffect(card, TeamType::My,
                                                      [] { CardPlayer().ReOrderCardSibling(TeamType::My); });
    MessageCenter::DispatchMessage(RoleEvent::UpdateMpEvent);
  }
  // The text's key ends in the error's number, so type 6 reads ui_fight_errorcode_6. The toast
  // appears whether or not a card came back.
  PVP::Stage::Screens().ShowToast(
      LanguageMgr::LanguageUI("ui_fight_errorcode_" + std::to_string(event.ty())));
}

// Writes the value straight into the model, with no performance and no message; an unknown cell is
// skipped.
void Apply(const Protocol::HeroHpEvent& event) {
  if (const PVP::RolePtr role = Battle().GetRole(event.cellid())) role->CurHp = event.hpnow();
}

// Nothing to show.
void Apply(const Protocol::EndRoundEvent&) {}
// The empty handlers still stand in the table of ExecutePopMsg, which would otherwise warn about
// these types.
void Apply(const Protocol::CardStartFragment&) {}
void Apply(const Protocol::UseCardEvent&) {}

// The type of Event picks the Apply overload at compile time. An event that cannot be parsed is
// logged and dropped, and the queue goes on with the next.
template <class Event>
void Unpack(const google::protobuf::Any& any) {
  Event event;
  if (any.UnpackTo(&event))
    Apply(event);
  else
    engine::LogError("A broken event: {0}", any.type_url());
}

using Handlers = std::unordered_map<std::string_view, void (*)(const google::protobuf::Any&)>;

// Makes one entry for each type in the list. The keys are views of the descriptors' names, which
// live as long as the generated message types, so nothing needs copying.
template <class... Event>
Handlers HandlersOf() {
  return {{Event::descriptor()->full_name(), &Unpack<Event>}...};
}

}  // namespace

void FightController::RecvPBFrameMsg(const Events& srvevents) {
  for (const google::protobuf::Any& any : srvevents) {
    engine::Guard("the arrival of a battle event", [&] {
      // Is compares just the type name, so events of other kinds are not parsed here.
      if (Protocol::CardGroupEvent cards; any.Is<Protocol::CardGroupEvent>() && any.UnpackTo(&cards))
        DoSomethingForCard(cards);
      if (Protocol::AttributeEvent value; any.Is<Protocol::AttributeEvent>() && any.UnpackTo(&value))
        DoSomethingForRoleAttr(value);
    });
    // Stands outside the guarded block and applies to every event, also to one that has just been
    // looked at: it is handled now in part, and once more in full when its turn comes.
    Fight().EnqueueFrameMsg(any);
  }
  engine::LogInfo("~~");
}

// Queues without the early handling, so nothing is unlocked, counted or announced on arrival.
void FightController::RecvPBFrameMsgTv(const Events& srvevents) {
  for (const google::protobuf::Any& any : srvevents) Fight().EnqueueFrameMsg(any);
  engine::LogInfo("~~");
}

void FightController::ClearMsg() {
  Fight().ClearMsg();
}

bool FightController::PopMsg() {
  // The word class is needed because the method BattleResult hides the type of the same name
  // inside this class.
  class BattleResult& result = Battle().battleResult;
  // Tested before anything is taken out, so the call that applies the last event does not open the
  // result; the next one does.
  if (result.HasResult && !result.IsShowResultImmd && !Fight().HasFrameMsg() &&
      PVP::Stage::Scene().GetState() != PVP::SceneState::EndFight) {
    engine::LogUsual("PopMsg ShowEnd....................");
    result.ShowEnd();
  }
  if (!Fight().HasFrameMsg()) return false;
  ExecutePopMsg(Fight().DequeueFrameMsg());
  // The queue is asked again after the handler ran, as a handler may have changed it.
  if (!Fight().HasFrameMsg()) CardPlayer().DoEnableSkillAction();
  return Fight().HasFrameMsg();
}

bool FightController::IsAtRest() const {
  return PVP::Stage::Scene().GetState() == PVP::SceneState::PostMsg && !Fight().HasFrameMsg() &&
         !Fight().IsPlaying() && !CardPlayer().IsCardPlaying() && !Hand().CheckLockCardTouch();
}

void FightController::ExecutePopMsg(const google::protobuf::Any& any) {
  using namespace Protocol;
  // Built once, on the first call. A new kind of event needs an Apply overload and a place in this
  // list; without the latter it ends in the warning below.
  static const Handlers handlers =
      HandlersOf<AttributeEvent, StateEvent, EndRoundEvent, TurnEvent, CardLibEvent, ReplaceCardEvent,
                 CardGroupEvent, ShowPkgStartFragment, ShowPkgEndFragment, SkillStartFragment,
                 SkillEndFragment, TriggerStartFragment, TriggerEndFragment, CardStartFragment,
                 CardEndFragment, ShowChooseCardEvent, ShowChooseOneEvent, ResumeMPEvent, StartFightEvent,
                 EmtyCardLibEvent, ShowCardInLibEvent, ShowCardDeadEvent, UseCardEvent, ErrEvent,
                 TalentStartFragment, TalentEndFragment, NormalStartFragment, NormalEndFragment,
                 ReplaceCellEvent, HeroHpEvent>();
  const std::string_view url = any.type_url();
  const size_t slash = url.rfind('/');
  // The name follows the last slash: a url ending in /Protocol.TurnEvent is looked up as
  // Protocol.TurnEvent. Without a slash it counts as unknown.
  const auto handler = slash == url.npos ? handlers.end() : handlers.find(url.substr(slash + 1));
  if (handler == handlers.end())
    engine::LogWarning("ExecutePopMsg error :{0}", url);
  else
    handler->second(any);
}

bool FightController::ShowFight() {
  return Fight().Play();
}

// True says that nothing is being built, not that something started: PrepareToPlay returns quietly
// when none waits. Open performances also stand in the waiting queue, so starting one earlier
// could play it half filled.
bool FightController::TryPlayFight() {
  if (Fight().HasBuildingPerform()) return false;
  Fight().PrepareToPlay();
  return true;
}

void FightController::ExitFight() {
  Fight().Clear();
}

void FightController::BattleResult(const std::string& missed) {
  MessageCenter::DispatchMessage(RoleEvent::BattleResultEvent);
  // The alert is for the case that no battle exists; otherwise the message above is all that
  // happens.
  if (!missed.empty() && !Battle().IsBattleExist) PVP::Stage::Screens().ShowAlert(missed);
}

}  // namespace Game
