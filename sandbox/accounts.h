#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

namespace Protocol {
class Player;
}

namespace sandbox {

/// Everyone who has ever played here, by the name typed at the login. Loop thread only.
class Accounts {
 public:
  struct Account {
    std::shared_ptr<Protocol::Player> player;  // never none
    std::string token;                         // of the latest web login
    int login_time = 0;
  };
  /// Makes what a new player starts with.
  using Start = std::function<void(Protocol::Player&)>;

  /// Keeps one readable file for each account in `folder`; an empty one keeps them in memory only.
  Accounts(std::filesystem::path folder, Start start);

  /// Makes the account when there is none.
  Account& Enter(const std::string& name);
  Account* Find(int user_id);
  Account* Find(const std::string& name);
  void Save(const Account& account) const;
  /// Empty: they are kept in memory.
  const std::filesystem::path& Folder() const { return folder_; }

  std::set<std::string> testers;  // who may win a battle at once, by name

 private:
  std::filesystem::path folder_;
  Start start_;
  std::map<int, std::unique_ptr<Account>> by_id_;
};

}  // namespace sandbox
