#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Protocol {
class Player;
}

namespace sandbox {

class SavedAccount;
class Store;

/// Everyone who has ever played here, by the name typed at the login. Loop thread only.
class Accounts {
 public:
  struct Account {
    std::shared_ptr<SavedAccount> saved;       // never none
    std::shared_ptr<Protocol::Player> player;  // the part of it that the client gets with the login
    std::string token;                         // of the latest web login
    int login_time = 0;
    /// The ids of the lists that he reads page by page, as they were with the first one: see people/pages.h.
    /// He reads on in them after a lost connection.
    std::map<std::string, std::vector<std::string>> lists_read;
  };
  /// Makes what a new player starts with.
  using Start = std::function<void(SavedAccount&)>;

  Accounts(Store& store, Start start);

  /// Makes the account when there is none.
  Account& Enter(const std::string& name);
  Account* Find(int user_id);
  /// Somebody who lives here and never signs in. His number is above those of the players.
  Account& Invite(int user_id);
  static constexpr int kFirstPerson = 90001;
  static bool IsPerson(int user_id) { return user_id >= kFirstPerson; }
  std::vector<Account*> All();
  /// Other capitals are the same name, unless somebody is written exactly so.
  Account* Find(const std::string& name);
  void Save(const Account& account);

  std::set<std::string> testers;  // who may win a battle at once, by name

 private:
  Store& store_;
  Start start_;
  int last_player_;
  std::map<int, std::unique_ptr<Account>> by_id_;
};

}  // namespace sandbox
