/*
 * Queues batches of card records for both sides and replays them in order of arrival.
 * `AddCard2Cache` fills the queue, `PlayCard` sets `GoOn` going, `NextCache` moves the oldest
 * batch into `playing_`, and `PlayStep` takes one card or a group out of it for the method of that
 * kind. That method changes the hand in the card model, gives the picture to the stage and passes
 * on a callback that leads back to `GoOn`. Steps also read `playing_` for the skill's uid and for
 * how many cards are left. Nothing plays before `Start`, but batches may be queued earlier.
 */
#include "battle/core/pvp_n_card_controller.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/core/battle_events.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "foundation/battle_end.h"
#include "foundation/debug_model.h"
#include "foundation/fmod_component.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"

// The player of card events. Each step shows one card, or several that belong together, and ends with a
// `Once`: the next step begins when that runs. The values of cards stand in pvp_card_values.cpp.

namespace Game {

using Protocol::BCard;
using PVP::CardEventType;
using PVP::Once;
using PVP::StateType;
using PVP::TeamType;

namespace {

const AtBattleEnd kForgetPvpNCardController("PvpNCardController",
                                            [] { Singleton<PvpNCardController>::Ref().Clear(); });

PVP::CardStage& Pictures() {
  return PVP::Stage::Cards();
}

CardEventType How(const BCard& card) {
  return static_cast<CardEventType>(card.ty());
}

bool Has(const PVP::Card& card, std::initializer_list<std::string_view> keys) {
  return PvpBuffController::CheckBuffByTypesJustOne(card.Buffs, std::span(keys.begin(), keys.size()));
}

/// The number behind the last "@".
int PlaceOf(std::string_view cell) {
  // "7@2@5" gives 5. A cell without "@", or with a tail that can't be parsed, gives 0 and so sorts
  // behind every positive place.
  const size_t at = cell.rfind('@');
  int64_t place = 0;
  return at != cell.npos && engine::ParseText(cell.substr(at + 1), place) ? static_cast<int>(place) : 0;
}

}  // namespace

// ---------------------------------------------------------------- the hands' places

void PvpNCardController::InitMyCardAnimPos(Area area) {
  areas_[TeamType::My] = std::move(area);
  HideCardArea(false);
}

void PvpNCardController::InitEnemyCardAnimPos(Area area) {
  areas_[TeamType::Other] = std::move(area);
  HideEnemyCardArea(false);
}

// Passing false doesn't force the hand into view: the debug setting must allow it as well. Before
// the layer has set its area there is no hand object, and nothing happens.
void PvpNCardController::HideCardArea(bool isHide) {
  if (engine::Object* hand = areas_[TeamType::My].Cards.Get())
    hand->SetActive(!isHide && Singleton<DebugModel>::Ref().IsShowCard());
}

void PvpNCardController::HideEnemyCardArea(bool isHide) {
  if (engine::Object* hand = areas_[TeamType::Other].Cards.Get())
    hand->SetActive(!isHide && Singleton<DebugModel>::Ref().IsShowCard());
}

// ---------------------------------------------------------------- what waits

void PvpNCardController::AddCard2Cache(std::vector<BCard> cards, std::string_view uid, TeamType side) {
  // The highest place comes first, and within one place the lowest card id. Places 1, 3, 3 with
  // ids 20, 9, 5 become 3/5, 3/9, 1/20. `revol` is overwritten as the sort key, but a single card
  // keeps the value it came with.
  if (cards.size() > 1) {
    for (BCard& card : cards) card.set_revol(PlaceOf(card.cellid()));
    std::ranges::stable_sort(cards, [](const BCard& a, const BCard& b) {
      return a.revol() != b.revol() ? a.revol() > b.revol() : a.cardid() < b.cardid();
    });
  }
  PVP::CardCache cache;
  cache.Ty = side;
  // Kept apart from the list because the list shrinks while the batch plays. `RemoveCard` works
  // out a card's index from the difference.
  cache.CardNum = static_cast<int>(cards.size());
  cache.Cards = std::move(cards);
  cache.SkillUID = uid;
  cardDataCaches_.push_back(std::move(cache));
}

// The end of the opening is queued as a record that carries nothing but its kind, so it waits its
// turn behind the cards queued before it. The event's own data is parsed at once, not when that
// turn comes.
void PvpNCardController::AddStartFightCache(const Protocol::StartFightEvent& event) {
  BCard start;
  start.set_ty(static_cast<int>(CardEventType::StartFight));
  AddCard2Cache({start}, {}, TeamType::My);
  Cards().ParseInitFinishCardData(event);
}

namespace {

// Overwrites the kind in copies of the records, because `PlayStep` chooses the method by that
// field alone.
template <class Event>
std::vector<BCard> Marked(const Event& event, CardEventType how) {
  std::vector<BCard> cards(event.cards().begin(), event.cards().end());
  for (BCard& card : cards) card.set_ty(static_cast<int>(how));
  return cards;
}

}  // namespace

void PvpNCardController::AddCardInLibCardCache(const Protocol::ShowCardInLibEvent& event) {
  if (event.cards().empty()) return;
  AddCard2Cache(Marked(event, CardEventType::CardInLib), {}, Battle().SideOf(event.teamid()));
  PlayCard();
}

// While something plays, `NextCache` reaches these cards by itself. Otherwise they wait for the
// next `PlayCard`.
void PvpNCardController::AddDeadCardCache(const Protocol::ShowCardDeadEvent& event) {
  if (event.cards().empty()) return;
  AddCard2Cache(Marked(event, CardEventType::DeadCard), {}, Battle().SideOf(event.teamid()));
}

// Only lifts the bar. What was queued before still needs a `PlayCard` to begin.
void PvpNCardController::Start() {
  isRun_ = true;
}

// `steps_` and `again_` are left alone: they belong to the loop in `GoOn`, which may be further up
// the stack and resets them itself. Afterwards `Start` is needed again before anything plays.
void PvpNCardController::Clear() {
  ClearCardArea();
  cardDataCaches_.clear();
  playing_ = {};
  cardSkinData_.clear();
  isCardPlaying_ = isRun_ = false;
}

void PvpNCardController::PlayCard() {
  // Returning here loses nothing, since the queue is untouched. If a batch is playing, its chain
  // goes on to the queued ones without another call.
  if (!isRun_ || isCardPlaying_ || Cards().GetChooseCard(TeamType::Other)) return;
  GoOn();
}

// ---------------------------------------------------------------- one after another

/// Pictures that answer at once come back here while a step still runs. One that fails costs its own step.
void PvpNCardController::GoOn() {
  // A true old value means that the loop below is already running further up the stack. The call
  // then only asks for another round, so fifty cards whose pictures answer at once take fifty
  // rounds and not fifty nested calls.
  if (std::exchange(steps_, true)) {
    again_ = true;
    return;
  }
  do {
    // Reset before the step, so that only a callback from within this step asks for another round.
    // If the picture takes longer, the loop ends here and the late callback starts a new one.
    again_ = false;
    engine::Guard("a card event", [this] {
      // A new batch is fetched only when the current one is used up. If there is none, no step is
      // played, nothing sets `again_`, and the replay stops.
      if (!playing_.Cards.empty() || NextCache()) PlayStep([this] { GoOn(); });
    });
  } while (again_);
  steps_ = false;
}

/// The next event with cards. Without one the battle goes on.
bool PvpNCardController::NextCache() {
  while (!cardDataCaches_.empty()) {
    playing_ = std::move(cardDataCaches_.front());
    cardDataCaches_.pop_front();
    // An empty batch can be queued, and `PlayStep` reads the first card without a check, so it is
    // dropped here.
    if (playing_.Cards.empty()) continue;
    isCardPlaying_ = true;
    PVP::SceneStage& scene = PVP::Stage::Scene();
    // Entered only if the scene isn't in it yet. Batches that follow each other share one stay,
    // which the single `PopState` below ends.
    if (scene.IsLive() && scene.GetState() != PVP::SceneState::CardShow)
      scene.SetState(PVP::SceneState::CardShow, true);
    return true;
  }
  // The flag has to fall before `DoEnableSkillAction`, which announces only while nothing plays.
  // The old value keeps a `PlayCard` on an empty queue from announcing anything.
  const bool was_playing = std::exchange(isCardPlaying_, false);
  PVP::SceneStage& scene = PVP::Stage::Scene();
  if (scene.IsLive() && scene.GetState() == PVP::SceneState::CardShow) scene.PopState();
  if (was_playing) DoEnableSkillAction();  // a card that has come or gone may have been the last to play
  return false;
}

/// Takes these out of the event that plays.
std::vector<BCard> PvpNCardController::TakeAll(CardEventType how) {
  // Cards of other kinds stay in `playing_` in their order and get their own steps later.
  std::vector<BCard> taken;
  std::erase_if(playing_.Cards, [&](const BCard& card) {
    if (How(card) != how) return false;
    taken.push_back(card);
    return true;
  });
  return taken;
}

// Needs at least one card in `playing_`, which `GoOn` ensures. Groups go before single cards
// wherever they stand: with one removed card followed by two overflowing ones, the two burn
// together first, and the removal is the next step.
void PvpNCardController::PlayStep(const Once& next) {
  std::vector<BCard>& cards = playing_.Cards;
  const TeamType side = playing_.Ty;
  // The first card decides for the whole batch. The list is emptied before the pictures start, so
  // the following round fetches a new batch and doesn't show this one again.
  if (How(cards.front()) == CardEventType::CardInLib)
    return ShowInLibrary(std::exchange(cards, {}), side, next);
  // Only the first new card is asked whether it was drawn together with others. If so, every new
  // card of the batch comes along.
  const auto drawn = std::ranges::find(cards, CardEventType::NewCard, How);
  if (drawn != cards.end() &&
      PvpCardBuffController::CheckBuffByTypes(drawn->states(), StateType::DrawnTogether))
    return AddTogether(TakeAll(CardEventType::NewCard), side, next);
  if (std::ranges::find(cards, CardEventType::CardOverflow, How) != cards.end())
    return BurnOverflow(TakeAll(CardEventType::CardOverflow), side, next);

  // Copied, because the erase would leave a reference pointing at the wrong card. It leaves the
  // list before its step starts: `Replace` and `RemoveCard` count on `playing_.Cards` holding only
  // what comes after it.
  const BCard card = cards.front();
  cards.erase(cards.begin());
  switch (How(card)) {
    case CardEventType::NewCard:
      return AddOne(card, side, next);
    case CardEventType::RemoveCard:
      return PlayOut(card, side, next);
    case CardEventType::ReplaceCard:
      return Replace(card, side, next);
    case CardEventType::InitCardBegin:
    case CardEventType::InitCardFinish:
      // The rival's opening cards come in one by one. Mine are dealt as one hand, so the card just
      // taken goes back to the front first.
      if (side == TeamType::Other) return AddOne(card, side, next);
      cards.insert(cards.begin(), card);
      return DealOpeningHand(std::exchange(cards, {}), next);
    case CardEventType::DeadCard:
      return ShowDead(card, side, next);
    case CardEventType::StartFight:
      return EndOpening(next);
    default:
      engine::LogWarning("A card event of the unknown kind {} is left out", card.ty());
  }
}

// ---------------------------------------------------------------- into a hand

void PvpNCardController::CreateCardView(const CardPtr& card, TeamType side) {
  Pictures().CreateCardView(card, side);
}

/// Into the hand. None when it is seen there already.
PvpNCardController::CardPtr PvpNCardController::Take(const BCard& record, TeamType side) {
  const CardPtr card = Cards().AddCard(record, side);
  // A card that already has a view was shown before. Returning none keeps a repeated record from
  // getting a second view or another flight.
  if (!card || card->CardView) return nullptr;
  CreateCardView(card, side);
  return card;
}

void PvpNCardController::AddOne(const BCard& record, TeamType side, const Once& next) {
  const CardPtr card = Take(record, side);
  if (!card) return;
  const Once here([this, side, next] {
    ReOrderCardSibling(side);
    RefreshCurCardNum();
    next();
  });
  // These cards don't come out of the library, so they skip `from_library` and the library's count
  // stays as it is.
  if (Has(*card, {StateType::Echo, StateType::DrawnTogether})) {
    Pictures().StopCardSortAnim(side);
    return Pictures().PlayNoMoveAddCardAnim(card, side, here);
  }
  const Once from_library([this, side, here] {
    RefreshLeftCardNum(side);
    here();
  });
  // The change is shown only for my own card. A rival's card with the same state comes in like any
  // other.
  if (side == TeamType::My && Has(*card, {StateType::TurnsInto}))
    Pictures().PlayChangeCardAnim(card, side, from_library);
  else
    Pictures().PlayAddCardAnim(card, side, from_library);
}

void PvpNCardController::AddTogether(const std::vector<BCard>& records, TeamType side, const Once& next) {
  PVP::Cards shown;
  for (const BCard& record : records)
    if (const CardPtr card = Take(record, side)) shown.push_back(card);
  if (!shown.empty()) Pictures().StopCardSortAnim(side);
  // Shared by the whole group: the callbacks below are empty and just hold copies of it, so the
  // end isn't tied to any one picture. Reordering and the new count thus come once, not per card.
  const Once all([this, side, next] {
    ReOrderCardSibling(side);
    RefreshCurCardNum();
    next();
  });
  for (const CardPtr& card : shown) Pictures().PlayNoMoveAddCardAnim(card, side, Once([all] {}));
}

void PvpNCardController::DealOpeningHand(const std::vector<BCard>& records, const Once& next) {
  // Spaces out the sounds: three cards sound at 0, 0.2 and 0.4. The flight below is started once
  // for the whole hand.
  float delay = 0;
  for (const BCard& record : records) {
    Take(record, TeamType::My);
    FmodComponent::PlayAudioByKeyDelay("UiCard", delay);
    delay += 0.2f;
  }
  Pictures().PlayCardFlyAnim(TeamType::My, Once([this, next] {
                               ReOrderCardSibling(TeamType::My);
                               next();
                             }));
}

void PvpNCardController::EndOpening(const Once& next) {
  // Runs after the sorting picture. The kinds are reset and the missing cards added while the
  // opening lists still exist; only then are they cleared, and the count that is announced
  // includes the late cards.
  const Once settled([this, next] {
    ReOrderCardSibling(TeamType::My);
    auto& opening = Singleton<PvpInitCardController>::Ref();
    for (const TeamType side : PVP::kSides) opening.ResetCardEventType(side);
    CheckDiffInitCard();  // before the opening hands are forgotten: it reads them
    opening.ClearInitCard();
    for (const TeamType side : PVP::kSides)  // no card is on its way any more
      if (const PVP::TeamPtr team = Battle().GetTeam(side)) team->CardNum = team->CardLibraryNum;
    RefreshCurCardNum();
    Hand().CheckCardPower();
    next();
  });
  Pictures().PlaySortCardAnim(TeamType::My, true, 0.85f, 0.4f, settled);
}

/// Cards that the server counts in a hand and that have not come.
void PvpNCardController::CheckDiffInitCard() {
  // Worked out once, before `Take` changes the hands that it compares. The late cards appear
  // without a flight, and the end of the opening doesn't wait for their pictures.
  const auto missing = Cards().CheckInitCardDiff();
  for (const TeamType side : PVP::kSides) {
    for (const BCard& record : missing[side])
      if (const CardPtr card = Take(record, side))
        Pictures().PlayNoMoveAddCardAnim(card, side, Once([this, side] { ReOrderCardSibling(side); }));
  }
}

void PvpNCardController::Replace(const BCard& record, TeamType side, const Once& next) {
  // A super skill isn't a card in the hand. Its new data goes straight to the hero on that cell,
  // without a picture.
  if (GetSkillType(record.cardid()) == static_cast<int>(SkillType::SUPER_SKILL)) {
    if (const RolePtr hero = Battle().GetRole(record.cellid())) hero->ReplaceSuperskillData(record);
    return;
  }
  const CardPtr card = Cards().ReplaceCard(record, side);
  if (!card) return;
  // Read now, because `playing_` may have changed by the time the callback runs. Only the batch's
  // last card has the hand sorted: with three replacements, the first two go straight on and the
  // third sorts.
  const bool last = playing_.Cards.empty();
  Pictures().PlayReplaceCardAnim(card, side, Once([this, side, last, next] {
                                   if (!last) return next();
                                   Pictures().PlaySortCardAnim(side, false, Once([this, side, next] {
                                                                 ReOrderCardSibling(side);
                                                                 next();
                                                               }));
                                 }));
}

// ---------------------------------------------------------------- out of a hand

void PvpNCardController::PlayOut(const BCard& record, TeamType side, const Once& next) {
  PVP::Stage::Heroes().ResetIdleVoice();
  const auto skin =
      static_cast<int>(PvpBuffController::GetBuffValueByType(record.states(), StateType::LeavesInSkin));
  // The first skin stored for a uid stays; a later record with the same uid doesn't replace it.
  if (skin >= 1) cardSkinData_.try_emplace(record.uid(), skin);

  const auto& opening = Cards().InitCards;
  // Cards in either side's opening list mean that the exchange still runs, so a card of mine that
  // goes was given back and not played. It doesn't enter the history.
  if (side == TeamType::My && !(opening[TeamType::My].empty() && opening[TeamType::Other].empty())) {
    // Exchanged. It folds where it lies.
    const CardPtr card = Cards().GetCard(record.uid());
    if (!card) return;
    // The card had to be looked up first: after this call the hand no longer knows it, yet the
    // pictures below still need it.
    Cards().RemoveCardByClient(record.uid(), TeamType::My);
    Pictures().CardDispearAnim(card, side, 1.8f);
    Pictures().DestoryCardView(card, false, 0);
    return;
  }

  // While the rival's card is read, one already sees whom it is for. The blow takes the marks away.
  if (side == TeamType::Other)
    for (const RolePtr& role : Singleton<FightModel>::Ref().DefendersOf(playing_.SkillUID))
      if (Battle().IsMyTeam(role->TeamId)) PVP::Stage::Heroes().SetHeroTargetEffect(role, true);

  auto& history = Singleton<PvpHistoryCardController>::Ref();
  // Looked up by the skill's uid from the batch, not by the record's own. A super skill has no
  // card in the hand, so a temporary one is made from the record just to be shown.
  const CardPtr played = Cards().GetCard(side, playing_.SkillUID);
  const bool superSkill =
      !played && GetSkillType(record.cardid()) == static_cast<int>(SkillType::SUPER_SKILL);
  const CardPtr card = superSkill ? PvpCardModel::ParseCardData(record, side) : nullptr;
  if (card) CreateCardView(card, side);
  // The callback holds its own copy of the record, since `record` refers to a local of `PlayStep`
  // that may be gone when the picture ends.
  if (card && side == TeamType::Other)
    return Pictures().PlayFlopCardAnim(card, side, Once([record, side, card, next] {
                                         Pictures().PlayRemoveCardAnim(card, side, nullptr);
                                         Singleton<PvpHistoryCardController>::Ref().AddHistoryCardForWait(
                                             record, side, card);
                                         next();
                                       }));
  if (card) {  // only for its words; the hero shows the skill
    Pictures().DestoryCardView(card, false, 0);
    history.AddHistoryCardForWait(record, side, card);
  }
  const Once remove([this, record, side, next] {
    RemoveCard(record, side);
    next();
  });
  if (!played) return;
  PvpCardModel::ResetCardState(*played, record);
  // Has to come before `remove` takes the card out of the hand: the history looks there for what
  // it cost and said. The state was reset from the record just before, so the entry shows the card
  // as played.
  history.AddHistoryCardForWait(record, side);
  Pictures().PlayFlopCardAnim(played, side, remove);
}

void PvpNCardController::RemoveCard(const BCard& record, TeamType side) {
  const CardPtr card = Cards().RemoveCard(record, side);
  if (card) {
    // The order of the tests decides when a card has several of these states: echo first, then the
    // special effect, then destruction. A destroyed card also gets its index in the batch, which
    // counts on `PlayStep` having taken it out already: of three cards the first leaves two, 3 - 2
    // - 1 = 0, and the last leaves none, 3 - 0 - 1 = 2.
    const bool echo = Has(*card, {StateType::Echo});
    if (echo || Has(*card, {StateType::LeavesWithEffect}))
      Pictures().PlayRemoveCardWithEffectAnim(card, echo ? StateType::Echo : StateType::LeavesWithEffect,
                                              side, nullptr);
    else if (Has(*card, {StateType::Destroyed}))
      Pictures().PlaySpecialRemoveCardAnim(card,
                                           playing_.CardNum - static_cast<int>(playing_.Cards.size()) - 1,
                                           playing_.CardNum, side, nullptr);
    else
      Pictures().PlayRemoveCardAnim(card, side, nullptr);
  }
  RefreshCurCardNum();
}

void PvpNCardController::ShowDead(const BCard& record, TeamType side, const Once& next) {
  // Parsed as a card of mine for either side, while the view below is made for the real side. It
  // doesn't pass through `Take`, so it isn't added to a hand.
  const CardPtr card = PvpCardModel::ParseCardData(record, TeamType::My);
  if (!card) return;
  card->Cety = CardEventType::DeadCard;
  CreateCardView(card, side);
  if (side == TeamType::My) Pictures().PlaceAtHero(card, Battle().GetRole(card->OwnerCellId));
  Pictures().PlayFlopCardAnim(card, side, Once([card, next] {
                                Pictures().DestoryCardView(card, false, 0.55f);
                                next();
                              }));
}

void PvpNCardController::ShowInLibrary(const std::vector<BCard>& records, TeamType side, const Once& next) {
  MessageCenter::DispatchMessage(PVP::CardEvent::ExitCard);
  PVP::Cards clones;
  for (const BCard& record : records) {
    const CardPtr card = PvpCardModel::ParseCardData(record, TeamType::My);
    // What flies is a clone made from the card's `TurnsInto` state, not the card itself. A record
    // that yields no clone is skipped, and the others still fly.
    const CardPtr clone = card ? Pictures().CloneCardFromBuff(side, card, StateType::TurnsInto) : nullptr;
    if (!clone) continue;
    clone->Cety = CardEventType::CloneCard;
    clones.push_back(clone);
  }
  Pictures().PlayCardFlyAnim(
      side, clones, [side](const CardPtr& clone) { Pictures().MoveToLibrary(clone, side, nullptr); }, next);
}

// The cards get a view but don't pass through `Take`, so the hand never counts them. `next`
// belongs to the flight as a whole; the burning of each card is given no callback, so nothing
// waits for it.
void PvpNCardController::BurnOverflow(const std::vector<BCard>& records, TeamType side, const Once& next) {
  PVP::Cards burnt;
  for (const BCard& record : records) {
    const CardPtr card = PvpCardModel::ParseCardData(record, side);
    if (!card) continue;
    CreateCardView(card, side);
    burnt.push_back(card);
  }
  MessageCenter::DispatchMessage(PVP::CardEvent::CardsLostEvent);
  Pictures().PlayCardFlyAnim(
      side, burnt,
      [side](const CardPtr& card) { Pictures().PlayRemoveOverfollCardEffect(card, side, nullptr); }, next,
      [side](const CardPtr& card) {
        if (side == TeamType::Other) Pictures().FlipCard(card);
      });
}

// ---------------------------------------------------------------- the hands

void PvpNCardController::ReOrderCardSibling(TeamType side) {
  Pictures().ReOrderCardSibling(side);
}

void PvpNCardController::ClearCardArea() {
  Pictures().Clear();
}

void PvpNCardController::JustSortCard(TeamType side) {
  // Has to stand before the lock, so that an empty hand returns without having locked anything.
  // Otherwise the moves are released only when the sorting picture ends.
  if (Cards().GetCards(side).empty()) return;
  Hand().Lock(HandLock::Moves);
  for (const CardPtr& card : Cards().GetCards(side)) {
    const RolePtr hero = Battle().GetRole(card->OwnerCellId);
    // Brought up to date before `SortCard`, so that the sorting finds the heroes' present places.
    // A card whose hero isn't found gets -1.
    card->OwnerPos = hero ? hero->Pos : -1;
  }
  Cards().SortCard(side);
  Pictures().PlaySortCardAnim(side, true, Once([this, side] {
                                ReOrderCardSibling(side);
                                Hand().UnLock(HandLock::Moves);
                              }));
}

void PvpNCardController::RefreshCurCardNum() {
  MessageCenter::DispatchMessage(PVP::CardEvent::EventRefreshCurCardNum);
}

void PvpNCardController::RefreshLeftCardNum(TeamType side) {
  const PVP::TeamPtr team = Battle().GetTeam(side);
  // As many cards go back as come when the opening hand is exchanged, and the server has counted them
  // already.
  const bool is_opening = !Cards().InitCards[side].empty();
  // The count stops at a floor: `CardLibraryNum` during the opening, 0 afterwards. With 20 shown
  // and 17 in the library, three opening cards bring it to 17 and a fourth changes nothing and
  // sends no message.
  if (!team || team->CardNum <= (is_opening ? team->CardLibraryNum : 0)) return;
  --team->CardNum;
  MessageCenter::DispatchMessage(PVP::RoleEvent::UpdateUIStateEvent);
}

// Entries are made in `PlayOut` and stay until `Clear`, so the skin can still be asked for after
// the card has left the hand.
int PvpNCardController::GetRemoveCardSkin(std::string_view skillUID) const {
  const auto skin = cardSkinData_.find(skillUID);
  return skin != cardSkinData_.end() ? skin->second : 0;
}

int PvpNCardController::GetSkillType(int cardid) {
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(cardid);
  return skill ? skill->skill_type : 0;
}

}  // namespace Game
