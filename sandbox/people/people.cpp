/*
 * Gives the house its own inhabitants and makes them look alive. MoveIn sets up an account for
 * each row of kPeople, LetPeopleClimb then gives it ranks and victories that suit the day of the
 * season, and DoingOf works out from battles and clock what somebody is doing. The accounts must
 * be there before anybody climbs, and kMoveIn keeps that order at the start. Ids count from
 * Accounts::kFirstPerson in the order of the rows, which the functions that pick rivals and guests
 * rely on.
 */
#include "sandbox/people/people.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "config/hero_tables.h"
#include "config/rank_tables.h"
#include "foundation/constant.h"
#include "model/people/doing.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/played.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/posts.h"
#include "sandbox/people/words.h"
#include "sandbox/player/profile.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

// Those who live here, so that nobody plays in an empty house. They have accounts like everybody else.

namespace sandbox {
namespace {

using namespace Protocol;

// DoingOf divides the clock by it, LiveOn wakes at its multiples, and it is how long somebody
// stays idle after a battle. The three belong together: with different values clients would hear
// of a change too early or too late.
constexpr int kTurnSeconds = 300;  // so often they do something else

struct Person {
  int rival;  // row of Cfg_ArenaNPC_Json whose name and heroes he has; 0: none
  const char* name;
  Words signature;                    // some speak only one language
  int picture, level, stars, points;  // points at the height of a season
};
// The place of a row decides the id of its account. New people belong at the end; a row put in
// between would hand the accounts behind it to somebody else.
constexpr Person kPeople[] = {
    {101, "", {"我只是进来躲雨的。", "I only came in to get out of the rain."}, 100, 4, 9, 1},
    {102, "", {"芦苇会弯，规矩也会。", "Reeds bend. So do rules."}, 115, 7, 16, 9},
    {103, "", {"英雄一周浇两次水。", "Water your heroes twice a week."}, 110, 9, 24, 14},
    {104, "", {"从未输过，除了输的那几次。", "Undefeated, except for the times I lost."}, 105, 14, 47, 31},
    {0, "Paper Wren", {"", "Folds under pressure, unfolds again."}, 102, 3, 5, 2},
    {0, "灯阿圆", {"灯亮着，我就在。", ""}, 103, 5, 11, 7},
    {0, "Velvet Oak", {"", "Looking for friends who don't play foxes."}, 108, 6, 13, 8},
    {0, "墨小满", {"输了也要谢幕。", ""}, 111, 8, 21, 12},
    {0, "Brass Penny", {"", "Tossed a coin. It is still up there."}, 104, 2, 3, 1},
    {0, "月石头", {"白天睡觉，晚上登台。", ""}, 117, 11, 33, 20},
    {0, "Merry Tate", {"", "Collects left gloves."}, 113, 10, 28, 17},
    {0, "风十一", {"第十一次试镜，这次一定。", ""}, 119, 5, 8, 6},
    {4, "", {"钥匙在门垫下面。", "The key is under the mat."}, 105, 12, 36, 11},
    {105, "", {"半顶帽子也好过没有帽子。", "Half a hat is better than no hat."}, 111, 3, 6, 3},
    {106, "", {"哪块地板会响，我都知道。", "I know every board that creaks."}, 115, 6, 12, 4},
    {107, "", {"谁看见我另一只鞋了？", "Has anybody seen my other shoe?"}, 109, 4, 7, 1},
    {108, "", {"另一个比我高。", "The other one is taller."}, 101, 5, 10, 9},
    {109, "", {"你好了我就好。没好也行。", "Ready when you are. Or when you aren't."}, 114, 9, 26, 15},
    {110, "", {"从这上面，什么都看得见。", "From up here one sees everything."}, 112, 13, 41, 24},
};

/// What those say who come to newcomers, by their row of Cfg_ArenaNPC_Json: they bring three heroes.
struct FirstWords {
  int rival;
  Words words;
};
constexpr FirstWords kFirstWords[] = {
    {4, {"三位英雄。第四位拿着钥匙。", "Three heroes. The fourth has the key."}},
    {101, {"我只带了三位英雄进来躲雨。", "I only got three heroes out of the rain."}},
    {105, {"三位英雄，两顶半帽子。", "Three heroes, two and a half hats."}},
    {106, {"站三位英雄，地板刚好不响。", "With three heroes, no board creaks."}},
    {107, {"三位英雄，五只鞋。", "Three heroes, five shoes."}},
    {108, {"三位英雄。另一个数过了。", "Three heroes. The other one counted."}},
};

/// What somebody does who plays such a battle.
int StateFor(int battle_type) {
  using State = Game::Constant::EnumGameModelType;
  // Whatever is neither standard nor ranked shows as a battle among friends.
  return static_cast<int>(battle_type == kStandard ? State::StandardModeBattle
                          : battle_type == kRanked ? State::RankBattle
                                                   : State::FriendBattle);
}

/// Plays with a rival's heroes, better ones the longer he has been here.
void Dress(Player& player, const Tables& tables, const Game::Cfg_ArenaNPC_JsonData& row) {
  // Whole levels only: a person of level 4 has heroes of level 2, one of level 14 has them at 5.
  constexpr int kLevelsToABetterHero = 3;
  const int level = 1 + player.baseinfo().playerlv() / kLevelsToABetterHero;
  const int heroes[kHeroPlaces] = {row.heroId0, row.heroId1, row.heroId2, row.heroId3};
  const int equipment[kHeroPlaces] = {row.equip0, row.equip1, row.equip2, row.equip3};
  for (int place = 0; place < kHeroPlaces; ++place) {
    const int hero = heroes[place], equip = equipment[place];
    // The hero has to be given before the roles are searched, as the lineup needs the roleuid that
    // he gets there. The first lineup with its members must exist already, so MoveIn calls
    // StartPlayer before this.
    Give(player, tables, hero, 1);
    Give(player, tables, equip, 1);
    LineupMember& member = *player.mutable_lineups(0)->mutable_members(place);
    member.set_equipid(equip);
    for (Role& role : *player.mutable_roles())
      if (role.rolecfgid() == hero) {
        role.set_rolelv(level);
        member.set_roleuid(role.roleuid());
      }
  }
  player.mutable_baseinfo()->set_favouritecardid(row.heroId0);
}

void MoveIn(Sandbox& servers, int id, const Person& person) {
  SavedAccount& account = *servers.accounts.Invite(id).saved;
  Player& player = *account.mutable_player();
  MovePosts(account);
  // Name and translation are set before the test for an earlier life, so they are renewed at each
  // start. What comes after it is for new accounts, and would otherwise reset what a person has
  // reached.
  const auto* rival = servers.tables.Row<Game::Cfg_ArenaNPC_JsonReader>(person.rival);
  player.mutable_actinfo()->set_nickname(rival ? servers.tables.Text(rival->name_language).en : person.name);
  const auto& [chinese, english] = person.signature;
  if (*chinese && *english) Sayings::Know(english, chinese);
  if (player.has_baseinfo()) return;  // has lived here before
  StartPlayer(account, servers.tables, servers.clock.Now());
  Base& base = *player.mutable_baseinfo();
  // English goes first, because that is the side under which Know has been given the pair.
  base.set_signature(*english ? english : chinese);
  base.set_avatar(std::to_string(person.picture) + "_200");
  base.set_playerlv(person.level);
  base.set_logindays(person.level * 5);
  // Who has no row of his own among the rivals borrows the heroes of one, chosen by his id. The
  // modulo needs at least one row.
  const auto rivals = servers.tables.Rows<Game::Cfg_ArenaNPC_JsonReader>();
  if (!rivals.empty())
    Dress(player, servers.tables, rival ? *rival : rivals[static_cast<size_t>(id) % rivals.size()]);
  player.mutable_newarena()->set_stars(person.stars);
  player.mutable_newarena()->set_winbattlecount(person.stars);
  // Rounded down: 47 stars give each card 11, and 3 stars give 0.
  for (Card& card : *player.mutable_cards()) card.set_star(person.stars / 4);
}

/// Two of them take notice of everybody who comes, unless he follows them: nobody tells his client of new
/// friends here.
void Notice(Sandbox& servers, Session& session) {
  // With 19 people, two numbers that are five apart do not lead to the same one: user 40 gets the
  // places 2 and 7.
  const int user = session.UserId();
  for (const int person : {PersonBy(user), PersonBy(user + 5)})
    if (!session.account->saved->follows().contains(person))
      Change::Make(servers, person, [&](Change& change) {
        // The first date stays. If it were set at each login, MarkLists would report the same fan
        // as new each time.
        if (!change.saved.follows().contains(user))
          (*change.saved.mutable_follows())[user].set_since(change.Now());
      });
}

/// A battle has begun, or is over.
void TellPlaying(Sandbox& servers, const BattleRecord& line) {
  for (const BattleRecordLineup& side : line.lineups()) {
    const int user = side.userid();
    if (!Accounts::IsPerson(user)) continue;
    TellDoing(servers, user);
    // With a winner the battle is over, and DoingOf lets the person idle for one turn. When that
    // has run out his state changes without any event, so it is told once more then.
    if (line.winnerid()) servers.clock.Later(kTurnSeconds, [&servers, user] { TellDoing(servers, user); });
  }
}

/// As many victories, and the defeats between them, bring regular players so far.
void LetCareerGrow(SavedAccount& account, const Person& person) {
  // Each figure is a least value worked out from level, stars or login days: 47 stars make 47 * 6
  // = 282 felled heroes, 47 / 4 = 11 last stands and 47 / 25 = 1 whole team. As the greater of old
  // and new is kept, running it again adds nothing, and what was won in real battles is not lost.
  constexpr int kMinutesADay = 40, kDrawsToALevel = 5, kCoinsToAWin = 530, kFelledToAWin = 6,
                kSuperSkillsToAWin = 8, kCardsToAWin = 38, kManaToAWin = 78, kDamageToAWin = 450,
                kShieldToAWin = 115, kHealingToAWin = 210, kWinsToALastStand = 4, kWinsToAWholeTeam = 25;
  const int victories = person.stars;
  BattleStats& stats = *account.mutable_career()->mutable_battlestats();
  stats.set_onlinetime(std::max(stats.onlinetime(), account.player().baseinfo().logindays() * kMinutesADay));
  stats.set_killroles(std::max(stats.killroles(), victories * kFelledToAWin));
  stats.set_useaces(std::max(stats.useaces(), victories * kSuperSkillsToAWin));
  stats.set_usecards(std::max(stats.usecards(), victories * kCardsToAWin));
  stats.set_magic(std::max(stats.magic(), victories * kManaToAWin));
  stats.set_damage(std::max(stats.damage(), victories * kDamageToAWin));
  stats.set_shield(std::max(stats.shield(), victories * kShieldToAWin));
  stats.set_heal(std::max(stats.heal(), victories * kHealingToAWin));
  stats.set_onelivewincount(std::max(stats.onelivewincount(), victories / kWinsToALastStand));
  stats.set_alllivewincount(std::max(stats.alllivewincount(), victories / kWinsToAWholeTeam));
  CollectionStats& collection = *account.mutable_career()->mutable_collectionstats();
  collection.set_callcount(std::max(collection.callcount(), person.level * kDrawsToALevel));
  collection.set_gold(std::max(collection.gold(), victories * kCoinsToAWin));
}

/// They do something else now and then, see DoingOf().
void LiveOn(Sandbox& servers) {
  // Waits for the next multiple of 300 seconds, when DoingOf moves on: at 1000 that is 200 seconds
  // away, at 1200 a whole turn. Each run plans the following one, so the chain goes on by itself.
  const int left = kTurnSeconds - servers.clock.Now() % kTurnSeconds;
  servers.clock.Later(static_cast<float>(left), [&servers] {
    for (const Accounts::Account* account : servers.accounts.All())
      if (Accounts::IsPerson(account->player->actinfo().userid()))
        TellDoing(servers, account->player->actinfo().userid());
    LiveOn(servers);
  });
}

const Serves kMoveIn([](Sandbox& servers) {
  if (servers.tables.Rows<Game::Cfg_Hero_JsonReader>().empty())
    return;  // without the game's tables nobody can play
  for (const auto& rival : servers.tables.Rows<Game::Cfg_ArenaNPC_JsonReader>()) {
    const auto& name = servers.tables.Text(rival.name_language);
    Sayings::Know(name.en, name.zh);
  }
  // RivalOf puts the English words into the seat, so their Chinese side must be known beforehand.
  for (const auto& [rival, words] : kFirstWords) Sayings::Know(words.english, words.chinese);
  int id = Accounts::kFirstPerson;
  for (const Person& person : kPeople) MoveIn(servers, id++, person);
  LetPeopleClimb(servers);
  servers.game.AfterLogin([&servers](Session& session) {
    Notice(servers, session);
    TellDoing(servers, session.UserId());
  });
  // The time of leaving is what AwaySince shows for a real player later.
  servers.game.AfterLeaving([&servers](int user) {
    Change::Make(servers, user, [](Change& change) { change.saved.set_last_seen(change.Now()); });
    TellDoing(servers, user);
  });
  servers.battles->news.push_back([&servers](const BattleRecord& line) { TellPlaying(servers, line); });
  LiveOn(servers);
});

}  // namespace

// Works out scores and seasons from the calendar, not from what was there before, so it can be run
// again on any day. Victories and stars of cards can rise through it but not fall.
void LetPeopleClimb(Sandbox& servers) {
  constexpr int kMonths = 3, kDays = 30, kLevelsToAWin = 3;
  const Clock& clock = servers.clock;
  const int day = clock.Day(), season = SeasonAt(servers.tables, clock.Now());
  const auto climb = [&](int mode, int height, Ranking& now, auto& past) {
    // Starts at a third of the height and gains one point a day: with a height of 31 it is 10 on
    // day 1, 19 on day 10 and 31 from day 22 on.
    now.set_score(std::min(height, height / 3 + day - 1));
    now.set_maxscore(now.score());
    now.set_winbattlecount(now.score());
    now.set_rank(RankFor(servers.tables, mode, now.score()));
    now.set_month(clock.Season());
    // Emptied first, so that another run does not add the same three seasons again. Each of them
    // ended at the full height.
    past.Clear();
    for (int ago = 1; ago <= kMonths; ++ago) {
      ArenaRecord& record = *past.Add();
      record.set_score(height);
      record.set_winbattlecount(height);
      record.set_segment(RankFor(servers.tables, mode, height));
      record.set_month(clock.Season(ago));
    }
  };
  int id = Accounts::kFirstPerson;
  for (const Person& person : kPeople) {
    SavedAccount& account = *servers.accounts.Find(id++)->saved;
    Player& player = *account.mutable_player();
    const int wins = person.level / kLevelsToAWin;
    climb(kStandard, person.points, *player.mutable_standard(), *account.mutable_past_standard());
    climb(kRanked, person.points / 2, *player.mutable_ranking(), *account.mutable_past_ranked());
    climb(kPeak, wins, *player.mutable_newpeak()->mutable_ranking(), *account.mutable_past_arena());
    // The share of the month that has passed, rounded up: 4 wins give 1 on day 1 and 2 on day 8.
    // On day 31 the sum would be 5, so it is held at 4.
    player.mutable_newpeak()->set_monthtotalwins(std::min(wins, (wins * day + kDays - 1) / kDays));
    LetCareerGrow(account, person);
    constexpr int kBuysTickets = 9;  // from this level on
    if (person.level >= kBuysTickets) {
      Active& ticket = *player.mutable_active();
      // A ticket of another season is emptied; within the same season what it holds stays.
      if (ticket.seasonid() != season) ticket.Clear();
      ticket.set_seasonid(season);
      ticket.set_pstate(1);
    }
    BattleStats& stats = *account.mutable_career()->mutable_battlestats();
    for (Card& card : *player.mutable_cards()) {
      // The card's id spreads the numbers a little: with 47 stars they lie between 23 and 27. For
      // the streak, six wins count as one, rounded up, so 25 wins make 5.
      card.set_standardwincount(std::max(card.standardwincount(), person.stars / 2 + card.cardid() % 5));
      constexpr int kWinsToAStreak = 6;
      const int streak = (card.standardwincount() + kWinsToAStreak - 1) / kWinsToAStreak;
      card.set_winstreakmax(std::max(card.winstreakmax(), streak));
      stats.set_maxwinningstreak(std::max(stats.maxwinningstreak(), streak));
      // A third of all wins, rounded down: 25 give 8 a month.
      const int in_a_month = card.standardwincount() / kMonths;
      auto& months = *card.mutable_battlewindata();  // older ones stay: nobody's victories become fewer
      // Takes out the same four seasons that are added again below, from `season - 3` to `season`.
      // If the two ranges differed, a month would stand there twice or be lost.
      months.erase(
          std::remove_if(months.begin(), months.end(),
                         [&](const BattleWinData& month) { return month.seasonid() >= season - kMonths; }),
          months.end());
      for (int ago = 0; ago <= kMonths; ++ago) {
        BattleWinData& month = *months.Add();
        month.set_seasonid(season - ago);
        // The running month has its share so far: of 8 wins, 4 on day 15. Twice as many battles as
        // wins means that half of them were won.
        month.set_arenawincount(ago ? in_a_month : in_a_month * day / kDays);
        month.set_arenabattlecount(2 * month.arenawincount());
      }
      int won = 0;
      for (const BattleWinData& month : months) won += month.arenawincount();
      card.set_star(std::max(card.star(), won));  // a star each
    }
  }
}

// Nothing is stored for a person: a battle that is going on comes first, then the rest after one,
// then the timetable. Real players have what their session says, Online if it says nothing, and 0
// without a session.
int DoingOf(Sandbox& servers, int user) {
  using State = Game::Constant::EnumGameModelType;
  const Battles::Place* place = servers.battles->Find(user);
  if (!Accounts::IsPerson(user)) {
    const Session* session = servers.game.Find(user);
    if (!session) return 0;
    return session->doing ? session->doing : static_cast<int>(State::Online);
  }
  if (place && place->IsPlaying()) return StateFor(place->room->Type());
  // Whoever has just played stays for a word with his rival.
  const Accounts::Account* account = servers.accounts.Find(user);
  if (account && !account->player->brs().empty() &&
      account->player->brs().rbegin()->time() > servers.clock.Now() - kTurnSeconds)
    return static_cast<int>(State::Idle);
  // The table has 11 turns, so it begins again after 55 minutes. The factor 7 sets neighbouring
  // ids seven places apart, so they do not move through it in step. Within one turn each caller
  // gets the same answer.
  constexpr State kDays[] = {State::Offline, State::Idle,    State::StandardModeBattle, State::Collecting,
                             State::Moments, State::Offline, State::RankBattle,         State::Shop,
                             State::Idle,    State::Offline, State::ChangeLineup};
  return static_cast<int>(kDays[(size_t{7} * user + servers.clock.Now() / kTurnSeconds) % std::size(kDays)]);
}

int AwaySince(Sandbox& servers, int user) {
  if (DoingOf(servers, user)) return 0;
  // The beginning of the present turn, as dividing first drops the rest: 1000 becomes 900.
  if (Accounts::IsPerson(user)) return servers.clock.Now() / kTurnSeconds * kTurnSeconds;
  return servers.accounts.Find(user)->saved->last_seen();
}

// The state is worked out once and pushed to those online who know him, but not to himself. A user
// without an account is passed over.
void TellDoing(Sandbox& servers, int user) {
  const Accounts::Account* who = servers.accounts.Find(user);
  if (!who) return;
  response1971 news;
  news.set_userid(user);
  news.set_status(DoingOf(servers, user));
  for (const auto& session : servers.game.Sessions())
    if (session->account && session->UserId() != user && Knows(*session->account->saved, *who->saved))
      session->Push(1971, news);
}

// Any number from 0 up leads to a person: 21 gives place 2. A negative one would give an id below
// the first, since % keeps the sign.
int PersonBy(int number) {
  constexpr int kCount = std::size(kPeople);
  return Accounts::kFirstPerson + number % kCount;
}

// `person` must have an account. His heroes come from his own player data, and the computer plays
// them.
battle::Room::Guest GuestAs(Sandbox& servers, int person) {
  constexpr int kMistakes = 25;
  battle::Room::Guest guest = battle::GuestOf(*servers.accounts.Find(person)->player);
  guest.seat.is_ai = true;
  guest.mistakes = kMistakes;
  return guest;
}

// The row numbers go into `met`, the least wanted first: the busy ones, those he has met, then
// those of distant rank. After RivalFor has chosen a row, the seat gets the account of the person
// who belongs to it.
battle::Room::Guest RivalOf(Sandbox& servers, battle::Room::Guest player, int wins, int battle_type) {
  // The table of rivals knows them by other numbers. Whoever is busy comes last, then whom he has met.
  std::vector<int> met;
  for (int i = 0; i < static_cast<int>(std::size(kPeople)); ++i)
    if (!servers.battles->IsFree(Accounts::kFirstPerson + i)) met.push_back(kPeople[i].rival);
  for (const int user : player.met) {
    // An id below the first person wraps round to a huge number, so the one comparison covers both
    // ends. Such an id is kept as it is.
    const size_t person = static_cast<size_t>(user) - Accounts::kFirstPerson;
    met.push_back(person < std::size(kPeople) ? kPeople[person].rival : user);
  }
  // Before those, whoever stands far above or below him: the farther, the later.
  const int near = wins < battle::kEasyWins ? 0 : 1;
  const int rank = RankIn(battle_type, *servers.accounts.Find(player.seat.Number())->player);
  std::vector<std::pair<int, int>> far;
  for (int i = 0; i < static_cast<int>(std::size(kPeople)); ++i) {
    const Player& person = *servers.accounts.Find(Accounts::kFirstPerson + i)->player;
    const int gap = std::abs(RankIn(battle_type, person) - rank);
    if (gap > near) far.emplace_back(gap, kPeople[i].rival);
  }
  std::ranges::sort(far, std::greater());
  for (const auto& [gap, rival] : far) met.push_back(rival);
  player.met = met;
  player.seat.rank = rank;
  battle::Room::Guest rival = battle::RivalFor(player, servers.tables, servers.battles->Random(), wins);
  // Back from the row to the account. If no person has this row, or he is busy, the rival plays as
  // the table has him. The id is worked out before that test but not used until after it.
  const auto person = std::ranges::find(kPeople, rival.seat.Number(), &Person::rival);
  const int id = Accounts::kFirstPerson + static_cast<int>(person - std::begin(kPeople));
  if (person == std::end(kPeople) || !servers.battles->IsFree(id)) return rival;
  rival.seat.id = std::to_string(id);
  const Base& base = servers.accounts.Find(id)->player->baseinfo();
  rival.seat.avatar = base.avatar();
  rival.seat.signature = base.signature();
  const auto first = std::ranges::find(kFirstWords, person->rival, &FirstWords::rival);
  // The words about three heroes are for those with few wins; later, or if he has none, his own
  // signature stays.
  if (wins < battle::kEasyWins && first != std::end(kFirstWords)) rival.seat.signature = first->words.english;
  return rival;
}

void Admire(Change& change, int person) {
  // The visit is tested before respect is raised, the like after it. Starting from 0, calls 1, 3
  // and 5 bring a visit, and calls 3 and 6 a like.
  constexpr int kVisits = 2, kLikes = 3;  // one in so many; the first one comes to see him
  Seen& seen = *change.saved.mutable_seen();
  if (seen.respect() % kVisits == 0) NoteVisitor(change, person);
  seen.set_respect(seen.respect() + 1);
  if (seen.respect() % kLikes == 0) seen.set_likes(seen.likes() + 1);
}

// Gives a person some past battles to show, unless his latest one is less than a day old.
void LetPlay(Sandbox& servers, int person) {
  constexpr int kBattles = 3, kBetween = 40 * 60;
  const auto latest = [&](int who) -> auto& { return *servers.accounts.Find(who)->player->mutable_brs(); };
  const int now = servers.clock.Now();
  if (!latest(person).empty() && latest(person).rbegin()->time() > now - Clock::kDay) return;
  // Counts down so that the times rise with the order of the records: 7200, 4800 and 2400 seconds
  // ago. Even the last lies further back than one turn, so DoingOf does not take him for somebody
  // who has just played.
  for (int i = kBattles; i > 0; --i) {
    const int rival = FindPerson(servers, Looking::ToPlay, person);
    if (!rival) return;
    servers.battles->PlayOut({GuestAs(servers, person), GuestAs(servers, rival)}, kStandard);
    for (const int who : {person, rival}) latest(who).rbegin()->set_time(now - i * kBetween);
  }
}

// Gathers all who fit by what DoingOf says of them now, and draws one by chance. It returns 0 if
// nobody fits, which callers must test before they look for an account. `but` keeps somebody from
// being matched with himself.
int FindPerson(Sandbox& servers, Looking why, int but) {
  std::vector<int> fitting;
  for (const Accounts::Account* account : servers.accounts.All()) {
    const int id = account->player->actinfo().userid();
    if (!Accounts::IsPerson(id) || id == but) continue;
    const int state = DoingOf(servers, id);
    if (why == Looking::ToPlay ? state && Game::MayBeChallenged(state) : Game::IsInBattle(state))
      fitting.push_back(id);
  }
  return fitting.empty() ? 0 : fitting[servers.battles->Random()() % fitting.size()];
}

}  // namespace sandbox
