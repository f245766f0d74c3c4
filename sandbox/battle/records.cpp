/*
 * Keeps replays by battle number, as files when there is a folder, else serialized in memory.
 * Either way kept_ is the index, sorted by number: Find asks it before opening a file, and Keep
 * drops the lowest numbers from it when there are too many. The constructor fills it again from
 * the folder, so that numbering goes on from the highest.
 */
#include "sandbox/battle/records.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>
#include <utility>

#include "engine/core/log.h"
#include "proto/proto_Response/BattleResponse.pb.h"

namespace sandbox::battle {

namespace {

constexpr size_t kMost = 500;  // some 50 MB: seventy a day, for the week that replays are promised for
constexpr char kEnding[] = ".battle";

/// 0 when it is none.
int NumberOf(std::string_view id) {
  int number = 0;
  // Parsing must use up the whole text: "12a" stops before the end, and "" or a number too large
  // for int is an error, so these give 0.
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
  return error == std::errc() && end == id.data() + id.size() && number > 0 ? number : 0;
}

}  // namespace

Records::Records(std::filesystem::path folder) : folder_(std::move(folder)) {
  if (folder_.empty()) return;
  std::error_code error;
  std::filesystem::create_directories(folder_, error);
  for (const auto& entry : std::filesystem::directory_iterator(folder_, error))
    if (const int number = NumberOf(entry.path().stem().string());
        number && entry.path().extension() == kEnding)
      kept_[number];
  if (!kept_.empty()) last_ = kept_.rbegin()->first;
}

std::filesystem::path Records::FileOf(int number) const {
  return folder_ / (std::to_string(number) + kEnding);
}

void Records::Pass(std::string_view id) {
  // An older number, or an id that is none, changes nothing.
  last_ = std::max(last_, NumberOf(id));
}

void Records::Keep(const Protocol::response1140& record) {
  const int number = NumberOf(record.rsp1111().battleid());
  if (!number) return;
  if (folder_.empty()) {
    kept_[number] = record.SerializeAsString();
  } else {
    std::ofstream file(FileOf(number), std::ios::binary);
    // The flush brings write errors to light here, while they can still be answered.
    if (!record.SerializeToOstream(&file) || !file.flush()) {
      engine::LogError("sandbox: cannot keep the battle {}", number);
      std::error_code ignored;
      std::filesystem::resize_file(FileOf(number), 0, ignored);  // its number stays taken
    }
    kept_[number];
  }
  // A new record numbered below 500 others goes again at once.
  while (kept_.size() > kMost) {
    std::error_code ignored;
    if (!folder_.empty()) std::filesystem::remove(FileOf(kept_.begin()->first), ignored);
    kept_.erase(kept_.begin());
  }
}

std::optional<Protocol::response1140> Records::Find(std::string_view id) const {
  const auto found = kept_.find(NumberOf(id));
  if (found == kept_.end()) return std::nullopt;
  Protocol::response1140 record;
  std::ifstream file;
  if (!folder_.empty()) file.open(FileOf(found->first), std::ios::binary);
  const bool parsed =
      folder_.empty() ? record.ParseFromString(found->second) : record.ParseFromIstream(&file);
  // An emptied file can still parse, as a message without fields, so rsp1111 must be there too.
  if (parsed && record.has_rsp1111()) return record;
  engine::LogError("sandbox: cannot read the battle {}", found->first);
  return std::nullopt;
}

}  // namespace sandbox::battle
