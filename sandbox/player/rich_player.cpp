/*
 * Turns an account into that of somebody who has played for a long time, with things, raised
 * heroes, letters, ranks, friends, exchanges and battle records. MakeRich runs the steps within
 * one Change, and their order matters: the name comes before the records that copy it, and heroes
 * are given before they are raised and put into lineups. The marks for new things come last and
 * fill the kinds that are still without any. PlayRecords only starts its work: the battles open
 * later from the loop, and each finished one fills a record and opens the next.
 */
#include "sandbox/player/rich_player.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <set>
#include <string>
#include <utility>

#include "config/hero_tables.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/people.h"
#include "sandbox/people/welcome.h"
#include "sandbox/people/words.h"
#include "sandbox/player/names.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

// The hero must be there, as what find returns is used untested. GiveThings therefore has to run
// first.
Role& RoleOf(Player& player, int hero) {
  return *std::ranges::find(*player.mutable_roles(), hero, &Role::rolecfgid);
}

void GiveThings(Change& change) {
  for (const auto& [item, count] : {std::pair{kCoins, 3000},
                                    {kDiamonds, 1800},
                                    {kDrawTickets, 12},
                                    {kArenaTickets, 3},
                                    {kWardrobeCoins, 450},
                                    {kBouquets, 60},
                                    {kGildedKeys, 2},
                                    {kMagicDust, 320},
                                    {kPaperScraps, 40},
                                    {6102, 1},
                                    {6301, 1},
                                    {6201, 1},
                                    {104, 1},
                                    {201, 1}})
    change.Give(item, count);
  // One who comes later, and a book: they are the welcome present.
  constexpr std::array kMissing = {1005, 1011, 1013, 1020};
  // A hero who is left out here can't be named in RaiseHeroes, where RoleOf would look for him in
  // vain. Those named there, 1001 to 1004, 1006 and 1007, are all given.
  for (const auto& row : change.tables.Rows<Game::Cfg_Hero_JsonReader>())
    if (!std::ranges::count(kMissing, row.hero_id)) change.Give(row.hero_id, 1);
  for (int equipment = 2001; equipment <= 2012; ++equipment)
    if (equipment != 2003 && equipment != 2010) change.Give(equipment, 1);
  for (int item = 3001; item <= 3006; ++item) change.Give(item, 1);
  // RaiseHeroes puts the first of these on hero 1001.
  for (const int skin : {10011, 10031}) change.Give(skin, 1);
}

/// One can rise, one lacks coins, one lacks copies, one is at the top and has too many.
void RaiseHeroes(Change& change) {
  struct Raised {
    int hero, level, copies;
  };
  for (const auto& [hero, level, copies] :
       {Raised{1001, 3, 9}, {1002, 9, 85}, {1003, 4, 3}, {1004, 10, 7}, {1006, 2, 4}, {1007, 5, 0}}) {
    RoleOf(change.player, hero).set_rolelv(level);
    // The level is set outright, while copies go through Give. Hero 1007 has 0 and is passed over.
    if (copies) change.Give(hero, copies);
  }
  constexpr int kStone = 4000;  // from a hero to his talent stones
  // Stones are numbered 4000 above their hero: 30 of 5001 and 2 of 5002.
  change.Give(1001 + kStone, 30);
  change.Give(1002 + kStone, 2);
  enum State { kLearned = 1, kInUse };
  for (const auto& [talent, state] : {std::pair{10011, kInUse}, {10012, kLearned}, {10031, kLearned}}) {
    // A talent's number is its hero's with one more digit, so dividing by 10 finds the hero: 10011
    // gives 1001, 10031 gives 1003.
    Talent& learned = *RoleOf(change.player, talent / 10).add_talents();
    learned.set_talentid(talent);
    learned.set_state(state);
  }
  RoleOf(change.player, 1001).set_skin(10011);

  constexpr int kMostStars = 12;
  int number = 0;
  for (Card& card : *change.player.mutable_cards()) {
    // Stars go round from 0 to 12 through the cards: the thirteenth has 12, the fourteenth 0
    // again. The wins follow from the stars by whole division, so that 5 stars make 5, 2 and 1
    // wins and a longest streak of 1.
    card.set_star(number++ % (kMostStars + 1));
    card.set_maxstar(card.star());
    card.set_peakwincount(card.star());
    card.set_standardwincount(card.star() / 2);
    card.set_rankingwincount(card.star() / 3);
    card.set_winstreakmax(card.star() / 4);
    for (int ago = 0; ago < 2; ++ago) {
      BattleWinData& wins = *card.add_battlewindata();
      // This season's number and the one before it. With 12 stars the arena shows 12 wins in 14
      // battles, then 6 in 16, and the ranked battles 4 in 6. For no number of stars do the wins
      // exceed the battles.
      wins.set_seasonid(SeasonAt(change.tables, change.Now()) - ago);
      wins.set_arenawincount(card.star() / (ago + 1));
      wins.set_arenabattlecount(card.star() + 2 + ago * 2);
      wins.set_rankingwincount(card.star() / 3);
      wins.set_rankbattlecount(card.star() / 2);
    }
  }
}

