/*
 * Keeps accounts and steps in an SQLite file, or in memory if there is no folder. Write, AddStep
 * and Forget only note changes; Commit writes all notes in one transaction and drops them once it
 * has succeeded, so after a failure they are tried again together with newer ones. Read,
 * LatestNumber and Running see what is in the file, not the notes. The constructor opens and
 * checks the file, has Rescue replace a damaged one, and has TakeOver create the tables where
 * there are none yet.
 */
#include "sandbox/servers/store.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "engine/core/log.h"

namespace sandbox {

namespace fs = std::filesystem;

namespace {

constexpr char kFile[] = "kept.db";
// The user_version tells the constructor that the tables exist; a new file has 0. The numbers of
// the steps grow as they are added, and that is the order in which they are read back.
constexpr char kSchema[] = R"(
  create table accounts (id integer primary key, record text not null, other text);
  create table steps (number integer primary key, name text not null, record text not null);
  create index steps_by_name on steps (name);
  pragma user_version = 1)";
// Commit runs with the short one, so that a lock held by somebody else can't stop its caller for
// long.
constexpr int kWriterPatience = 100, kPatienceAtStart = 5000;  // milliseconds, while somebody else writes

struct Trouble : std::runtime_error {
  explicit Trouble(sqlite3* file) : std::runtime_error(sqlite3_errmsg(file)), code(sqlite3_errcode(file)) {}
  explicit Trouble(const std::string& damage) : std::runtime_error(damage), code(SQLITE_CORRUPT) {}
  bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }

  const int code;
};

constexpr const char* kParts[] = {"", "-wal", "-shm"};  // of a file that SQLite has open

fs::path With(fs::path file, const char* part) {
  return file += part;
}

std::string TextOf(const fs::path& file) {
  std::stringstream text;
  text << std::ifstream(file, std::ios::binary).rdbuf();
  return text.str();
}

}  // namespace

// Owns a prepared statement. It must go before its file is closed, since sqlite3_close refuses
// while one is left.
class Store::Statement {
 public:
  Statement(sqlite3* file, const char* text) : file_(file) {
    if (sqlite3_prepare_v2(file, text, -1, &statement_, nullptr) != SQLITE_OK) throw Trouble(file);
  }
  ~Statement() { sqlite3_finalize(statement_); }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  /// Begins anew with these values.
  template <class... Values>
  Statement& With(const Values&... values) {
    sqlite3_reset(statement_);
    int place = 0;
    (Bind(++place, values), ...);
    return *this;
  }
  /// False when there is no further row.
  bool Next() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) throw Trouble(file_);
    return result == SQLITE_ROW;
  }
  int Number(int column) const { return sqlite3_column_int(statement_, column); }
  std::string Text(int column) const {
    const void* text = sqlite3_column_blob(statement_, column);
    return {static_cast<const char*>(text), static_cast<size_t>(sqlite3_column_bytes(statement_, column))};
  }

 private:
  void Bind(int place, int number) { sqlite3_bind_int(statement_, place, number); }
  void Bind(int place, const std::string& text) {
    // SQLITE_STATIC means that SQLite makes no copy: the text must live until the statement has
    // run, as it does in With(...).Next().
    sqlite3_bind_text64(statement_, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
  }

  sqlite3* file_;
  sqlite3_stmt* statement_ = nullptr;
};

Store::Store(const fs::path& folder) : folder_(folder) {
  const fs::path file = folder.empty() ? ":memory:" : folder / kFile;
  MustBeWritable(folder);
  try {
    try {
      Open(file);
    } catch (const Trouble& trouble) {
      // Only damage is a reason to rescue; a file that is locked, say, is sound and must not be
      // replaced.
      if (!trouble.IsDamage()) throw;
      engine::LogError("sandbox: {} is damaged: {}", file.string(), trouble.what());
      Rescue(file);
    }
    Statement version(file_, "pragma user_version");
    if (version.Next() && version.Number(0) == 0) TakeOver();
    sqlite3_busy_timeout(file_, kWriterPatience);
  } catch (const Trouble& trouble) {
    // No destructor runs for an object whose constructor throws, so the file is closed here.
    sqlite3_close(file_);
    throw std::runtime_error(fmt::format("cannot open {}: {}", file.string(), trouble.what()));
  }
}

