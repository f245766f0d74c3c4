/*
 * Records seeded battles and replays their server events through Reader, a checker that judges
 * each event only by the start message and the events before it. Reader keeps track of what is
 * open (a talent, a trigger, a use, a hit) and which ids have been introduced, and keeps the first
 * contradiction in `trouble`, which the test asserts to be empty after every event. Events must
 * therefore be fed in recorded order, with one Reader per battle. A second test checks that skill
 * ids from a start snapshot still resolve after the lineup is rearranged.
 */
#include <gmock/gmock.h>
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include "config/skill_tables.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/battle/balance.h"
#include "sandbox/battle/recorded.h"
#include "sandbox/battle/refit.h"
#include "sandbox/battle/stream.h"
#include "sandbox/tables.h"
#include "tests/ui/stage.h"

namespace sandbox::battle {
namespace {

using namespace Protocol;

// Built on the first call and shared by both tests, so the tables behind the rules are loaded once
// here.
const Rules& StreamRules() {
  static const Rules rules{Tables(GameStage::Data())};
  return rules;
}

/// Reads a stream as a client has to, which has nothing else to go by, and says what it could not play.
class Reader {
 public:
  explicit Reader(const response1111& start) {
    for (const BTeam& team : start.teams()) {
      teams_.insert(team.teamid());
      for (const BCell& hero : team.cells()) heroes_.insert(hero.cellid());
      for (const BCard& card : team.bigskills()) known_.insert(card.uid());
      for (const BCard& card : team.initskills()) known_.insert(card.uid());
      for (const BCard& card : team.cardslib()) known_.insert(card.uid());
      Check(IsSorted(team.cardslib()), kDrawnNext);
    }
  }

  // The chain stops at the first type that matches, and Fail is reached only when none does. A new
  // event type needs an entry here as well as a Hear overload.
  void Read(const google::protobuf::Any& packed) {
    Try<SkillStartFragment>(packed) || Try<SkillEndFragment>(packed) || Try<ShowPkgStartFragment>(packed) ||
        Try<ShowPkgEndFragment>(packed) || Try<AttributeEvent>(packed) || Try<StateEvent>(packed) ||
        Try<CardGroupEvent>(packed) || Try<CardLibEvent>(packed) || Try<TriggerStartFragment>(packed) ||
        Try<TriggerEndFragment>(packed) || Try<TurnEvent>(packed) || Try<TalentStartFragment>(packed) ||
        Try<TalentEndFragment>(packed) || Try<StartFightEvent>(packed) || Try<EmtyCardLibEvent>(packed) ||
        Try<ShowChooseCardEvent>(packed) || Try<ShowChooseOneEvent>(packed) ||
        Fail("what is " + packed.type_url());
  }
  // Runs between plays. Only open brackets are checked, since known cards, states and the side
  // whose turn it is carry over to the next message.
  void EndOfMessage() { Check(!use_ && !hit_ && !trigger_ && !talent_, "something stays open"); }

  std::string trouble;
  std::set<int> shown;  // steps that a hero was hit by

 private:
  static constexpr char kDrawnNext[] = "a library tells what will be drawn next";
  static bool IsSorted(const google::protobuf::RepeatedPtrField<BCard>& cards) {
    return std::ranges::is_sorted(cards, {}, &BCard::cardid);
  }

  // The result says only whether the type was recognised. Trouble found by Hear still gives true,
  // while a payload that fails to unpack falls through to Read's Fail.
  template <class Message>
  bool Try(const google::protobuf::Any& packed) {
    Message message;
    if (!packed.Is<Message>() || !packed.UnpackTo(&message)) return false;
    Hear(message);
    return true;
  }
  // The first complaint is kept because later ones may merely follow from it. The constant false
  // lets this end Read's chain.
  bool Fail(const std::string& what) {
    if (trouble.empty()) trouble = what;
    return false;
  }
  void Check(bool holds, const std::string& otherwise) {
    if (!holds) Fail(otherwise);
  }