/// Each lineup has other heroes and a name: when it plays, which reads the same in every language.
void NameLineups(Player& player, const Tables& tables) {
  constexpr const char* kNames[] = {"19:30", "14:00", "20:15", "18:45", "22:00", "21:10", "0:00"};
  std::set<std::string> roles;
  for (int number = 0; number < player.lineups_size(); ++number) {
    Lineup& lineup = *player.mutable_lineups(number);
    // The names start over after the seventh lineup.
    lineup.set_name(kNames[number % std::size(kNames)]);
    lineup.set_win(number * 3);
    // The first lineup keeps the heroes that it has.
    if (!number) continue;
    for (int place = 0; place < lineup.members_size(); ++place) {
      // Another hero of the same class.
      LineupMember& member = *lineup.mutable_members(place);
      // A hero without a row counts as class 0.
      const auto class_of = [&](int hero) {
        const auto* row = tables.Row<Game::Cfg_Hero_JsonReader>(hero);
        return row ? row->heroType : 0;
      };
      // The hero's number stands behind the underscore of the roleuid. Without an underscore npos
      // + 1 wraps to 0, and the whole text is read.
      const int wanted = class_of(
          RoleOf(player, std::stoi(member.roleuid().substr(member.roleuid().find('_') + 1))).rolecfgid());
      std::vector<const Role*> others;
      // The hero himself is among them, so the list isn't empty and the remainder below has
      // something to divide by.
      for (const Role& role : player.roles())
        if (class_of(role.rolecfgid()) == wanted) others.push_back(&role);
      // The lineup's number picks in a ring: with three of a class, lineup 1 takes the second, 2
      // the third and 3 the first.
      member.set_roleuid(others[number % others.size()]->roleuid());
    }
  }
}

/// Of his letters, the oldest first.
constexpr Words kTitles[] = {{"深夜场", "The Late Show"},
                             {"来晚了", "Too late"},
                             {"谢谢你", "Thank you"},
                             {"一个包裹", "A parcel"},
                             {"在你座位下找到的", "Found under your seat"},
                             {"排练", "Rehearsal"}};
const Sayings kTitlesInChinese(kTitles);