// Checked before opening, because SQLite falls back to reading only when it may not write a file.
// The folder counts too: the write-ahead log is created in it.
void Store::MustBeWritable(const fs::path& folder) {
  if (folder.empty()) return;
  const auto is_writable = [](const fs::path& path) {
    return faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) == 0;
  };
  std::error_code failure;
  fs::create_directories(folder, failure);
  if (!is_writable(folder) || (fs::exists(folder / kFile, failure) && !is_writable(folder / kFile)))
    throw std::runtime_error(fmt::format(
        "players can't be kept in {}: let XDG_DATA_HOME name a folder that can be written", folder.string()));
}

Store::~Store() {
  // Lifts the wait after a failed try, so that the last notes get one more chance. If that fails
  // too, they are lost.
  again_ = {};
  Commit();
  sqlite3_close(file_);
}

void Store::Open(const fs::path& file) {
  if (sqlite3_open(file.c_str(), &file_) != SQLITE_OK) throw Trouble(file_);
  sqlite3_busy_timeout(file_, kPatienceAtStart);
  Do("pragma journal_mode = wal");
  Do("pragma synchronous = full");        // or a power failure could take back what somebody has heard
  Do("pragma wal_autocheckpoint = 100");  // pages: what has been replaced must not fill a small disk
  Statement check(file_, "pragma quick_check(1)");
  if (check.Next() && check.Text(0) != "ok") throw Trouble(check.Text(0));
}

void Store::Do(const char* text) const {
  if (sqlite3_exec(file_, text, nullptr, nullptr, nullptr) != SQLITE_OK) throw Trouble(file_);
}

// ---- What changes ----

void Store::Write(int account, std::string record, std::string other) {
  // Several calls before a commit leave only the latest record. An empty `other` means unchanged:
  // neither here nor in WriteNoted() does it erase an earlier one.
  Account& noted = accounts_[account];
  noted.record = std::move(record);
  if (!other.empty()) noted.other = std::move(other);
}

void Store::AddStep(const std::string& name, std::string record) {
  steps_.push_back({name, std::move(record)});
}

void Store::Forget(const std::string& name) {
  // In the same list as the added steps, so that the order counts: what was added before this
  // goes, what comes later under the same name stays.
  steps_.push_back({name, std::nullopt});
}

