/*
 * Writes letters into a player's mailbox and lets him read them, take what is in them and delete
 * them. Write stores a letter and Send pushes it to the client as well; the handlers find it again
 * by its id. Stored texts keep all their languages, and InHisLanguage makes a copy for the reader
 * when one is to be shown. While a letter still has something to take, it cannot be deleted.
 */
#include "sandbox/people/mail.h"

#include <algorithm>

#include "proto/proto_Request/MailRequest.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/people/words.h"
#include "sandbox/player/boxes.h"

namespace sandbox {
namespace {

using namespace Protocol;

// English stands before it and Chinese behind it. InBothLanguages and InHisLanguage must agree on
// that order.
constexpr char kThenInChinese = '\x1f';

enum LetterStatus { kUnread = 1, kRead };
enum Attachment { kToTake = 1, kTaken };

// The pointer leads into the mailbox itself, so changes through it are saved, and it ends with the
// letter.
Mail* Find(Change& change, const std::string& id) {
  for (Mail& mail : *change.player.mutable_mails())
    if (mail.mailid() == id) return &mail;
  return nullptr;
}

// Once the end date has passed this is false: the items can no longer be taken, and the letter may
// be deleted.
bool HasSomethingToTake(const Change& change, const Mail& mail) {
  return mail.attachment_size() && mail.attachmentstatus() == kToTake &&
         mail.enddate() > change.servers.clock.NowMs();
}

void Read(Change& change, const request1801& request) {
  Mail* mail = Find(change, request.mailid());
  if (!mail) return change.Fail(kStale);
  mail->set_status(kRead);
  response1801 reply;
  *reply.mutable_mail() = InHisLanguage(*mail, change.saved);
  change.Reply(reply);
}
const Answers kReadMail(1801, Read);

void Take(Change& change, const request1802& request) {
  Mail* mail = Find(change, request.mailid());
  if (!mail || !HasSomethingToTake(change, *mail)) return change.Fail(kStale);
  std::vector<std::pair<int, int>> items;
  for (const BagItem& item : mail->attachment()) items.emplace_back(item.itemid(), item.itemnum());
  // The letter is marked as taken after Claim has succeeded. If it gives nothing, the letter stays
  // as it was and can be tried again. A selectid of 0 means that the player has chosen nothing.
  const auto haul = Claim(change, items, request.selectid() ? request.selectid() : kAnyChoice);
  if (!haul) return change.Fail(kStale);
  mail->set_status(kRead);
  mail->set_attachmentstatus(kTaken);
  response1802 reply;
  *reply.mutable_mail() = InHisLanguage(*mail, change.saved);
  *reply.mutable_awards() = haul->awards;
  change.MustHear(reply.awards());
  if (request.selectid()) {
    reply.set_itemid(haul->box);
    for (const AwardResult& content : haul->opened) *reply.add_magicdustawards() = content.award();
  }
  change.Reply(reply);
}
const Answers kTakeFromMail(1802, Take);

void Delete(Change& change, const request1803& request) {
  const Mail* mail = Find(change, request.mailid());
  if (!mail || HasSomethingToTake(change, *mail)) return change.Fail(kStale);
  // The copy for the reply must be made before the erase, after which `mail` points to nothing.
  response1803 reply;
  *reply.mutable_mail() = *mail;
  auto& mails = *change.player.mutable_mails();
  mails.erase(std::ranges::find(mails, request.mailid(), &Mail::mailid));
  change.Reply(reply);
}
const Answers kDeleteMail(1803, Delete);

}  // namespace

// `compose` runs twice, with empty accounts that have a language and nothing else, so it must not
// count on other data of the reader.
std::string InBothLanguages(const std::function<std::string(const SavedAccount& reader)>& compose) {
  SavedAccount english, chinese;
  english.set_language("English");
  chinese.set_language("Chinese");
  return compose(english) + kThenInChinese + compose(chinese);
}

const Mail& Write(Player& player, const Letter& letter, int now) {
  // Counts on from the highest id, not from the number of letters: if 2 and 3 are left, the next
  // is 4, while the number of letters plus one would give 3 again.
  int number = 0;
  for (const Mail& mail : player.mails()) number = std::max(number, std::atoi(mail.mailid().c_str()));
  Mail& mail = *player.add_mails();
  mail.set_mailid(std::to_string(number + 1));
  mail.set_title(letter.title);
  mail.set_content(letter.content);
  mail.set_status(kUnread);
  for (const auto& [item, count] : letter.items) {
    BagItem& attached = *mail.add_attachment();
    attached.set_itemid(item);
    attached.set_itemnum(count);
  }
  // Without items it is 0, so such a letter can be deleted at once.
  mail.set_attachmentstatus(letter.items.empty() ? 0 : kToTake);
  mail.set_createdate(now);
  // From seconds to milliseconds. The factor is 64 bits wide, since a time like 1,700,000,000
  // seconds would not fit into 32 bits after it.
  mail.set_enddate(int64_t{1000} * (now + Clock::kDay * letter.days));
  return mail;
}

void Send(Change& change, const Letter& letter) {
  response1804 push;
  *push.add_mail() = InHisLanguage(Write(change.player, letter, change.Now()), change.saved);
  change.Push(1804, push);
}

Mail InHisLanguage(Mail mail, const SavedAccount& reader) {
  mail.set_title(Sayings::For(mail.title(), reader));
  // Without the separator the whole text is looked up as a saying. Otherwise the halves change
  // places, because Words takes Chinese first.
  const std::string words = mail.content();
  const size_t end = words.find(kThenInChinese);
  mail.set_content(end == words.npos
                       ? Sayings::For(words, reader)
                       : Words{words.c_str() + end + 1, words.substr(0, end).c_str()}.For(reader));
  return mail;
}

void ThrowAwayOld(Change& change) {
  constexpr int64_t kWeek = int64_t{7000} * Clock::kDay;
  auto& mails = *change.player.mutable_mails();
  const auto is_over = [now = change.servers.clock.NowMs()](const Mail& mail) {
    const bool has_missed = mail.attachment_size() && mail.attachmentstatus() == kToTake;
    return mail.enddate() + (has_missed ? kWeek : 0) <= now;
  };
  mails.erase(std::remove_if(mails.begin(), mails.end(), is_over), mails.end());
}

}  // namespace sandbox
