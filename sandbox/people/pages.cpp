/*
 * Serves a long list page by page from a copy of its ids, kept in the account since the first
 * page, and turns each id back into its place in today's list.
 */
#include "sandbox/people/pages.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"

namespace sandbox {

Page TurnTo(Change& change, const std::string& list, int page, size_t size,
            const std::vector<std::string>& ids) {
  std::unordered_map<std::string_view, size_t> places;
  for (size_t i = 0; i < ids.size(); ++i) places[ids[i]] = i;

  auto& lists = change.servers.accounts.Find(change.player.actinfo().userid())->lists_read;
  constexpr size_t kMostLists = 64;  // a client may ask for lists that no screen has
  if (lists.size() >= kMostLists && !lists.contains(list)) lists.clear();
  std::vector<std::string>& read = lists[list];
  // A copy that is missing, for instance after the clearing above, is taken anew whatever the
  // page.
  if (page <= 0 || read.empty()) read = ids;
  // What lies before `from` stays even if it has gone, or later pages would shift: with 20 to a
  // page, page 2 begins at 40.
  const size_t from = std::min(static_cast<size_t>(std::max(0, page)) * size, read.size());
  // His client still counts what it has shown.
  read.erase(std::remove_if(read.begin() + static_cast<std::ptrdiff_t>(from), read.end(),
                            [&](const std::string& id) { return !places.contains(id); }),
             read.end());

  Page turned{.count = static_cast<int>(read.size())};
  for (size_t i = from; i < std::min(from + size, read.size()); ++i)
    turned.entries.push_back(places.at(read[i]));
  return turned;
}

}  // namespace sandbox