bool Store::Commit() {
  if (accounts_.empty() && steps_.empty() && !latest_number_) return true;
  const auto now = std::chrono::steady_clock::now();
  // For a second after a failure the disk is left alone and the notes just pile up.
  if (now < again_) return false;
  // What has been replaced since may be all that the disk is full of.
  if (has_failed_) sqlite3_wal_checkpoint_v2(file_, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
  try {
    // Takes the write lock now, so that another writer shows before anything is written.
    Do("begin immediate");
    WriteNoted();
    Do("commit");
  } catch (const Trouble& trouble) {
    // SQLite ends the transaction by itself after some errors, such as a full disk, and none is
    // open if "begin" failed. A rollback is due only when one still is.
    if (!sqlite3_get_autocommit(file_)) sqlite3_exec(file_, "rollback", nullptr, nullptr, nullptr);
    if (!std::exchange(has_failed_, true))
      engine::LogError("sandbox: cannot write to {}: {}. Nobody hears anything until it works again",
                       (folder_ / kFile).string(), trouble.what());
    again_ = now + std::chrono::seconds(1);
    return false;
  }
  if (std::exchange(has_failed_, false))
    engine::LogWarning("sandbox: {} is written again", (folder_ / kFile).string());
  accounts_.clear();
  steps_.clear();
  latest_number_ = std::nullopt;
  return true;
}

// Needs an open transaction, and leaves the notes to the caller, who may drop them only after
// "commit".
void Store::WriteNoted() const {
  // An empty `other` becomes null, and coalesce then keeps the stored one: if account 7 has "x"
  // there, writing it with "" changes its record and leaves "x".
  Statement account(file_,
                    "insert into accounts values (?1, ?2, nullif(?3, '')) on conflict (id) "
                    "do update set record = ?2, other = coalesce(nullif(?3, ''), other)");
  for (const auto& [id, noted] : accounts_) account.With(id, noted.record, noted.other).Next();
  Statement add(file_, "insert into steps (name, record) values (?, ?)");
  Statement forget(file_, "delete from steps where name = ?");
  for (const Step& step : steps_)
    step.record ? add.With(step.name, *step.record).Next() : forget.With(step.name).Next();
  if (latest_number_) Do(fmt::format("pragma application_id = {}", *latest_number_).c_str());
}

// ---- What is there ----

void Store::Read(const std::function<void(int account, const std::string& record)>& read) const {
  Statement all(file_, "select id, record from accounts order by id");
  while (all.Next()) read(all.Number(0), all.Text(1));
}

int Store::LatestNumber() const {
  Statement number(file_, "pragma application_id");
  return number.Next() ? number.Number(0) : 0;
}

std::map<std::string, std::string> Store::Running() const {
  std::map<std::string, std::string> running;
  // Steps of one name are joined, each with a line break: "a" and then "b" give "a\nb\n".
  Statement all(file_, "select name, record from steps order by number");
  while (all.Next()) running[all.Text(0)] += all.Text(1) + '\n';
  return running;
}

// ---- Taking over ----

/// Older versions had a file for each account, and one for each battle with a step in every line.
void Store::TakeOver() {
  std::vector<fs::path> old{"running"};
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(folder_, none)) {
    const fs::path file = entry.path().filename();
    // Gives 12 for "12.txt" and "12.other", and 0 for names without a leading number, such as the
    // database itself.
    const int account = std::atoi(file.c_str());
    if (account <= 0 || !entry.is_regular_file()) continue;
    old.push_back(file);
    if (file.extension() == ".txt")
      Write(account, TextOf(entry.path()), TextOf(fs::path(entry.path()).replace_extension(".other")));
  }
  for (const auto& entry : fs::directory_iterator(folder_ / old[0], none)) {
    std::ifstream steps(entry.path());
    std::string step;
    while (std::getline(steps, step) && !steps.eof())  // the last one may be torn
      AddStep(entry.path().filename(), step);
  }
  // Tables and old contents arrive together: if this is interrupted, user_version is still 0, the
  // old files are still in place, and the next start does it all again. Hence they are moved only
  // after the commit.
  Do("begin immediate");
  Do(kSchema);
  WriteNoted();
  Do("commit");
  accounts_.clear();
  steps_.clear();
  if (folder_.empty()) return;
  fs::create_directories(folder_ / "older", none);
  for (const fs::path& file : old) fs::rename(folder_ / file, folder_ / "older" / file, none);
  fs::remove(folder_ / "older", none);  // unless there was anything
}

