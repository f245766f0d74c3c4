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

  Session* const session = change.servers.game.Find(change.player.actinfo().userid());
  constexpr size_t kMostLists = 64;  // a client may ask for lists that no screen has
  if (session && session->lists_read.size() >= kMostLists && !session->lists_read.contains(list))
    session->lists_read.clear();
  std::vector<std::string> unknown;
  std::vector<std::string>& read = session ? session->lists_read[list] : unknown;
  if (page <= 0 || read.empty()) read = ids;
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
