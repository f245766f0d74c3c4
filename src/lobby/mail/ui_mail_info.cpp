/*
 * Draws the one mail that is open: title, text, sender, dates and attachments, and hands taking
 * and removing over to MailController. Init stores the mail and InitUI draws all of it, ending
 * with the buttons and the attachment rows; OnReceiveAttachment redraws just those two. The list
 * fills rows, a row fills its places, and a place holds one shared icon that it gives back for
 * recycling. InitUI and the click handlers read _mail without a check, so Init has to come before
 * them.
 */
#include "lobby/mail/ui_mail_info.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "config/hero_pictures.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "lobby/mail/mail_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIMailAttachment)
DESCRIBED(UIMailAttachmentGroupItem)
DESCRIBED(UIMailInfo)

// ---------------------------------------------------------------- what is attached

void UIMailAttachment::SetAttachment(const MailModel::Attachment& attachment, bool received) {
  // The icon is kept while the item id stays the same; then just its number and grey state change.
  // Another id gives it back first, because talent stones use a different prefab from other items.
  if (_commonItemIcon && _commonItemIcon->ItemId != attachment.itemID) Reset();
  if (!_commonItemIcon) {
    const auto* item = Cfg_Item_JsonReader::GetConfig(attachment.itemID);
    // An id that the item table doesn't know leaves the place without an icon.
    if (!item) return;
    _commonItemIcon = UxShareManager::CreateShareUI<UICommonItemIconBase>(
        item->GetItemType() == ItemType::TalentStone ? UxShareManager::CommonTalentStoneIconItem
                                                     : UxShareManager::ItemIcon,
        &Object());
    if (!_commonItemIcon) return;
  }
  _commonItemIcon->Init(attachment.itemID, attachment.itemNum);
  _commonItemIcon->SetGray(received);
}

void UIMailAttachment::Reset() {
  if (_commonItemIcon) _commonItemIcon->DoRecycle();
  // SetAttachment makes a new icon only when this is null, so a recycled one must not stay
  // referenced here.
  _commonItemIcon = nullptr;
}

void UIMailAttachment::OnDestroy() {
  Reset();
}

void UIMailAttachmentGroupItem::Awake() {
  // Remembers where the prefab put each item before a layout moves it. Init reads places_ by the
  // same index as Items.
  for (const auto& item : Items) places_.push_back(item->Object().AnchoredPosition());
}

void UIMailAttachmentGroupItem::Init(int startIndex, int length,
                                     const std::vector<MailModel::Attachment>& attachmentList,
                                     bool layoutImmediate) {
  // The layout would overrule positions set by hand, so it is on only for the centred row. A row
  // used again after being centred gets its remembered places back below.
  Layout->SetEnabled(layoutImmediate);
  for (size_t i = 0; i < Items.size(); ++i) {
    const bool used = static_cast<int>(i) < length;
    Items[i]->Object().SetActive(used);
    if (!layoutImmediate) Items[i]->Object().SetAnchoredPosition(places_[i]);
    // The caller keeps startIndex + length within the list: with 8 attachments, the row starting
    // at 6 has length 2 and reads 6 and 7.
    if (used) Items[i]->SetAttachment(attachmentList[static_cast<size_t>(startIndex) + i], ReceiveAwardState);
  }
  if (layoutImmediate) UITools::ForceRebuildLayoutImmediate(&Layout->Object());
}

// ---------------------------------------------------------------- the mail

void UIMailInfo::Init(MailModel::MailPtr mail) {
  _mail = std::move(mail);
  InitUI();
}

void UIMailInfo::Unseal() {
  UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Common_Envelope"), PanelObj.Get());
}

void UIMailInfo::InitEmpty() {
  PanelObj->SetActive(false);
}

std::string UIMailInfo::Renew() {
  // InitEmpty hides the panel but keeps _mail, so the panel's own active state tells whether a
  // mail is open.
  if (!_mail || !PanelObj->ActiveSelf()) return {};
  const MailModel::MailPtr now = Singleton<MailModel>::Ref().Get(_mail->id);
  if (now && !now->isNull) {
    Init(now);
    return now->id;
  }
  InitEmpty();
  return {};
}

std::string SenderOf(const MailModel::Mail& mail, std::string_view view) {
  // The number in the mail id picks the person, so the row's "Head" and the panel's "Bust" are
  // asked for with the same number. An id that doesn't start with a number gives 0.
  return PictureOfAnybody(std::atoi(mail.id.c_str()), view);
}

