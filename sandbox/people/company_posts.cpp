#include <algorithm>
#include <string>
#include <vector>

#include "config/task_tables.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/people/posts.h"
#include "sandbox/state.pb.h"

// What the company puts up: something every other day, from Cfg_OfficialCircle_Json and then from its
// beginning again. Nobody owns these posts, so what players think of them stands in their own accounts.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kDaysBetween = 2;

int Newest(const Clock& clock) {
  return clock.Today() / kDaysBetween;
}

/// Who comes back sees that there is something new, once.
void MarkNews(Change& change) {
  const int newest = Newest(change.servers.clock), me = change.player.actinfo().userid();
  if (change.saved.company_seen() == newest || !change.servers.game.Find(me)) return;
  change.saved.set_company_seen(newest);
  change.Mark(OFFICERED, 0);
}
const Follows kMarkNews(MarkNews);

}  // namespace

std::vector<Post> CompanyPosts(Sandbox& servers) {
  std::vector<int> writers;  // of posts whose time has come; the others are comments
  for (const auto& row : servers.tables.Rows<Game::Cfg_OfficialCircle_JsonReader>())
    if (!row.display && row.startTime <= servers.clock.Now()) writers.push_back(kCompany + row.id);
  std::vector<Post> posts;
  for (size_t i = 0; i < writers.size(); ++i) {
    const int number = Newest(servers.clock) - static_cast<int>(i);
    OfficeTweet& post = *posts.emplace_back().mutable_office();
    post.set_tweetid(std::to_string(number));
    post.set_time(servers.clock.BeginOf(number * kDaysBetween));
    post.set_publisherid(writers[static_cast<size_t>(number) % writers.size()]);
    for (const Accounts::Account* account : servers.accounts.All()) {
      const int reader = account->player->actinfo().userid();
      const auto note = account->saved->company().find(post.tweetid());
      const bool has_note = note != account->saved->company().end();
      if (has_note) post.mutable_replys()->MergeFrom(note->second.answers());
      if (Accounts::IsPerson(reader) ? (reader + number) % 4 != 0 : has_note && note->second.likes_it())
        post.add_likes(reader);
    }
    auto& answers = *post.mutable_replys();
    std::ranges::sort(answers, {}, [](const Reply& answer) { return answer.time(); });
    if (answers.size() > kMostAnswers) answers.DeleteSubrange(0, answers.size() - kMostAnswers);
  }
  return posts;
}

}  // namespace sandbox