// Titles and letters are two lists that are read side by side, so they need the same order and the
// same number. A letter added to one needs its title in the other.
void WriteMails(Change& change) {
  constexpr int kRead = 2, kTaken = 2, kThanks = 2, kHour = 3600;
  std::string chinese, english;
  for (int page = 1; page <= 12; ++page) {
    chinese += fmt::format("第{}页。灯灭了，狐狸打了个喷嚏，台上谁也不记得该谁说话。\n\n", page);
    english += fmt::format(
        "Page {}. The lamp went out, the fox sneezed, and nobody on stage remembered whose line it was.\n\n",
        page);
  }
  // Points into the two strings, which have to live and stay unchanged until the letters are
  // written.
  const Words story{chinese.c_str(), english.c_str()};
  const struct {
    Words content;
    decltype(Letter::items) items;
    // The age is in seconds, and days keeps Letter's own default where none is given. The second
    // letter has 3 days and is 8 days old, so its time is up.
    int ago, days = Letter().days;
  } letters[] = {
      {story, {}, 9 * Clock::kDay},
      {{"这些是上个月的。", "These were for last month."}, {{kCoins, 50}}, 8 * Clock::kDay, 3},
      {{"谢谢你的掌声。", "For the applause."}, {{kCoins, 80}}, 7 * Clock::kDay},
      {{"当心亮片。", "Mind the glitter."},
       {{kCoins, 300}, {kDrawTickets, 2}, {1006, 1}, {201, 1}},
       Clock::kDay},
      {{"一枚金币。我们觉得是你的。", "One coin. We think it is yours."}, {{kCoins, 1}}, kHour},
      {{"明天十点。茶请自带。", "Tomorrow at ten. Bring your own tea."}, {}, 60},
  };
  const Words* title = kTitles;
  for (const auto& letter : letters)
    Write(change.player,
          {.title = (title++)->english,
           .content = InBothLanguages([&](const SavedAccount& reader) { return letter.content.For(reader); }),
           .items = letter.items,
           .days = letter.days},
          change.Now() - letter.ago);
  // Counts back from the end, where the six letters have just been added: with 6 mails it is 6 - 6
  // + 2 = 2, the third, and with one more before them 3. MakeRich writes the welcome letter only
  // afterwards, as it would shift this count.
  Mail& taken = *change.player.mutable_mails(change.player.mails_size() -
                                             static_cast<int>(std::size(letters)) + kThanks);
  taken.set_status(kRead);
  taken.set_attachmentstatus(kTaken);
}

// Leaves each road half way, with some rewards taken and others not, so that both states are there
// at once.
void Climb(Change& change) {
  Player& player = change.player;
  NewArena& road = *player.mutable_newarena();
  road.set_stars(13);
  road.set_winbattlecount(31);
  constexpr int kLastClaimed = 4;
  // Rewards with a higher code keep the state that they have.
  for (ArenaReward& reward : *road.mutable_rewards())
    if (reward.awardcode() <= kLastClaimed) reward.set_receivestate(kClaimed);
  // Ranks come from RankFor, as they do when a season turns, so that score and rank agree. Each
  // earlier month lies 3 points lower: 13 points give 10 and 7 before, 8 give 5 and 2. The month
  // before is added first, since the past is kept with the newest in front.
  const auto climb = [&](int mode, int points, Ranking& season, auto& past) {
    season.set_score(points);
    season.set_maxscore(points);
    season.set_rank(RankFor(change.tables, mode, points));
    season.set_winbattlecount(points + 4);
    for (int ago = 1; ago <= 2; ++ago) {
      ArenaRecord& record = *past.Add();
      record.set_month(change.servers.clock.Season(ago));
      record.set_score(points - ago * 3);
      record.set_segment(RankFor(change.tables, mode, record.score()));
      record.set_winbattlecount(points);
    }
  };
  climb(kStandard, 13, *player.mutable_standard(), *change.saved.mutable_past_standard());
  climb(kRanked, 8, *player.mutable_ranking(), *change.saved.mutable_past_ranked());
  player.mutable_ranking()->set_lastmonthscore(19);  // a prize waits
  NewPeak& run = *player.mutable_newpeak();
  run.set_accwins(9);
  run.set_monthtotalwins(5);
  constexpr int kRunning = 2;
  run.set_currstate(kRunning);
  run.set_currmultiple(2);
  run.set_turnstate(false);  // it isn't free
  for (const int result : {1, 1, 0, 1, 1}) run.add_battleresult(result);

  // Chapter 1 gets all its goals reached and claimed and goes to the finished ones, while chapter
  // 2 becomes the running one.
  AchievementTask done = ChapterOf(change.tables, 1);
  for (Task& task : *done.mutable_tasks()) {
    task.set_step(GoalOf(change.tables, task.id()));
    task.set_state(kClaimed);
  }
  *change.saved.add_chapters() = done;
  *player.mutable_achievementtask() = ChapterOf(change.tables, 2);

  // He has 400 in all, 40 beyond level five. Level 1 is claimed on both tracks and level 2 on the
  // first one only, so that the others up to five are still open.
  constexpr int kLevelFive = 360;
  Active& pass = *player.mutable_active();
  pass.set_allexp(kLevelFive + 40);
  pass.set_weekexp(120);
  pass.set_pstate(1);
  for (const auto& [level, track] : {std::pair{1, 1}, {2, 1}, {1, 2}}) {
    ActiveRecord& claim = *pass.add_awards();
    claim.set_activelv(level);
    claim.set_awardtype(track);
    claim.set_receivestate(kClaimed);
  }
  // The first task of each set is brought to its goal and its state left alone, so that it isn't
  // claimed here. A set without tasks has no first one to touch.
  for (ActiveTask& set : *change.saved.mutable_pass_tasks()->mutable_daytasks())
    if (!set.tasks().empty()) set.mutable_tasks(0)->set_step(GoalOf(change.tables, set.tasks(0).id()));
}

