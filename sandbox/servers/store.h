#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct sqlite3;

namespace sandbox {

/// What the servers remember, as readable text in an SQLite file that others may read meanwhile:
///
///     sqlite3 -readonly kept.db "select record from accounts where id = 10001"
///
/// Whatever changes is noted first. Commit() keeps all of it or nothing, and nobody may hear of it before.
/// Loop thread only. No other part of this program may open the file, not even to read it: closing it again
/// would end SQLite's locks.
class Store {
 public:
  /// Without a folder it remembers only as long as it lives. Takes over what older versions have left there.
  explicit Store(const std::filesystem::path& folder);
  ~Store();
  /// Throws a sentence for people when nothing could be kept in this folder.
  static void MustBeWritable(const std::filesystem::path& folder);
  Store(const Store&) = delete;
  Store& operator=(const Store&) = delete;

  /// `other`: the same account as another version has written it, which may come back.
  void Write(int account, std::string record, std::string other = "");
  void Read(const std::function<void(int account, const std::string& record)>& read) const;

  /// The latest number that a player has got; 0: nobody has noted it. It stays when his account is lost with
  /// the end of a damaged file: a newcomer under the same number would have his friends and his mail.
  int LatestNumber() const;
  void NoteLatestNumber(int number) { latest_number_ = number; }

  /// Battles and drafts are kept step by step, until they are over.
  void AddStep(const std::string& name, std::string record);
  void Forget(const std::string& name);
  /// The steps of each, one a line, by name.
  std::map<std::string, std::string> Running() const;

  /// False when it doesn't work now: the disk may be full. Nothing is lost, but it tries only once a second.
  bool Commit();

  /// For what may be kept beside it; empty: nothing.
  const std::filesystem::path& Folder() const { return folder_; }

 private:
  class Statement;
  void Open(const std::filesystem::path& file);
  void Do(const char* text) const;
  void WriteNoted() const;
  void Rescue(const std::filesystem::path& file);
  void Rescue(const std::filesystem::path& file, const std::filesystem::path& aside,
              const std::filesystem::path& fresh);
  void ReadDamaged(const std::filesystem::path& file);
  void TakeOver();

  const std::filesystem::path folder_;
  sqlite3* file_ = nullptr;

  struct Account {
    std::string record, other;
  };
  struct Step {
    std::string name;
    std::optional<std::string> record;  // none: all its steps go
  };
  std::map<int, Account> accounts_;  // noted, like the steps
  std::vector<Step> steps_;
  std::optional<int> latest_number_;
  bool has_failed_ = false;
  std::chrono::steady_clock::time_point again_;  // no sooner does it try
};

}  // namespace sandbox
