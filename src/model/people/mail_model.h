#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Mail;
}

namespace Game {

/// The player's mails, the newest first: `Singleton<MailModel>`. There are always a few rows to show; those
/// without a mail stand at the end.
class MailModel : public BaseModel {
 public:
  static constexpr int PageItemNum = 5;  // rows that there are at least

  enum class EnumMailStatus { UnRead = 1, Read };
  enum class EnumAttachmentStatus { NotReceived = 1, Received };

  struct Attachment {
    int itemID = 0, itemNum = 0;
  };
  struct Mail {
    std::string id, title, content;
    EnumMailStatus status{};
    std::vector<Attachment> attachments;
    EnumAttachmentStatus attachmentStatus{};
    int createDate = 0;            // in seconds
    int64_t endDate = 0;           // in milliseconds
    bool isExpired = false;        // see UpdateMailSurvivalDay
    std::string createDateFormat;  // as the device's clock shows it
    std::string leftDate;
    bool isNull = false;  // a row without a mail

    bool HaveAttachment() const;  // that can still be taken
    /// Looks at the clock.
    void UpdateMailSurvivalDay();
  };
  using MailPtr = std::shared_ptr<Mail>;
  using Mails = std::vector<MailPtr>;
  using Messages = google::protobuf::RepeatedPtrField<Protocol::Mail>;

  MailModel();

  /// At login: replaces all of them.
  void Add(const Messages& pMails) { ParseInitMails(pMails); }
  void ParseInitMails(const Messages& pMails);
  /// New ones; gives them back.
  Mails ParseMails(const Messages& pMails);
  static MailPtr ParseMail(const Protocol::Mail& pMail);

  MailPtr AddMail(MailPtr pMail);
  MailPtr Get(const std::string& id) const;  // none: there is no such mail
  /// Takes over what has happened to a mail: read, its attachments taken.
  MailPtr RefreshMail(const Mail& pMail);
  MailPtr RemoveMail(const std::string& id);

  const Mails& GetAll() const { return _mails; }
  const Mails& GetSortedMails();
  void SortMails();
  int GetRedPoint() const;  // unread ones
  void ClearSelectMailItem() { curSelectMailID.clear(); }
  void Clear();

  int MaxMailNum;               // more are neither counted nor announced
  bool IsAutoOpenMail = false;  // everything is being taken, one mail after the other
  std::string curSelectMailID;

 private:
  void DropEmptyRows();

  Mails _mails;
};

inline MailModel& Mails() {
  return Singleton<MailModel>::Ref();
}

}  // namespace Game