// Remainders mix the kinds of ties. By i % 3, 0 means that both follow each other, 1 that only he
// does and 2 that only the other does; every fourth is a rival too and every second a visitor. A
// follow is kept with the follower, so the other direction is written to that account through Of.
void Meet(Change& change) {
  SavedAccount& account = change.saved;
  const int me = change.player.actinfo().userid(), now = change.Now();
  constexpr int kMet = 12;  // of those who live here
  for (int i = 0; i < kMet; ++i) {
    const int person = Accounts::kFirstPerson + i, when = now - i * 7000;
    if (!change.servers.accounts.Find(person)) continue;
    if (i % 3 != 2) (*account.mutable_follows())[person].set_since(when);
    if (i % 3 != 1) (*change.Of(person).saved.mutable_follows())[me].set_since(when);
    if (i % 4 == 0) (*account.mutable_challengers())[person] = when;
    if (i % 2 == 0) (*account.mutable_visitors())[person] = when;
  }
  for (const Accounts::Account* other : change.servers.accounts.All()) {
    const int user = other->player->actinfo().userid();
    // Without this test the loop would make everybody who lives here a friend on both sides and
    // undo the mix above.
    if (user == me || Accounts::IsPerson(user)) continue;
    (*account.mutable_follows())[user].set_since(now);
    (*change.Of(user).saved.mutable_follows())[me].set_since(now);
  }
  account.mutable_seen()->set_visits(58);
  account.mutable_seen()->set_likes(17);
  account.mutable_seen()->set_respect(6);
}