  void Hear(const SkillStartFragment& event) {
    Check(!use_ && !trigger_, "two uses at a time");
    use_ = event.skuid();
    last_hit_ = 0;
    // A card is turned over before it acts.
    if (!talent_) Check(played_.erase(*use_), "not played: " + *use_);
  }
  void Hear(const SkillEndFragment& event) {
    // An empty `use_` compares unequal to any id, so an end without a start fails here too.
    Check(use_ == event.skuid() && !hit_, "ends another use");
    Check(heroes_.contains(event.atkcell()) || teams_.contains(event.atkcell()), "nobody did it");
    use_.reset();
  }
  void Hear(const ShowPkgStartFragment& event) {
    Check(!hit_, "two hits at a time");
    Check(use_ ? event.skillid() == *use_ : trigger_ && event.skillid().starts_with("turn"), "a stray hit");
    // The counter advances by itself and is not taken from the event: after hit 1 the next must be
    // 2, and 3 would be reported.
    Check(event.uid() == ++last_hit_, "hits are counted from 1 within their use");
    hit_ = event.uid();
    // Cleared so that the hit's end can tell whether any number arrived in between.
    step_.reset();
  }
  void Hear(const ShowPkgEndFragment&) {
    Check(hit_.has_value(), "ends no hit");
    Check(step_ || !use_, "a hit without length and sound");  // states may wear off in silence
    hit_.reset();
  }
  void Hear(const AttributeEvent& event) {
    Check(use_ || trigger_, "a number of no use");
    if (use_) Check(event.skillid() == *use_, "a number of another use");
    // For type 2 `defcell` holds a team id, for the others a hero's cell id.
    if (event.ty() == 2)
      Check(teams_.contains(event.defcell()) && !hit_, "mana belongs to a side, outside of hits");
    else
      Check(heroes_.contains(event.defcell()), "whose number?");
    // 12.0 passes, while 12.5 and -1 fail. The shown change below must be whole too but may be
    // negative.
    Check(event.fvalue() == std::round(event.fvalue()) && event.fvalue() >= 0, "no whole number");
    Check(event.fvalueshow() == std::round(event.fvalueshow()), "no whole change");
    if (!hit_) return;
    Check(!step_ || *step_ == event.skeffcfgid(), "one hit, two looks");
    step_ = event.skeffcfgid();
    shown.insert(*step_);
  }
  void Hear(const StateEvent& event) {
    Check(heroes_.contains(event.ownerid()), "whose state?");
    // An id may be put on again only after a type 2 event has removed it.
    if (event.ty() == 1) Check(states_.insert(event.stateuid()).second, "put on twice");
    if (event.ty() == 2) states_.erase(event.stateuid());
  }
  void Hear(const CardGroupEvent& event) {
    Check(teams_.contains(event.teamid()), "whose cards?");
    for (const BCard& card : event.cards()) {
      Check(card.ty() != 0 && card.cardid() != 0, "cards move somewhere, and are something");
      if (card.ty() != 2) {
        known_.insert(card.uid());
        continue;
      }
      Check(known_.contains(card.uid()), "nobody has seen it come: " + card.uid());
      // This is the mark SkillStartFragment consumes: a known card "a" moves with type 2 and
      // `skuid` "a", and only then may a use of "a" start.
      if (event.skuid() == card.uid()) played_.insert(card.uid());
    }
  }
  void Hear(const CardLibEvent& event) {
    Check(event.num() == event.cards_size(), "a library's count");
    Check(IsSorted(event.cards()), kDrawnNext);
    for (const BCard& card : event.cards()) known_.insert(card.uid());
  }
  void Hear(const TriggerStartFragment& event) {
    Check(!use_ && !trigger_, "a turn begins within something");
    Check(event.trigger() == "trigger_turn_start", event.trigger());
    trigger_ = true;
    last_hit_ = 0;
  }
  void Hear(const TriggerEndFragment&) {
    Check(trigger_ && !hit_, "no trigger to end");
    trigger_ = false;
    // Permits one TurnEvent, which clears it again. The order is trigger start, trigger end, turn.
    is_turn_due_ = true;
  }
  void Hear(const TurnEvent& event) {
    Check(is_turn_due_ && !trigger_, "the turn is counted at the trigger's end");
    is_turn_due_ = false;
    Check(event.teamid() != turn_, "the same side twice");
    turn_ = event.teamid();
  }
  void Hear(const TalentStartFragment&) {
    Check(!talent_ && !use_, "a talent within something");
    talent_ = true;
  }
  void Hear(const TalentEndFragment&) {
    Check(talent_ && !use_, "no talent to end");
    talent_ = false;
  }
  void Hear(const StartFightEvent& event) { Check(event.teams_size() == 2, "both sides begin"); }
  void Hear(const EmtyCardLibEvent& event) {
    // The set is never cleared, so a name may come up once per Reader, that is, once per battle.
    Check(!event.skillid().empty() && refills_.insert(event.skillid()).second,
          "clients warn once for a name");
  }
  void Hear(const ShowChooseCardEvent& event) { Check(!use_ && event.cards_size() > 0, "no choice"); }
  void Hear(const ShowChooseOneEvent& event) { Check(event.cards_size() == 1, "one is chosen"); }

