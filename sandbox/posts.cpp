#include <ctime>
#include <iterator>
#include <string>

#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// What the people of the theatre write, each in his own language. Every few minutes there is something new.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kWorldChannel = 3;
constexpr int kFirstPerson = 90001;
constexpr int kSecondsBetweenPosts = 240;
constexpr int kPage = 10, kKept = 30;

struct Post {
  int person;  // counted from the first one
  const char *name, *avatar, *words;
};
constexpr Post kPosts[] = {
    {0, "Tobin", "101_201", "Ten wins in a row! The owl owes me a coin."},
    {1, "林小满", "103_201", "今晚一起排位吗？我带了新折好的鹤。"},
    {2, "Maren", "102_201", "Who else keeps two coins for the last turn?"},
    {3, "阿折", "104_201", "第一次七连胜，手都在抖。"},
    {4, "Odo's Barber", "105_201", "The helmet comes off once a year. Today was the day."},
    {5, "灯笼铺老周", "101_201", "灯笼补好了，欢迎来台前坐坐。"},
    {0, "Tobin", "101_201", "Lost the eleventh. We don't talk about the eleventh."},
    {6, "Pia Crease", "103_201", "Shield first, questions later."},
    {7, "纸飞机", "102_201", "求教：对面全是法师怎么办？"},
    {2, "Maren", "102_201", "Front row tonight was magnificent. Thank you, whoever you are!"},
    {1, "林小满", "103_201", "收藏差最后一张银卡，谁愿意换？"},
    {6, "Pia Crease", "103_201", "New lineup, old nerves. Wish me a good hand."},
};

const Serves kReads([](Sandbox& servers) {
  servers.game.OnPlayer<request1933>(1933, [](Session& session, const request1933& request) {
    response1933 reply;
    reply.set_page(request.page());
    reply.set_cricletype(request.cricletype());
    if (request.cricletype() == kWorldChannel && request.page() >= 0) {
      reply.set_count(kKept);
      const int64_t newest = std::time(nullptr) / kSecondsBetweenPosts;
      for (int64_t back = int64_t{request.page()} * kPage; back < kKept && reply.tweets_size() < kPage; ++back) {
        const int64_t number = newest - back;
        const Post& post = kPosts[number % std::size(kPosts)];
        Tweet tweet;
        tweet.set_tweetid("world_" + std::to_string(number));
        tweet.set_time(static_cast<int>(number * kSecondsBetweenPosts));
        tweet.set_publisherid(kFirstPerson + post.person);
        tweet.set_nickname(post.name);
        tweet.set_avatar(post.avatar);
        tweet.set_content(post.words);
        reply.add_tweets()->PackFrom(tweet);
      }
    }
    session.Reply(reply);
  });
});

}  // namespace
}  // namespace sandbox
