/*
 * Holds the account made for a name in a sandbox's rich option against what play brings and what
 * the tables demand. Its record and profile are flattened by reflection into dotted field names,
 * which have to be found among those a regular player gathers evening by evening. Other tests
 * compare its marks, chapters and friends with the server's own tables and counts, and reopen one
 * folder to see whom the option changes. Accounts are read inside loop.Do, on the server's side.
 */
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <string_view>

#include "proto/proto_Response/BaseResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/evenings/regular.h"
#include "sandbox/items.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/friends.h"
#include "sandbox/player/profile.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

/// Whatever is set in a record: "player.cards.star".
void AddFields(const google::protobuf::Message& record, const std::string& path, std::set<std::string>& all) {
  const google::protobuf::Reflection& fields = *record.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> filled;
  // Only fields that are set are listed, and repeated ones only if they hold something, so an
  // empty record adds no name.
  fields.ListFields(record, &filled);
  for (const auto* field : filled) {
    // No index goes into the name: the stars of two cards both become "player.cards.star" and
    // count once.
    const std::string name = path + field->name();
    if (field->cpp_type() != google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE)
      all.insert(name);
    else if (!field->is_repeated())
      AddFields(fields.GetMessage(record, field), name + ".", all);
    // FieldSize may be asked of repeated fields only, so the test for that comes first. Reflection
    // sees a map as repeated entries, which is where a "value" in the middle of a name comes from.
    for (int i = 0; field->is_repeated() && i < fields.FieldSize(record, field); ++i)
      if (field->cpp_type() == google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE)
        AddFields(fields.GetRepeatedMessage(record, field, i), name + ".", all);
  }
}

/// What playing writes as well, but not that of Ava.
constexpr std::string_view kNotHers[] = {
    "activities.distiller.value.isTrial",  // until somebody buys the pot, which she does at once
    "pass_tasks.dayTasks.tasks.step",      // until the reward is taken
    "lanterns",                            // until she has opened them, which she does every evening
    "career.battleStats.allLiveWinCount",  // a victory without a loss is rare
    "profile.careerData.battleStats.allLiveWinCount",
    "past_ranked.score",  // nothing, after a month in which she lost what she had won
    "player.ranking.lastMonthScore",
    "player.baseinfo.signature",  // given by hand, like the next ones
    "profile.sign",
    "player.lineups.name",
    "player.roles.skin",
    "profile.roles.skin",
    "player.swaps.",
    "player.baseinfo.cardSwapCount",
    "profile.careerData.socialStats.cardSwapCount"};

/// Pictures are made with him: what only he has would look right there, and stay empty for everybody else.
TEST(RichPlayer, HasNothingThatPlayingDoesNotBring) {
  constexpr int kEvenings = 14, kFirst = 1800471600;  // the last one in another month
  const auto fields_of = [](Sandbox& servers, const std::string& name) {
    return servers.loop.Do([&] {
      const Accounts::Account& account = *servers.accounts.Find(name);
      std::set<std::string> fields;
      AddFields(*account.saved, "", fields);
      AddFields(ProfileOf(servers, account.player->actinfo().userid(), *account.saved), "profile.", fields);
      return fields;
    });
  };
  Sandbox his({.data = GameStage::Data(), .rich = {"Rich"}, .clock_stands_at = kFirst});
  const std::set<std::string> rich = fields_of(his, "Rich");
  // He plays his records in the background, which would change her luck from run to run.
  Sandbox servers({.data = GameStage::Data(), .clock_stands_at = kFirst});
  Regular ava(servers, {.buys = true});
  std::set<std::string> brought;
  for (int evening = 1; evening <= kEvenings; ++evening) {
    ava.SpendEvening();
    // Evenings are added up, so a field counts even if it is empty again by the next evening.
    brought.merge(fields_of(servers, "Ava"));
    // Advances by what is left of the day, however far the evening itself has moved the clock:
    // after the first one it stands at kFirst plus exactly one day.
    servers.loop.Do([&] { servers.clock.Advance(kFirst + evening * Clock::kDay - servers.clock.Now()); });
  }
  // Goes one way only: what she has and he lacks is no failure. An exception holds for whatever
  // begins with it, so "player.swaps." covers all fields of an exchange.
  for (const std::string& field : rich)
    if (std::ranges::none_of(kNotHers, [&](std::string_view other) { return field.starts_with(other); }))
      EXPECT_TRUE(brought.contains(field)) << field;
}