/// Notes what can be read, account by account, so that only those are lost that lie in the damage.
void Store::ReadDamaged(const fs::path& file) {
  sqlite3* damaged = nullptr;
  sqlite3_open(file.c_str(), &damaged);
  std::vector<std::pair<int, int>> lost;  // first and last numbers
  constexpr int kHighest = 100'000;
  // Else it wants a further file for reading, and on a full disk sound accounts would count as lost.
  sqlite3_exec(damaged, "pragma locking_mode = exclusive", nullptr, nullptr, nullptr);
  try {
    Statement number(damaged, "pragma application_id");
    if (number.Next()) NoteLatestNumber(number.Number(0));
    Statement account(damaged, "select record, other from accounts where id = ?");
    // Looks up each id by itself, because one scan would end at the first damaged page.
    // Neighbouring failures are joined: if 40 to 45 and 60 can't be read, `lost` holds (40, 45)
    // and (60, 60).
    for (int id = 1; id <= kHighest; ++id) try {
        if (account.With(id).Next()) Write(id, account.Text(0), account.Text(1));
      } catch (const Trouble&) {
        if (lost.empty() || lost.back().second != id - 1) lost.emplace_back(id, id);
        lost.back().second = id;
      }
  } catch (const Trouble&) {
    lost.emplace_back(1, kHighest);  // not even the tables can be found
  }
  for (const auto& [first, last] : lost)
    engine::LogError("sandbox: accounts are lost: {} {}", first,
                     last == kHighest ? "and all above" : fmt::format("to {}", last));
  try {
    Statement all(damaged, "select name, record from steps order by number");
    while (all.Next()) AddStep(all.Text(0), all.Text(1));
  } catch (const Trouble&) {
    engine::LogError("sandbox: running battles have lost their latest steps");
  }
  sqlite3_close(damaged);
}

/// What can be read of it goes on in a new file, which then takes its place. Without room for both, all stays
/// as it is.
void Store::Rescue(const fs::path& file) {
  sqlite3_close(std::exchange(file_, nullptr));
  fs::path aside = folder_ / fmt::format("damaged-{}", std::time(nullptr));
  while (fs::exists(aside)) aside += "-again";
  // In the same folder as the damaged file, so that a plain rename can put it in place.
  const fs::path fresh = folder_ / "rescued.db";
  try {
    Rescue(file, aside, fresh);
  } catch (...) {
    sqlite3_close(std::exchange(file_, nullptr));
    fs::remove_all(aside);
    for (const char* part : kParts) fs::remove(With(fresh, part));
    throw;
  }
  Open(file);
  engine::LogWarning("sandbox: what could be read goes on; the damaged file lies in {}", aside.string());
}

void Store::Rescue(const fs::path& file, const fs::path& aside, const fs::path& fresh) {
  fs::create_directories(aside);
  // The "-shm" file is left out, as SQLite builds it anew from the log.
  for (const char* part : {"", "-wal"})
    if (fs::exists(With(file, part))) fs::copy_file(With(file, part), With(aside / kFile, part));
  for (const char* part : kParts) fs::remove(With(fresh, part));
  Open(fresh);
  Do(kSchema);
  // Closing moves the log into the file itself, where the first page is then read from.
  sqlite3_close(std::exchange(file_, nullptr));

  // The first page says where the tables begin, which is the same in all these files, how many pages there
  // are (0 means all that the file has), and the latest number.
  constexpr size_t kPage = 4096, kCount = 28, kNumber = 68;
  std::string first = TextOf(fresh).substr(0, kPage).replace(kCount, 4, 4, '\0');
  if (const std::string old = TextOf(file).substr(0, kPage);
      old.starts_with("SQLite format 3") && old.size() >= kNumber + 4)
    first.replace(kNumber, 4, old, kNumber, 4);
  // Opened for reading as well, or the file would be emptied; so only its first page is
  // overwritten.
  std::fstream(aside / kFile, std::ios::binary | std::ios::in | std::ios::out) << first;
  ReadDamaged(aside / kFile);

  Open(fresh);
  Do("pragma journal_mode = delete");  // what still lay in a write-ahead log would stay behind
  // Writes what ReadDamaged() has noted. Until this has worked, the damaged file must keep its
  // place.
  if (!Commit()) throw Trouble(file_);
  sqlite3_close(std::exchange(file_, nullptr));
  // The old log goes before the rename, or SQLite could take it for that of the new file.
  for (const char* part : {"-wal", "-shm"}) fs::remove(With(file, part));
  fs::rename(fresh, file);
}

}  // namespace sandbox
