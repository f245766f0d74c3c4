/*
 * Keeps up a feed of posts by the accounts for which IsPerson holds, without a stored schedule:
 * the clock gives the number of the newest post, and that number gives its author, text, time,
 * likes and answers. LetPeopleWrite fills in whichever recent posts are not saved yet, so it can
 * run from the timer in WriteOn and again whenever a player opens a page of posts. Publish saves
 * each post with its author, TellFollowers announces the newest one, and LetPeopleRead then queues
 * a reaction to it. Posts of players go through LetPeopleRead as well, and get an answer besides.
 */
#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// What those who live here tell each other. They write every few minutes, and read what players write.

namespace sandbox {
namespace {

using namespace Protocol;

// Post number n has the time n * 240, and its id is built from n. Another value would renumber the
// posts, and those already saved would no longer be recognised.
constexpr int kSecondsBetweenPosts = 240;
// AddEchoes dates its last possible answer 60 seconds after the post. With a shorter wait, readers
// would get answers dated in the future.
constexpr int kSecondsUntilRead = 60;  // by the others here. Players read a post only then

// The post's number modulo the length picks the entry, so neighbours here appear one after the
// other, as the question about knocking on wood and its sequel do. The length is also how many
// posts LetPeopleWrite looks back.
constexpr Words kPosts[] = {
    {"十连胜！猫头鹰还欠我一枚硬币。", "Ten wins in a row! The owl owes me a coin."},
    {"今晚一起排位吗？我带了新折好的鹤。", "Ranked tonight, anyone? I've folded a new crane."},
    {"还有谁会把两点法力留到下一回合，然后才想起来它不会留下？",
     "Who else saves two mana for the next turn, and only then remembers that it doesn't keep?"},
    {"第一次七连胜，手都在抖。", "My first seven in a row. My hands are still shaking."},
    {"头盔一年只摘一次，就是今天。", "The helmet comes off once a year. Today was the day."},
    {"灯笼补好了，欢迎来台前坐坐。", "The lanterns are mended. Come and sit by the stage."},
    {"第十一场输了。第十一场不提也罢。", "Lost the eleventh. We don't talk about the eleventh."},
    {"先举盾，再提问。", "Shield first, questions later."},
    {"求教：对面全是法师怎么办？", "Help: what does one do against nothing but mages?"},
    {"今晚前排太棒了。谢谢你们，不管你们是谁！",
     "The front row was magnificent. Thank you, whoever you are!"},
    {"收藏还差最后一张稀有卡。它在躲我。", "One rare card to go. It is hiding from me."},
    {"新阵容，老毛病：紧张。祝我手气好。", "New lineup, old nerves. Wish me a good hand."},
    {"竞技场选牌时，我总拿最好看的那张。不后悔。",
     "In the arena I always pick the prettiest card. No regrets."},
    {"升到新段位了！然后又掉了。风景不错。", "Reached a new rank! Then lost it again. Lovely view, though."},
    {"攒了整整一场的怒气，放绝招时点错了人。",
     "Saved my anger for a whole battle, then aimed the super skill at the wrong one."},
    {"谁的手套落在后台了？左手，绿色，有点忧郁。",
     "Whose glove is this, backstage? Left hand, green, slightly sad."},
    {"第九回合，灯油告急，我还剩一点生命。赢了！", "Round nine, low lamps, one health left. And I won!"},
    {"今天学到一课：治疗也是一种攻击，攻击的是对手的耐心。",
     "Lesson of the day: healing is an attack, too. It attacks your rival's patience."},
    {"约战输给了隔壁面包师。他说这叫发酵。", "Lost a duel to the baker next door. He calls it proving."},
    {"我的狐狸终于满级了。它现在不听任何人的话，包括我。",
     "My fox is fully grown at last. It listens to nobody now, me included."},
    {"有没有人和我一样，抽卡前要先敲三下桌子？",
     "Does anybody else knock on wood three times before a card draw?"},
    {"敲了三下。抽到一把勺子。算装备吧？",
     "Knocked three times. Drew a spoon. That counts as equipment, doesn't it?"},
    {"标准赛里遇到一位新人，他打完说了谢谢。今天值了。",
     "Met a newcomer in standard. He said thank you afterwards. That made my day."},
    {"雨下大了，布景里的云先躲起来了。", "It's pouring. The painted clouds were the first to take cover."},
    {"四个英雄，一个计划，零次按计划进行。", "Four heroes, one plan, not once did it go to plan."},
    {"提醒自己：护盾挡得住剑，挡不住手滑。",
     "Note to self: a shield stops swords. It doesn't stop my thumbs."},
    {"把卡背换成月亮了，感觉对手都温柔了一些。", "New card back: the moon. My rivals seem gentler already."},
    {"看了一场回放，终于明白我是怎么输的：慢慢地，然后突然地。",
     "Watched my replay. Now I know how I lost: slowly, then all at once."},
    {"今晚谁上台？我负责鼓掌，也负责起哄。", "Who's on tonight? I'll bring the applause. And the heckling."},
    {"晚安，灯街。最后走的人记得跟猫头鹰说一声。", "Good night, Lamp Street. Last one out, tell the owl."},
    {"今晚的灯是我点的，欢迎夸奖。", "I lit the lamps tonight. Praise is welcome."},
};
// A day has 360 posts. With 31 texts, 360 % 31 = 19, so the same hour tomorrow shows a text 19
// places further on; with 30 texts it would be 0.
static_assert(24 * 60 * 60 / kSecondsBetweenPosts % std::size(kPosts) != 0, "each day would repeat the last");
const Sayings kTheirPosts(kPosts);

// AddEchoes steps through these 15 by 7, so its answers, three at most, differ from each other.
// With a length of 7 or 14 they could be the same.
constexpr Words kAnswers[] = {
    {"说得好！", "Well said!"},
    {"坐后排的也听见了。", "We heard you in the back row."},
    {"下一场我请喝茶。", "Tea is on me after the next one."},
    {"抄进我的剧本里了。", "That goes into my prompt book."},
    {"我也是！还以为只有我。", "Me too! I thought I was the only one."},
    {"猫头鹰点了点头。它很少点头。", "The owl nodded. It hardly ever nods."},
    {"改天教教我。", "You must teach me that some day."},
    {"有回放吗？我想看。", "Is there a replay? I'd love to see it."},
    {"哈哈，笑得帽子都掉了。", "Ha! I laughed my hat off."},
    {"今晚台上见。", "See you on stage tonight."},
    {"加油，我们都在。", "Chin up, we're all here."},
    {"这话该写在幕布上。", "Somebody should embroider that on the curtain."},
    {"换我就先喝口茶再说。", "I'd have some tea first, then decide."},
    {"鼓掌！再来一个！", "Bravo! Encore!"},
    {"我奶奶也这么说，她可是从没输过。", "My grandmother says so, too, and she never lost."},
};
const Sayings kTheirAnswers(kAnswers);

// The order matters: LetPeopleWrite finds an author by his place in this list and puts him into
// the post's id. When the list changes, a number may find another author, and its post then counts
// as unwritten.
std::vector<int> People(Sandbox& servers) {
  std::vector<int> people;
  for (const Accounts::Account* account : servers.accounts.All())
    if (const int id = account->player->actinfo().userid(); Accounts::IsPerson(id)) people.push_back(id);
  return people;
}

/// What the others have made of it. Had they still to answer, a player who does would find his own words
/// behind "more", together with theirs.
void AddEchoes(Tweet& tweet, int number, const std::vector<int>& people) {
  // Needs at least one person, since count divides. The author stands at seed * 5 % count; the
  // likes begin one place after him and stop before coming round, so he does not like his own post
  // and nobody likes it twice. Number 10 gives 70 % 9 = 7 likes, or fewer when there are not
  // enough people.
  const size_t count = people.size(), seed = static_cast<size_t>(number);
  for (size_t i = 1; i <= seed * 7 % 9 && i < count; ++i) tweet.add_likes(people[(seed * 5 + i) % count]);
  // None to three answers: number 10 gives 10 % 7 % 4 = 3, dated 20, 40 and 60 seconds after the
  // post; number 11 gives 4 % 4 = 0.
  for (size_t i = 0; i < seed % 7 % 4; ++i) {
    Reply& answer = *tweet.add_replys();
    const size_t who = (seed * 5 + 2 + i * 3) % count;
    answer.set_replyid(tweet.tweetid() + "_" + std::to_string(i));
    answer.set_time(tweet.time() + 20 * static_cast<int>(i + 1));
    answer.set_reviewerid(people[who]);
    answer.set_reviewercontent(kAnswers[(seed * 4 + i * 7) % std::size(kAnswers)].english);
  }
}

bool HasReaders(Sandbox& servers) {
  return std::ranges::any_of(servers.game.Sessions(), [](const auto& session) {
    return session->account &&
           std::ranges::any_of(session->account->saved->follows(),
                               [](const auto& follow) { return Accounts::IsPerson(follow.first); });
  });
}

/// Whoever is here hears of new posts of those he follows. Others find them when they look.
void WriteOn(Sandbox& servers) {
  // Each run sets the next one, also when nobody reads and nothing is written. people[0] only
  // lends his account to open the Change; LetPeopleWrite reaches each author through change.Of.
  servers.clock.Later(kSecondsBetweenPosts, [&servers] {
    if (const std::vector<int> people = People(servers); !people.empty() && HasReaders(servers))
      Change::Make(servers, people[0], LetPeopleWrite);
    WriteOn(servers);
  });
}
const Serves kWriteOn(WriteOn);

}  // namespace

// Rounds down to the time of a post. At 1019 it is 959 / 240 * 240 = 720; one second later 960 /
// 240 * 240 = 960, so the post of 960 appears at 1020.
int LatestWords(int now) {
  return (now - kSecondsUntilRead) / kSecondsBetweenPosts * kSecondsBetweenPosts;
}

void LetPeopleWrite(Change& change) {
  const std::vector<int> people = People(change.servers);
  if (people.empty()) return;
  constexpr int kWritten = std::size(kPosts);
  const int newest = LatestWords(change.Now()) / kSecondsBetweenPosts;
  // Oldest first, since Publish puts each post at the front of its author's list. With newest =
  // 100 this runs from 70 to 100, each text once.
  for (int number = newest - kWritten + 1; number <= newest; ++number) {
    // Among 12 people, number 100 falls to place 500 % 12 = 8 and number 101 to 505 % 12 = 1.
    // Everybody gets a turn as long as the number of people is no multiple of 5.
    const int author = people[static_cast<size_t>(number) * 5 % people.size()];
    const std::string id = std::to_string(author) + "_" + std::to_string(number);
    const auto& written = change.servers.accounts.Find(author)->saved->moments();
    if (std::ranges::count(written, id, IdOf)) continue;
    Post post;
    Tweet& tweet = *post.mutable_tweet();
    tweet.set_tweetid(id);
    // Its time in the schedule, not the moment of writing, so a post filled in late still sorts
    // where it belongs.
    tweet.set_time(number * kSecondsBetweenPosts);
    tweet.set_publisherid(author);
    tweet.set_content(kPosts[number % kWritten].english);
    AddEchoes(tweet, number, people);
    // Has to come before post is moved away below. Older posts filled in by the same run are not
    // announced; readers find them on the page.
    if (number == newest) TellFollowers(change, post);
    Publish(change.Of(author), std::move(post));
    if (number == newest) LetPeopleRead(change.servers, author, id);
  }
}

// The reactions run after this call has returned, so they copy author, id and who, and look the
// post up again by its id: it may have been taken down by then, and nothing happens.
void LetPeopleRead(Sandbox& servers, int author, const std::string& id) {
  constexpr float kUntilApplause = 6, kUntilAnswer = 14;
  const int seed = servers.clock.Now();
  const auto react = [&](float seconds, int number, void (*how)(Post&, int who, int seed)) {
    const int who = PersonBy(number);
    servers.clock.Later(seconds, [=, &servers] {
      // PersonBy goes by the number alone and may hit the author himself, who does not react to
      // his own post.
      if (!servers.accounts.Find(who) || who == author) return;
      Change::Make(servers, who, [&](Change& change) {
        Post* post = FindPost(change, author, id);
        if (!post) return;
        how(*post, who, change.Now());
        TellChanged(change, *post, WORLDCHANNEL);
      });
    });
  };
  react(kUntilApplause, seed, [](Post& post, int who, int) {
    // AddEchoes may have let him like it already; a second entry would count twice.
    With(post, [who](auto& record) {
      if (!std::ranges::count(record.likes(), who)) record.add_likes(who);
    });
  });
  // Posts of those who live here got their answers in AddEchoes, so only players are answered
  // later.
  if (Accounts::IsPerson(author)) return;
  react(kUntilAnswer, seed + 5, [](Post& post, int who, int now) {
    Reply& answer = *With(post, [](auto& record) { return record.add_replys(); });
    answer.set_replyid(IdOf(post) + "_" + std::to_string(now));
    answer.set_time(now);
    answer.set_reviewerid(who);
    // 240 is a multiple of 15, so now alone would pick the same answer for two posts 240 seconds
    // apart. The first term moves the choice on by 4 places.
    const int word = now / kSecondsBetweenPosts * 4 + now;  // they post at full minutes: always another
    answer.set_reviewercontent(kAnswers[static_cast<size_t>(word) % std::size(kAnswers)].english);
  });
}

}  // namespace sandbox