TEST(RichPlayer, HasEarnedWhatHisBadgesAndChaptersTell) {
  Sandbox servers({.data = GameStage::Data(), .rich = {"Rich"}});
  servers.loop.Do([&] {
    const Accounts::Account& account = *servers.accounts.Find("Rich");
    const auto stars_of = [&](int hero) {
      const auto is_his = [&](const Protocol::Card& card) {
        return card.cardid() == hero && card.cardtype() == kHeroCard;
      };
      return std::ranges::find_if(account.player->cards(), is_his)->maxstar();
    };
    const auto& marks = account.saved->red_points();
    // Without this an empty list would let the loop below succeed by checking nothing.
    EXPECT_FALSE(marks.at(Protocol::PICTURE).redpos().empty());
    for (const auto& [hero, value] : marks.at(Protocol::PICTURE).redpos())
      EXPECT_GE(stars_of(hero), servers.tables.Number("illustrationUnlockStars")) << hero;
    const std::vector<int> needed = Numbers(servers.tables.Setting("voiceUnlockStars"));
    EXPECT_FALSE(marks.at(Protocol::VOICE).redposs().empty());
    for (const auto& [hero, lines] : marks.at(Protocol::VOICE).redposs())
      for (const int line : lines.taskid()) EXPECT_GE(stars_of(hero), needed.at(line)) << hero;
    EXPECT_FALSE(account.saved->chapters().empty());
    for (const Protocol::AchievementTask& chapter : account.saved->chapters())
      for (const Protocol::Task& task : chapter.tasks())
        EXPECT_EQ(task.step(), GoalOf(servers.tables, task.id())) << task.id();
  });
}

TEST(RichPlayer, HearsOfAllHisFriendsAtHisFirstLogin) {
  Sandbox servers({.data = GameStage::Data(), .rich = {"Rich"}});
  RawPlayer rich(servers, "Rich");
  const int told = rich.Get<Protocol::response1002>(1002).pyr().friends_size();
  rich.Settle();
  EXPECT_GT(told, 0);
  EXPECT_EQ(told,
            servers.loop.Do([&] { return CountFriends(servers, *servers.accounts.Find("Rich")->saved); }));
}

TEST(RichPlayer, IsMadeOnceAndOutOfNobody) {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("wendmark_rich_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  // Opens a whole sandbox on the folder and closes it again, so the next call finds only what was
  // saved.
  const auto diamonds_of = [&](const std::string& name, const std::vector<std::string>& rich) {
    Sandbox servers({.data = GameStage::Data(), .accounts = folder, .rich = rich});
    return servers.loop.Do([&] {
      const Accounts::Account& account = servers.accounts.Enter(name);
      // With the ids replaced and saved, the next opening can't know him by the exchanges he was
      // first given.
      for (Protocol::SwapInfo& swap : *account.player->mutable_swaps()) swap.set_tweetid("another");
      servers.accounts.Save(account);
      return Held(*account.player, kDiamonds);
    });
  };
  // Anna's account is made without the option, so that she can be named as rich further down when
  // she exists already.
  const int anna = diamonds_of("Anna", {}), rich = diamonds_of("Rich", {"Rich"});
  EXPECT_GT(rich, anna);
  EXPECT_EQ(diamonds_of("Rich", {"Rich"}), rich) << "his first exchanges are forgotten";
  EXPECT_EQ(diamonds_of("Anna", {"Anna"}), anna) << "she has earned what she has";
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace sandbox
