/*
 * Holds the player's mails and fills the list up to PageItemNum rows with empty ones that are
 * marked `isNull`. ParseInitMails replaces the whole list, ParseMails adds to it, and Get, on
 * which refreshing and removing rest, passes over the empty rows. SortMails puts those rows last,
 * and DropEmptyRows depends on that. Mails are shared pointers, so whoever holds one sees what
 * RefreshMail changes in it.
 */
#include "model/people/mail_model.h"

#include <algorithm>
#include <string_view>
#include <tuple>
#include <utility>

#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/people/mail_events.h"
#include "model/player/red_point_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogin kMails("MailModel.Add", [](const Protocol::response1002& reply) {
  Singleton<MailModel>::Ref().Add(reply.pyr().mails());
});

static const RedPointLeaf kUnread(
    RedPointConst::mail,
    [] { return RedPoint{RedPointType::Img, Singleton<MailModel>::Ref().GetRedPoint()}; }, kMailsArrived,
    kMailRead, kMailAttachmentsTaken, kMailRemoved, kMailRedPoint);

// ---------------------------------------------------------------- a mail

bool MailModel::Mail::HaveAttachment() const {
  return !attachments.empty() && attachmentStatus == EnumAttachmentStatus::NotReceived;
}

void MailModel::Mail::UpdateMailSurvivalDay() {
  constexpr int64_t kHour = 3600, kDay = 24 * kHour;
  // The end date is in milliseconds, the server time in seconds. 93600 seconds left give 1 day and
  // 2 hours; less than one second counts as expired.
  const int64_t left = endDate / 1000 - Singleton<TimeTools>::Ref().GetServerTime();
  isExpired = left < 1;
  leftDate = isExpired ? LanguageMgr::LanguageUI("mail_9")
                       : Format(LanguageMgr::LanguageUI("mail_7"), left / kDay, left % kDay / kHour);
}

// Leaves `isExpired` and `leftDate` unset, since they depend on the clock; UpdateMailSurvivalDay
// has to be called before they are shown.
MailModel::MailPtr MailModel::ParseMail(const Protocol::Mail& pMail) {
  auto mail = std::make_shared<Mail>();
  mail->id = pMail.mailid();
  mail->title = pMail.title();
  mail->content = pMail.content();
  mail->status = static_cast<EnumMailStatus>(pMail.status());
  for (const Protocol::BagItem& item : pMail.attachment())
    mail->attachments.push_back({item.itemid(), item.itemnum()});
  mail->attachmentStatus = static_cast<EnumAttachmentStatus>(pMail.attachmentstatus());
  mail->createDate = pMail.createdate();
  mail->createDateFormat = TimeTools::ConvertToDateTime(mail->createDate).ToString("MM/dd/yyyy  HH:mm");
  mail->endDate = pMail.enddate();
  return mail;
}

// ---------------------------------------------------------------- all of them

MailModel::MailModel() {
  constexpr int kMost = 50;
  const int most = LoadConfigMgr::GetGlobalInt("mailMaxNum", kMost);
  // A configured limit of 0 or below is replaced by 50, too.
  MaxMailNum = most > 0 ? most : kMost;
}

void MailModel::ParseInitMails(const Messages& pMails) {
  Clear();
  for (const Protocol::Mail& mail : pMails) _mails.push_back(ParseMail(mail));
  // Two mails at login get three empty rows, five or more get none.
  while (_mails.size() < PageItemNum) {
    _mails.push_back(std::make_shared<Mail>());
    _mails.back()->isNull = true;
  }
  SortMails();
}

MailModel::Mails MailModel::ParseMails(const Messages& pMails) {
  Mails added;
  for (const Protocol::Mail& mail : pMails) added.push_back(AddMail(ParseMail(mail)));
  // The sort has to come first, because DropEmptyRows only looks at the end. Three mails, two
  // empty rows and one new mail make six rows; one empty row goes and five remain.
  SortMails();
  DropEmptyRows();
  return added;
}

void MailModel::DropEmptyRows() {
  while (_mails.size() > PageItemNum && _mails.back()->isNull) _mails.pop_back();
}

// Neither sorts nor trims; ParseMails does both once after the whole batch.
MailModel::MailPtr MailModel::AddMail(MailPtr pMail) {
  if (pMail) _mails.push_back(pMail);
  return pMail;
}

// The `isNull` test matters because RemoveMail may leave a row that still has the id of its former
// mail.
MailModel::MailPtr MailModel::Get(const std::string& id) const {
  const auto found =
      std::ranges::find_if(_mails, [&](const MailPtr& mail) { return !mail->isNull && mail->id == id; });
  return found != _mails.end() ? *found : nullptr;
}

// Takes over the two states only; text, attachments and dates stay as they were.
MailModel::MailPtr MailModel::RefreshMail(const Mail& pMail) {
  MailPtr mail = Get(pMail.id);
  if (!mail) return nullptr;
  mail->status = pMail.status;
  mail->attachmentStatus = pMail.attachmentStatus;
  return mail;
}

MailModel::MailPtr MailModel::RemoveMail(const std::string& id) {
  MailPtr mail = Get(id);
  if (!mail) return nullptr;
  // With more than five rows the mail leaves the list. Otherwise its row stays as an empty one, in
  // its old place until the next sort.
  if (_mails.size() > PageItemNum)
    std::erase(_mails, mail);
  else
    mail->isNull = true;
  return mail;
}

void MailModel::SortMails() {
  std::ranges::sort(_mails, {}, [](const MailPtr& mail) {
    // False sorts before true, so real mails come first. The date is widened to 64 bits before it
    // is negated, so that no int overflows, and the id settles the order of mails from the same
    // second.
    return std::tuple(mail->isNull, -int64_t{mail->createDate}, std::string_view(mail->id));
  });
}

const MailModel::Mails& MailModel::GetSortedMails() {
  SortMails();
  return _mails;
}

int MailModel::GetRedPoint() const {
  // Looks only at the first MaxMailNum rows in their present order: of 60 unread mails with a
  // limit of 50, 50 are counted. The clamp to 0 is there because the limit is a public field that
  // could be set below it.
  const auto counted = std::min(_mails.size(), static_cast<size_t>(std::max(MaxMailNum, 0)));
  return static_cast<int>(std::count_if(
      _mails.begin(), _mails.begin() + static_cast<std::ptrdiff_t>(counted),
      [](const MailPtr& mail) { return !mail->isNull && mail->status == EnumMailStatus::UnRead; }));
}

void MailModel::Clear() {
  _mails.clear();
  curSelectMailID.clear();
}

}  // namespace Game