  std::set<std::string> teams_, heroes_, known_, states_, played_, refills_;
  // For these optionals, holding a value means that the use or hit is open.
  std::optional<std::string> use_;
  std::optional<int64_t> hit_;
  std::optional<int> step_;
  int64_t last_hit_ = 0;
  bool trigger_ = false, talent_ = false, is_turn_due_ = false;
  std::string turn_;
};

TEST(BattleStream, CanBePlayedByWhoeverReadsItInOrder) {
  std::map<std::string, int> kinds;
  std::set<int> shown;
  for (unsigned seed = 1; seed <= 1000; ++seed) {
    // Varies the setup with the seed: seed 7 passes 3 and 100, seed 10 passes 1 and 20.
    const RecordedBattle record = Record(StreamRules(), seed, 1 + seed % 5, seed % 10 ? 100 : 20);
    ASSERT_EQ(record.plays.back().after.phase, Phase::Over);
    Reader reader(record.start);
    for (size_t play = 0; play < record.plays.size(); ++play) {
      for (const google::protobuf::Any& event : record.plays[play].told.srvevents()) {
        reader.Read(event);
        ++kinds[event.type_url()];
        // Asserted after each event so that the output names the very one that broke the stream.
        ASSERT_EQ(reader.trouble, "")
            << "battle " << seed << ", play " << play << ", at " << event.type_url() << "\n"
            << record.plays[play].told.DebugString();
      }
      reader.EndOfMessage();
      ASSERT_EQ(reader.trouble, "") << "battle " << seed << ", play " << play;
    }
    shown.merge(reader.shown);
  }
  // Read accepts 17 types and fails on others, so at most two of them may be absent from all the
  // battles.
  EXPECT_GE(kinds.size(), 15u) << "nearly everything has happened";
  // Compared with the id divided by 10000 as integers, so ids 20000 to 29999 are exempt from the
  // check below.
  constexpr int kEquipment = 2, kChoice = 11;
  const Tables tables(GameStage::Data());
  for (const auto& step : tables.Rows<Game::Cfg_SkillEffect_JsonReader>())
    if (step.id / 10000 != kEquipment && step.effect_id != kChoice && !step.hitFx.empty())
      EXPECT_TRUE(shown.contains(step.id)) << step.id << " is seen and heard at nobody";
}

TEST(BattleStream, KnowsASuperSkillWhereverItsHeroHasGone) {
  std::mt19937 random(1);
  Battle now =
      Begin(StreamRules(), {AnyLineup(StreamRules(), random, 1), AnyLineup(StreamRules(), random, 1)}, 1, 0);
  const Stream stream(StreamRules(), {Seat{.id = "10001"}, Seat{.id = "101"}});
  // Taken once, before any rearranging, so the ids looked up below are those a client got at the
  // start.
  const response1111 start = stream.Snapshot(now, Stream::Join::New, 0);
  // The first order changes nothing, the second swaps the first two places and the third the outer
  // two. All are applied to the same battle, one after another.
  for (const std::array order : {std::array{0, 1, 2, 3}, {1, 0, 2, 3}, {3, 1, 2, 0}}) {
    Rearrange(now, 0, order);
    for (const BTeam& team : start.teams())
      for (const BCard& skill : team.bigskills()) {
        UseCardEvent use;
        use.set_cardid(skill.uid());
        google::protobuf::Any wish;
        wish.PackFrom(use);
        const std::optional<Intention> read = stream.Read(wish, 0, now);
        ASSERT_TRUE(read);
        // `card` counts from 1 here and CellId from 0, so card 1 is looked up at index 0. The cell
        // found in the rearranged battle must be the one the snapshot gave for this skill.
        EXPECT_EQ(stream.CellId(now, read->card - 1), skill.cellid());
      }
  }
}

}  // namespace
}  // namespace sandbox::battle