/// Three exchanges are done; the cards of another one wait for him.
void Swap(Change& change) {
  constexpr int kTaken = 1, kCollected = 2;
  constexpr int kCards[][2] = {{1004, 1006}, {1009, 1002}, {2001, 2004}, {1003, 1008}};
  for (const auto& [given, got] : kCards) {
    SwapInfo& swap = *change.player.add_swaps();
    // Read after the entry was added, so that it starts at 1 if he had no swaps. Each exchange
    // lies 400,000 seconds further back than the one before, about 4.6 days.
    const int number = change.player.swaps_size();
    swap.set_tweetid("swap" + std::to_string(number));
    swap.set_time(change.Now() - number * 5 * 80'000);
    swap.set_publisherid(change.player.actinfo().userid());
    swap.set_reviewerid(Accounts::kFirstPerson + number);
    // The reviewer has to exist, as what Find returns is used untested. For an account without
    // swaps these are the four that follow kFirstPerson.
    swap.set_reviewernickname(change.servers.accounts.Find(swap.reviewerid())->player->actinfo().nickname());
    for (const auto& [cards, item] :
         {std::pair(swap.mutable_publisheritem(), given), std::pair(swap.mutable_revieweritem(), got)}) {
      cards->set_itemid(item);
      cards->set_itemnum(3);
    }
    // Number 1, the newest, is the one whose cards still wait. There is one only if the list was
    // empty at the start.
    swap.set_status(number == 1 ? kTaken : kCollected);
  }
  change.player.mutable_baseinfo()->set_cardswapcount(change.player.swaps_size());
  CoolDown& waits = *change.player.add_cools();
  waits.set_what("Card_Swap_Limit");
  waits.set_count(1);
}

void Remember(Change& change) {
  constexpr int kBattles = 20, kRecords = 12, kDraws = 60;
  Player& player = change.player;
  const int me = player.actinfo().userid(), now = change.Now();
  CareerData& career = *change.saved.mutable_career();
  for (int i = 0; i < kBattles; ++i) {
    BattleData& battle = *career.add_battledata();
    battle.set_battletype(i % 3 ? kStandard : kRanked);
    // Lost are 2, 3, 7, 10, 12 and 17, which leaves 14 wins in 20 battles.
    battle.set_iswin(i % 5 != 2 && i % 7 != 3);
    // Remainders spread the values and give the same ones each time: damage from 90 to 199, shield
    // below 60, heal below 45. For i = 3 the damage is 90 + 111 % 110 = 91.
    battle.set_damage(90 + i * 37 % 110);
    battle.set_shield(i * 23 % 60);
    battle.set_heal(i * 17 % 45);
  }
  career.mutable_collectionstats()->set_callcount(kDraws);
  BattleStats& stats = *career.mutable_battlestats();
  stats.set_onlinetime(1260);
  stats.set_onelivewincount(4);
  stats.set_alllivewincount(7);
  stats.set_maxwinningstreak(6);
  stats.set_killroles(143);
  stats.set_useaces(88);
  stats.set_usecards(1207);
  stats.set_magic(2315);
  stats.set_damage(5120);
  stats.set_shield(880);
  stats.set_heal(1040);
  const std::array heroes = {1001, 1002, 1003, 1004};
  for (int i = 0; i < kRecords; ++i) {
    BattleRecord& record = *player.add_brs();
    const int rival = Accounts::kFirstPerson + i;
    record.set_ty(i % 3 ? kStandard : kRanked);
    // The oldest comes first: the first record is 60,000 seconds old, the last one 5,000.
    record.set_time(now - (kRecords - i) * 5000);
    record.set_winnerid(i % 3 == 1 ? rival : me);
    // He has to come first and the rival second, as PlayRecords takes the rival from place 1. No
    // tvid is set, and by that PlayRecords knows a record that is still to be played.
    for (const int side : {me, rival}) {
      BattleRecordLineup& lineup = *record.add_lineups();
      lineup.set_userid(side);
      if (const Accounts::Account* account = change.servers.accounts.Find(side)) {
        lineup.set_nickname(account->player->actinfo().nickname());
        lineup.set_avatar(account->player->baseinfo().avatar());
      }
      for (size_t place = 0; place < heroes.size(); ++place) {
        // The rival plays 1006 to 1009 against his 1001 to 1004.
        lineup.add_roleids(side == me ? heroes[place] : heroes[place] + 5);
        lineup.add_equipids(2001 + static_cast<int>(place));
      }
      lineup.add_itemids(3001);
      lineup.add_itemids(3002);
    }
  }
  Draws& draws = *change.saved.add_draws();
  draws.set_pool_type(2);
  for (int i = 0; i < kDraws; ++i) {
    DrawCardRecord& draw = *draws.add_records();
    // Every tenth draw is a hero, from 1001 for the first to 1006 for i = 50. The others are
    // equipment: i = 15 gives 2001 + 3 = 2004.
    draw.mutable_carditem()->set_itemid(i % 10 ? 2001 + i % 12 : 1001 + i / 10);
    draw.mutable_carditem()->set_itemnum(1);
    // In milliseconds, which don't fit into an int, so the product is made in 64 bits. The newest
    // draw comes first and each further one lies 15 minutes back.
    draw.set_drawtime(int64_t{1000} * (now - i * 900));
  }
}

/// Records that can be watched, one after the other: he plays by himself, in no time.
void PlayRecords(Sandbox& servers, int me) {
  // Does one of two things for the first record without a tvid: given a battle, it stores it
  // there; given null, it opens one for it. When no such record is left it does nothing, and so
  // the chain ends. It holds the id and not the account or a record, since it runs long after this
  // call and has to look them up afresh.
  const auto next = [&servers, me](const BattleRecord* played) {
    const Accounts::Account& account = *servers.accounts.Find(me);
    const auto is_open = [](const BattleRecord& record) { return record.tvid().empty(); };
    const auto open = std::ranges::find_if(account.player->brs(), is_open);
    if (open == account.player->brs().end()) return;
    const int rival = open->lineups(1).userid(), type = open->ty();
    if (!played) {
      Battles::Guests guests{battle::GuestOf(*account.player), GuestAs(servers, rival)};
      guests[0].seat.is_ai = true;
      // The pace is 0 only while Open runs and is put back right after, so that battles opened by
      // others keep theirs.
      const float pace = std::exchange(servers.battle_times.pace, 0.f);
      servers.battles->Open(std::move(guests), type);
      servers.battle_times.pace = pace;
      return;
    }
    Change::Make(servers, me, [&](Change& change) {
      BattleRecord& record = *std::ranges::find_if(*change.player.mutable_brs(), is_open);
      // The played battle replaces the whole record except for its time, so that the list keeps
      // its order. With the tvid that comes along the record is no longer open.
      const int time = record.time();
      record = *played;
      record.set_time(time);
    });
  };
  servers.battles->news.push_back([&servers, me, next](const BattleRecord& line) {
    // Hears of other battles too, and takes only those that have a winner and him in the first
    // seat.
    if (!line.winnerid() || line.lineups(0).userid() != me) return;
    const auto& known = servers.accounts.Find(me)->player->brs();
    if (std::ranges::count(known, line.tvid(), &BattleRecord::tvid)) return;  // one of his own
    // First store, then open: the other way round, the same record would still be open and be
    // played again.
    next(&line);
    next(nullptr);
  });
  // Left to the loop, so that the first battle opens after this call has returned and not in the
  // middle of the change.
  servers.loop.Later(0, [next] { next(nullptr); });
}

}  // namespace

