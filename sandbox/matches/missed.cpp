/*
 * Tells players how a battle ended when they could not hear it. Each saved note holds a message
 * number and the serialized message: TellMissed parses the newest, refreshes it and pushes it
 * again, while WriteOfMissed turns the notes into letters and then removes them. Both take their
 * sentence from EndOf, which has words only for rated (1444) and friendly (1920) battles.
 * WriteOfStopped needs no notes and writes to the people in a battle that was cut off.
 */
#include "sandbox/matches/missed.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "model/player/player_name_model.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/played.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/words.h"

namespace sandbox {
namespace {

using namespace Protocol;

// Finds the battle among the player's records by its tvid and takes the first side whose user is
// not the player; without one the name is a question mark.
std::string RivalIn(const Player& player, const std::string& battle, const SavedAccount& reader) {
  for (const BattleRecord& line : player.brs())
    if (line.tvid() == battle)
      for (const BattleRecordLineup& side : line.lineups())
        if (side.userid() != player.actinfo().userid()) return Sayings::For(side.nickname(), reader);
  return "?";
}

/// What a rated battle has brought, in one line; empty: nothing.
std::string Gains(const SavedAccount& reader, const response1444& result) {
  constexpr Words kGains{"你获得了{}。东西都已经放好了。", "It brought you {}. You have it all already."};
  constexpr Words kComma{"、", ", "}, kSomeCoins{"{}金币", "{} coins"},
      kSomeApplause{"{}掌声", "{} applause"}, kStars{"{}颗星", "{} star"};
  std::string list;
  // Skips zero and negative counts, so a lost star is not listed among the gains.
  const auto add = [&](const Words& what, int count) {
    if (count <= 0) return;
    if (!list.empty()) list += kComma.For(reader);
    list += fmt::format(fmt::runtime(what.For(reader)), count);
  };
  for (const CAwardMsg& award : result.awards())
    if (award.originaward().bagitem().itemid() == kCoins)
      add(kSomeCoins, award.originaward().bagitem().itemnum());
  // Each map has a total as its key and the applause gained as its value; only the values are
  // added, so 30 in excas and 12 in incas give 42.
  int applause = 0;  // with the bonus
  for (const auto* gains : {&result.result().excas(), &result.result().incas()})
    for (const auto& [total, gained] : *gains) applause += gained;
  add(kSomeApplause, applause);
  if (result.result().star_size()) add(kStars, result.result().star(0).tfstars());
  return list.empty() ? "" : "\n\n" + fmt::format(fmt::runtime(kGains.For(reader)), list);
}

constexpr Words kMissedLetter[] = {{"你错过的谢幕", "The curtain call you missed"}};
const Sayings kMissedWords(kMissedLetter);

/// Empty: there is nothing to say of it.
std::string EndOf(const Player& player, const Unheard& note, const SavedAccount& reader) {
  constexpr Words kWon{"你不在的时候，对战结束了：你赢了{}！",
                       "Your battle ended while you were away: you beat {}!"};
  constexpr Words kLost{"你不在的时候，对战结束了：{}赢了。",
                        "Your battle ended while you were away: {} won it."};
  response1444 rated;
  response1920 friendly;
  bool won = false;
  if (note.number() == 1444 && rated.ParseFromString(note.body()))
    won = rated.battleresult();
  else if (note.number() == 1920 && friendly.ParseFromString(note.body()))
    won = friendly.battleresult();
  else
    return "";  // trials and acts begin anew
  // After a friendly battle rated is still empty, so Gains adds nothing.
  return fmt::format(fmt::runtime((won ? kWon : kLost).For(reader)),
                     Game::InWords(RivalIn(player, note.battle(), reader))) +
         Gains(reader, rated);
}

constexpr int kNothingLeft = 2;  // endType: there is nothing left to watch

// Result must be the message type that belongs to the note's number. A body that cannot be parsed
// returns false before anything is changed or sent.
template <class Result>
bool TellAgain(Change& change, const Unheard& note) {
  Result result;
  if (!result.ParseFromString(note.body())) return false;
  result.set_endtype(kNothingLeft);
  if constexpr (std::is_same_v<Result, response1444>) BringUpToDate(result, change.player, change.tables);
  // The requires checks are settled at compile time, so message types without awards or missed can
  // use this template too.
  if constexpr (requires { result.mutable_awards(); })
    for (CAwardMsg& award : *result.mutable_awards()) TellHeld(change.player, change.tables, award);
  // EndOf parses the saved body again, so the sentence does not depend on the refreshed result.
  if constexpr (requires { result.missed(); }) result.set_missed(EndOf(change.player, note, change.saved));
  change.Push(note.number(), result);
  change.Tells(note);
  return true;
}

void WriteOf(Change& change, const Unheard& note) {
  // Whether this is empty depends on the note, not on the reader's language, so one check serves
  // both versions of the letter.
  if (EndOf(change.player, note, change.saved).empty()) return;
  const auto compose = [&](const SavedAccount& reader) { return EndOf(change.player, note, reader); };
  Write(change.player, {.title = kMissedLetter[0].english, .content = InBothLanguages(compose)},
        change.Now());
}

constexpr Words kStoppedLetter[] = {
    {"幕布落早了", "The curtain fell too soon"},
    {"游戏临时停了一会儿，你的对战没能接着打下去。这一场不分胜负，你什么也没有损失。",
     "The game had to stop for a moment, and your battle could not go on after that. "
     "Nobody has won it, and you have lost nothing."}};
const Sayings kStoppedWords(kStoppedLetter);

}  // namespace

bool TellMissed(Change& change) {
  const auto& all = change.saved.unheard();
  // Searched from the back for the newest note; those with number 0 are passed over.
  const auto last = std::find_if(all.rbegin(), all.rend(), [](const Unheard& note) { return note.number(); });
  if (last == all.rend()) return false;
  switch (last->number()) {
    case 1444:
      return TellAgain<response1444>(change, *last);
    case 1502:
      return TellAgain<response1502>(change, *last);
    case 1920:
      return TellAgain<response1920>(change, *last);
    case 2202:
      return TellAgain<response2202>(change, *last);
    default:
      return false;
  }
}

void WriteOfMissed(Change& change) {
  auto& all = *change.saved.mutable_unheard();
  for (const Unheard& note : all)
    if (note.number()) WriteOf(change, note);
  // Notes that gave no letter go too, while those with number 0 stay. Without this the next call
  // would write the same letters again.
  all.erase(std::remove_if(all.begin(), all.end(), [](const Unheard& note) { return note.number(); }),
            all.end());
}

void WriteOfStopped(Sandbox& servers, const std::string& battle, const Running& running) {
  const auto& [title, content] = kStoppedLetter;
  for (const Running::Guest& guest : running.guests()) {
    if (guest.is_rival()) continue;
    Change::Make(servers, std::atoi(guest.id().c_str()), [&](Change& change) {
      if (change.saved.paid_battle() == battle) return;  // he hears how it ended
      Write(change.player, {.title = title.english, .content = content.english}, change.Now());
    });
  }
}

}  // namespace sandbox
