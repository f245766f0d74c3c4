/*
 * Keeps the players' accounts in a map by user id and, when there is a folder, a text file for
 * each. The constructor reads the files back; Enter finds an account by name, or makes, numbers
 * and saves one. What is changed in an account later reaches its file only through another call of
 * Save.
 */
#include "sandbox/accounts.h"

#include <google/protobuf/text_format.h>

#include <fstream>
#include <sstream>

#include "engine/core/log.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace sandbox {
namespace {

constexpr int kFirstUserId = 10001;

}  // namespace

Accounts::Accounts(std::filesystem::path folder, Start start)
    : folder_(std::move(folder)), start_(std::move(start)) {
  if (folder_.empty()) return;
  std::filesystem::create_directories(folder_);
  for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
    if (entry.path().extension() != ".txt") continue;
    std::stringstream text;
    text << std::ifstream(entry.path()).rdbuf();
    auto account = std::make_unique<Account>(Account{std::make_shared<Protocol::Player>()});
    const bool read = google::protobuf::TextFormat::ParseFromString(text.str(), account->player.get());
    // The id comes from the text, not from the file's name; 0 means that none was set.
    const int id = account->player->actinfo().userid();
    if (read && id > 0)
      by_id_[id] = std::move(account);
    else
      engine::LogError("sandbox: cannot read the account {}", entry.path().string());
  }
}

Accounts::Account& Accounts::Enter(const std::string& name) {
  if (Account* known = Find(name)) return *known;
  auto made = std::make_unique<Account>(Account{std::make_shared<Protocol::Player>()});
  // The map is sorted by id, so its last key is the highest: after 10001 and 10005 comes 10006.
  const int id = by_id_.empty() ? kFirstUserId : by_id_.rbegin()->first + 1;
  made->player->mutable_actinfo()->set_uuid(name);
  made->player->mutable_actinfo()->set_userid(id);
  // Name and id are set before, so that start_ finds them in the player.
  start_(*made->player);
  Account& account = *(by_id_[id] = std::move(made));
  Save(account);
  return account;
}

Accounts::Account* Accounts::Find(int user_id) {
  const auto found = by_id_.find(user_id);
  return found == by_id_.end() ? nullptr : found->second.get();
}

Accounts::Account* Accounts::Find(const std::string& name) {
  for (const auto& [id, account] : by_id_)
    if (account->player->actinfo().uuid() == name) return account.get();
  return nullptr;
}

void Accounts::Save(const Account& account) const {
  if (folder_.empty()) return;
  std::string text;
  google::protobuf::TextFormat::PrintToString(*account.player, &text);
  const auto file = folder_ / (std::to_string(account.player->actinfo().userid()) + ".txt");
  const auto partial = folder_ / (file.stem().string() + ".new");
  // The temporary stream closes at the end of this statement, so the rename comes after the
  // writing. The constructor passes over ".new" files.
  std::ofstream(partial, std::ios::binary) << text;
  std::error_code error;
  std::filesystem::rename(partial, file, error);
  if (error) engine::LogError("sandbox: cannot write {}: {}", file.string(), error.message());
}

}  // namespace sandbox
