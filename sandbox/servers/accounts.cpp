/*
 * Keeps accounts in memory by number and hands them to the store as protobuf text. The constructor
 * reads back what the store holds and works out the highest player number given so far; `Enter`
 * then finds a name or makes an account with the next number. Persons made by `Invite` share the
 * map, but neither the search by name nor the numbering of players takes them into account.
 */
#include "sandbox/servers/accounts.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

#include <algorithm>
#include <cctype>

#include "engine/core/log.h"
#include "engine/text/utf8.h"
#include "sandbox/servers/store.h"
#include "sandbox/state.pb.h"
#include "sandbox/texts.h"

namespace sandbox {
namespace {

constexpr int kFirstPlayer = 10001;

std::unique_ptr<Accounts::Account> NewAccount() {
  auto account = std::make_unique<Accounts::Account>();
  account->saved = std::make_shared<SavedAccount>();
  // Shares ownership with `saved` while pointing at the player inside it, so whoever holds
  // `player` keeps the whole record alive.
  account->player = {account->saved, account->saved->mutable_player()};
  return account;
}

/// Notes whether there was something that only another version knows.
struct Unknown : google::protobuf::io::ErrorCollector {
  void AddError(int, int, const std::string&) override {}
  // With unknown fields allowed, the parser reports one as a warning and skips it. Real errors
  // show in the result of the parse instead.
  void AddWarning(int, int, const std::string&) override { skipped = true; }

  bool skipped = false;
};

bool Read(const std::string& text, Accounts::Account& account, Unknown& unknown) {
  // Older files hold the player alone.
  const bool is_old = text.starts_with("actinfo");
  google::protobuf::Message* record = account.saved.get();
  if (is_old) record = account.player.get();
  google::protobuf::TextFormat::Parser parser;
  parser.AllowUnknownField(true);
  parser.RecordErrorsTo(&unknown);
  if (!parser.MergeFromString(text, record) || account.player->actinfo().userid() <= 0) return false;
  // No client reads a message with a text that is none.
  ChangeTexts(*record, [](const google::protobuf::FieldDescriptor& field, const std::string& text) {
    // Fields of bytes pass unchanged, because they need not be text.
    const bool is_text = field.type() == google::protobuf::FieldDescriptor::TYPE_STRING;
    return is_text ? engine::ToUtf8(engine::ToCharacters(text)) : text;
  });
  return true;
}

}  // namespace

Accounts::Accounts(Store& store, Start start)
    : store_(store), start_(std::move(start)), last_player_(kFirstPlayer - 1) {
  store.Read([this](int id, const std::string& record) {
    std::unique_ptr<Account> account = NewAccount();
    Unknown unknown;
    const bool is_whole = Read(record, *account, unknown);
    if (unknown.skipped) store_.Write(id, record, record);  // the version that wrote it may come back
    if (is_whole)
      by_id_[id] = std::move(account);
    else
      engine::LogError("sandbox: cannot read the account {}", id);
    // Not even an unreadable one is written over.
    if (!IsPerson(id)) last_player_ = std::max(last_player_, id);
  });
  constexpr int kMostLost = 1000;  // above those that are left, where the file does not tell
  // A number from the store counts only from 10001 to 90000. Failing that, the leap keeps lost
  // numbers from being given twice: if the highest account left is 10007, the next player becomes
  // 11008. With an empty store the first one gets 10001.
  const int latest = store.LatestNumber();
  if (latest >= kFirstPlayer && !IsPerson(latest))
    last_player_ = std::max(last_player_, latest);
  else if (!by_id_.empty())
    last_player_ += kMostLost;
}

Accounts::Account& Accounts::Enter(const std::string& name) {
  if (Account* known = Find(name)) return *known;
  std::unique_ptr<Account> made = NewAccount();
  const int id = ++last_player_;
  store_.NoteLatestNumber(id);
  made->player->mutable_actinfo()->set_uuid(name);
  made->player->mutable_actinfo()->set_userid(id);
  // Name and number are set by now, so the start function can read them.
  start_(*made->saved);
  // The map owns the account through a pointer, so this reference stays good when others are
  // added.
  Account& account = *(by_id_[id] = std::move(made));
  Save(account);
  return account;
}

Accounts::Account& Accounts::Invite(int user_id) {
  // Makes an empty slot for an unknown number, which the next line fills; a known account is kept.
  // Unlike `Enter`, this neither runs the start function nor saves.
  std::unique_ptr<Account>& account = by_id_[user_id];
  if (!account) account = NewAccount();
  account->player->mutable_actinfo()->set_userid(user_id);
  return *account;
}

Accounts::Account* Accounts::Find(int user_id) {
  const auto found = by_id_.find(user_id);
  return found == by_id_.end() ? nullptr : found->second.get();
}

Accounts::Account* Accounts::Find(const std::string& name) {
  const auto small = [](unsigned char letter) { return std::tolower(letter); };
  // An exact match wins at once. Otherwise the last one alike stays, which is the highest number,
  // as the map is sorted: with "Anna" as 10001 and "ANNA" as 10002, "anna" finds 10002.
  Account* alike = nullptr;
  for (const auto& [id, account] : by_id_) {
    const std::string& given = account->player->actinfo().uuid();
    if (IsPerson(id) || !std::ranges::equal(given, name, {}, small, small)) continue;
    if (given == name) return account.get();
    alike = account.get();
  }
  return alike;
}

std::vector<Accounts::Account*> Accounts::All() {
  std::vector<Account*> all;
  for (const auto& [id, account] : by_id_) all.push_back(account.get());
  return all;
}

void Accounts::Save(const Account& account) {
  std::string text;
  google::protobuf::TextFormat::PrintToString(*account.saved, &text);
  store_.Write(account.player->actinfo().userid(), std::move(text));
}

}  // namespace sandbox