void MakeRich(Change& change) {
  Player& player = change.player;
  Base& base = *player.mutable_baseinfo();
  player.mutable_actinfo()->set_nickname(FirstName(change.servers, player, ""));  // his records tell it
  base.set_newhandchangename(false);
  if (IsInTutorial(player)) player.add_tutorials()->set_tutorialid(kTutorialDone);
  base.set_logindays(40);
  base.set_signature("Wendmark, 19:30!");
  GiveThings(change);
  // Picture and frame in the form that WearAvatar stores. GiveThings has given both, 104 and 201.
  base.set_avatar("104_201");
  RaiseHeroes(change);
  NameLineups(player, change.tables);
  WriteMails(change);
  Write(player, WelcomeLetter(), change.Now());
  Climb(change);
  Meet(change);
  Swap(change);
  Remember(change);
  PlayRecords(change.servers, player.actinfo().userid());
  for (auto& [function, state] : *change.saved.mutable_functions()) state = 2;
  // Something of each kind is new. Lines and posters are locked until their hero has stars: he has most.
  const auto stars = [](const Card& card) { return card.cardtype() == kHeroCard ? card.maxstar() : -1; };
  // Cards that aren't heroes count as -1, so that even a hero without stars comes before them. He
  // needs at least one card, as the result is used untested.
  const int veteran = std::ranges::max_element(player.cards(), {}, stars)->cardid();
  // Goes through the kinds by number, both ends included. A kind that already has marks with plain
  // ids is left as it is.
  for (int type = CARD_SHOP; type <= BATTLE_PASS_TASK_AWARD; ++type) {
    const auto known = change.saved.red_points().find(type);
    if (known != change.saved.red_points().end() && !known->second.redpos().empty()) continue;
    if (type == ACTIVITY_TASK || type == SKIN) continue;
    if (type == FACE) continue;                // he has had all of them from the first day
    if (type == CLIENT_DEAL_NOTIFY) continue;  // without the publisher's accounts there is no help desk
    // A voice is marked by hero and part, a picture by hero alone. Other kinds up to
    // COLLECTION_SHOP get a number made from their own, as 3 would give 301, and those beyond get
    // 0.
    if (type == VOICE)
      change.Mark(type, veteran, 1);
    else
      change.Mark(type, type == PICTURE ? veteran : type <= COLLECTION_SHOP ? type * 100 + 1 : 0);
  }
}

}  // namespace sandbox
