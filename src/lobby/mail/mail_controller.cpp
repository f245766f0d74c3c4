/*
 * Sends the player's mail requests, and brings the server's answers into MailModel before
 * MessageCenter tells the screens. Taking everything is a loop that runs across replies while
 * IsAutoOpenMail is set: AutoReadAllMail sends 1801, its reply action calls TakeAttachments or
 * moves on, the answer to 1802 leads to ShowMailAward, and the end of that presentation calls
 * AutoReadAllMail again. The answers are heard by static FromServer objects.
 */
#include "lobby/mail/mail_controller.h"

#include <algorithm>

#include "config/item_tables.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_events.h"
#include "model/player/item_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/MailRequest.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/award/choose_award_layers.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

/// Expired ones keep what was in them.
bool Opens(MailModel::Mail& mail) {
  if (mail.isNull) return false;
  // Must come before isExpired is read, and is why the mail cannot be const.
  mail.UpdateMailSurvivalDay();
  return !mail.isExpired;
}

}  // namespace

void MailController::ShowMailLayer() {
  LayerManager::ShowLayer(LayerType::Ux_MailLayer_Prefab, LayerKind::Screen);
}

bool MailController::CheckHaveAttachment() const {
  // Asks for attachments first, so mails without any are not updated for nothing.
  return std::ranges::any_of(Mails().GetAll(),
                             [](const auto& mail) { return mail->HaveAttachment() && Opens(*mail); });
}

void MailController::RefreshRedPoint() {
  MessageCenter::DispatchMessage(kMailRedPoint);
}

// ---------------------------------------------------------------- requests

void MailController::OnReq1801(const std::string& id, ReplyAction action) {
  Protocol::request1801 request;
  request.set_mailid(id);
  AskOnce(request, std::move(action));  // or a hasty second tap begins to take everything once more
}

void MailController::OnReq1802(const std::string& mailID, int itemID, Constant::EnumAnimType animType,
                               ReplyAction action) {
  Protocol::request1802 request;
  request.set_mailid(mailID);
  request.set_selectid(itemID);
  request.set_animtype(static_cast<int>(animType));
  Ask(request, std::move(action), Loading::Icon);
}

void MailController::OnReq1803(const std::string& id, ReplyAction action) {
  Protocol::request1803 request;
  request.set_mailid(id);
  Ask(request, std::move(action), Loading::Icon);
}

void MailController::TakeAttachments(const MailModel::Mail& mail) {
  const auto* dust = Cfg_Item_JsonReader::GetConfigByItemType(ItemType::TargetedCard);
  // The 0 merely fills the search when no such item is configured; the next line tests `dust`
  // before it uses the result.
  const auto found =
      std::ranges::find(mail.attachments, dust ? dust->itemId : 0, &MailModel::Attachment::itemID);
  if (!dust || found == mail.attachments.end()) return OnReq1802(mail.id, 0, Constant::EnumAnimType::None);
  // Nothing is requested until the player has chosen, so the automatic run waits here too. The id
  // is copied because `mail` is only a reference and the choice comes later.
  AwardController::ShowTargetedChoice(found->itemID, found->itemNum, [this, id = mail.id](int chosen) {
    OnReq1802(id, chosen, Constant::EnumAnimType::Merge);
  });
}

void MailController::AutoReadAllMail() {
  if (!Mails().IsAutoOpenMail) return;
  const auto& mails = Mails().GetAll();
  // Takes the first mail that still has something to do. The run ends only because the answers
  // change status and attachments in the model: a mail left unchanged would be found again.
  const auto next = std::ranges::find_if(mails, [](const auto& mail) {
    return Opens(*mail) && (mail->HaveAttachment() || mail->status == MailModel::EnumMailStatus::UnRead);
  });
  if (next == mails.end()) {
    // Clearing the flag also brings ShowMailAward back to its ordinary ways.
    Mails().IsAutoOpenMail = false;
    return;
  }
  // Copies the list's pointer, as the iterator may no longer be valid when the reply arrives.
  OnReq1801((*next)->id,
            [this, mail = *next] { mail->HaveAttachment() ? TakeAttachments(*mail) : AutoReadAllMail(); });
}

// ---------------------------------------------------------------- answers

namespace {

void HearReadMail(const Protocol::response1801& reply) {
  // The model is refreshed while the argument is built, so listeners already find the new state.
  MessageCenter::DispatchMessage(kMailRead, Mails().RefreshMail(*MailModel::ParseMail(reply.mail())));
}
const FromServer kReadMail(1801, HearReadMail);

void HearAttachments(const Protocol::response1802& reply) {
  // Has to precede ShowMailAward, which can lead on to AutoReadAllMail: that would still see
  // attachments in this mail.
  const MailModel::MailPtr mail = Mails().RefreshMail(*MailModel::ParseMail(reply.mail()));
  Singleton<MailController>::Ref().ShowMailAward(reply.itemid(), reply.awards(), reply.magicdustawards());
  MessageCenter::DispatchMessage(kMailAttachmentsTaken, mail);
  MessageCenter::DispatchMessage(kCardGained);
}
const FromServer kAttachments(1802, HearAttachments);

void HearMailThrown(const Protocol::response1803& reply) {
  MessageCenter::DispatchMessage(kMailRemoved, Mails().RemoveMail(reply.mail().mailid()));
}
const FromServer kMailThrown(1803, HearMailThrown);

void HearNewMails(const Protocol::response1804& push) {
  // The new mails are in the model before the red point is refreshed.
  MessageCenter::DispatchMessage(kMailsArrived, Mails().ParseMails(push.mail()));
  MailController::RefreshRedPoint();
}
const FromServer kNewMails(1804, HearNewMails);

}  // namespace

// ---------------------------------------------------------------- awards

int MailController::FlightOf(int itemId) {
  switch (itemId) {
    case Constant::CoinItemId:
      return 14;
    case Constant::DiamondItemId:
      return 15;
    case Constant::AppearanceItemId:
      return 22;
    default:
      // No flight has this number, so IsCurrencyAward can use it as its test.
      return 0;
  }
}

bool MailController::IsCurrencyAward(const Protocol::CAwardMsg& award) {
  return FlightOf(award.realaward().bagitem().itemid()) != 0;
}

void MailController::ShowMailAward(int itemId, const Awards& awards, const Awards& magicDustAwards) {
  Action show;
  // The automatic case must be asked first: a lone coin award would otherwise take the flight
  // below, which never calls AutoReadAllMail, and the run would stop. The lambdas copy the awards,
  // because `show` is handed on and must not depend on the life of the reply.
  if (Mails().IsAutoOpenMail) {
    show = [this, awards] { Award(awards).Present([this] { AutoReadAllMail(); }); };
  } else if (awards.size() == 1 && IsCurrencyAward(awards[0])) {
    show = [awards] {
      ResourceAnimController& flights = Singleton<ResourceAnimController>::Ref();
      const int flight = FlightOf(awards[0].realaward().bagitem().itemid());
      // The event has to be registered before Play starts the flight.
      flights.AddEvent(ResourceAnimController::CreateResourceEvent(flight, "resStartMail"), true);
      Award(awards).Keep();
      flights.Play(awards[0]);
    };
  } else {
    show = [awards] { Award(awards).Present(); };
  }
  Singleton<AwardController>::Ref().ShowMergeAward(itemId, magicDustAwards, false, show);
}

}  // namespace Game