void UIMailInfo::InitUI() {
  // Comes before leftDate and isExpired are read, so that both are drawn as of now.
  _mail->UpdateMailSurvivalDay();
  PanelObj->SetActive(true);
  TitleTxt->SetText(_mail->title);
  ContentTxt->SetText(_mail->content);
  DateTxt->SetText(fmt::format("{} · {}", _mail->createDateFormat, _mail->leftDate));
  SetPicture(Sender, SenderOf(*_mail, "Bust"));
  const bool any = !_mail->attachments.empty();
  AttachmentObj->SetActive(any);
  ExpiredObj->SetActive(_mail->isExpired && _mail->HaveAttachment());
  BtnReceiveAttachment->Object().SetActive(any);
  // The sender stands on the gifts; without any, on the ground.
  Letter->Stretch(36, 112, 32, any ? 242 : 16);
  ContentLayout->Object().Stretch(0, 8, 228, any ? 0 : 92);
  // Otherwise a new mail would open where the former one had been scrolled to.
  ContentLayout->ScrollToStart();
  RefreshButtons();
  InitMailAttachmentList();
}

bool UIMailInfo::CheckAttachmentReceived() const {
  // A mail with nothing attached counts as received, so it can be removed without a warning.
  return _mail->attachments.empty() || _mail->attachmentStatus == MailModel::EnumAttachmentStatus::Received;
}

void UIMailInfo::RefreshButtons() {
  // Taking needs a mail that is still valid and has something left. The label goes by the received
  // state alone, so an expired mail with untaken gifts still reads "mail_take" on a disabled
  // button.
  BtnReceiveAttachment->interactable = !_mail->isExpired && !CheckAttachmentReceived();
  TakeTxt->SetText(LanguageMgr::LanguageUI(CheckAttachmentReceived() ? "mail_taken" : "mail_take"));
  BtnRemoveMail->interactable = !_mail->isExpired;
}

void UIMailInfo::InitMailAttachmentList() {
  static constexpr int kPerRow = UIMailAttachmentGroupItem::MAX_ITEMS_PER_GROUP;
  const int count = static_cast<int>(_mail->attachments.size());
  std::vector<int> starts;
  // One start index for each row: 14 attachments give 0, 6 and 12, and the last row gets min(14 -
  // 12, 6) = 2 items. No attachments give no rows.
  for (int start = 0; start < count; start += kPerRow) starts.push_back(start);
  engine::FillList<UIMailAttachmentGroupItem>(
      *LoopListView, starts,
      [mail = _mail, count](UIMailAttachmentGroupItem& row, int start) {
        // Must be set before row.Init, which passes it on to each item to grey it.
        row.ReceiveAwardState = mail->attachmentStatus == MailModel::EnumAttachmentStatus::Received;
        row.Init(start, std::min(count - start, kPerRow), mail->attachments, count <= kPerRow);
      },
      MAIL_ATTACHMENT_ITEM);
}

void UIMailInfo::OnClickReceiveAttachment() {
  Singleton<MailModel>::Ref().IsAutoOpenMail = false;
  _mail->UpdateMailSurvivalDay();
  if (_mail->isExpired) return InitUI();  // its time has ended while he read
  Singleton<MailController>::Ref().TakeAttachments(*_mail);
}

bool UIMailInfo::CheckRemoveMail() const {
  if (CheckAttachmentReceived()) return true;
  // If the toast isn't a GameManaTips, or there is none, the cast gives null; the removal is still
  // refused, just without this text.
  if (auto* tip = dynamic_cast<GameManaTips*>(ToastManage::Play(ToastManage::GameManaTips)))
    tip->text->SetText(LanguageMgr::LanguageUI("mail_4"));
  return false;
}

void UIMailInfo::OnClickRemoveMail() {
  Singleton<MailModel>::Ref().IsAutoOpenMail = false;
  // The panel stays open here; it is hidden when kMailRemoved reaches OnRemoveMail.
  if (CheckRemoveMail()) Singleton<MailController>::Ref().OnReq1803(_mail->id);
}

void UIMailInfo::OnReceiveAttachment(const MailModel::MailPtr& mail) {
  if (!mail || !_mail || mail->id != _mail->id) return;
  // The event may bring another object for the same mail. Title and text stay as drawn, so the
  // reader keeps his scroll position.
  _mail = mail;
  RefreshButtons();
  InitMailAttachmentList();
}

}  // namespace Game
