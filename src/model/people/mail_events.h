#pragma once

#include "engine/core/event.h"
#include "model/people/mail_model.h"

// What happens to mails. The mail is none when the player doesn't have it (any more).

namespace Game {

inline constexpr engine::Event<MailModel::MailPtr> kMailRead{"Rsp1801"};
inline constexpr engine::Event<MailModel::MailPtr> kMailAttachmentsTaken{"Rsp1802"};
inline constexpr engine::Event<MailModel::MailPtr> kMailRemoved{"Rsp1803"};
inline constexpr engine::Event<MailModel::Mails> kMailsArrived{"Rsp1804"};
/// The number of unread ones may have changed.
inline constexpr engine::Event<> kMailRedPoint{"MailController.MailRedPoint"};

}  // namespace Game
