/*
 * Runs the mail screen: a list of rows beside one panel that they share. The layer fills the rows
 * from the sorted mails and gives each the place of the panel; a tapped row marks itself as
 * chosen, shows its mail there and, if it is unread, sends request 1801. The choice is held twice:
 * g_chosen is the row drawn as chosen, curSelectMailID the mail it stands for. Events then redraw
 * single rows or the whole list.
 */
#include "lobby/mail/ui_mail_layer.h"

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/mail/ui_mail_info.h"
#include "model/player/reports.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIMailItem)
DESCRIBED(UIMailLayer)

namespace {

// Shared by all rows. The list uses rows again for other mails, so the id in the model, not this
// pointer, decides which row is lit after a refill.
engine::Ref<UIMailItem> g_chosen;  // the row of the mail that is open

void ForgetChosen() {
  // The row is put back to its normal look while it can still be reached through the pointer.
  if (g_chosen) g_chosen->SetMailReadState();
  g_chosen = nullptr;
  Mails().ClearSelectMailItem();
}

/// The one panel of all rows; made when the first mail is opened.
UIMailInfo* PanelIn(engine::Object* place) {
  if (auto* panel = place ? place->GetBelow<UIMailInfo>(true) : nullptr) return panel;
  engine::Object* made =
      UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(UIMailInfo::PREFAB_MAIL_INFO), place);
  return made ? made->Get<UIMailInfo>() : nullptr;
}

}  // namespace

// ---------------------------------------------------------------- a row

void UIMailItem::SetMail(MailModel::MailPtr mail) {
  _mail = std::move(mail);
  InitUI();
}

void UIMailItem::InitUI() {
  _mail->UpdateMailSurvivalDay();
  ItemObj->SetActive(!_mail->isNull);
  EmptyObj->SetActive(_mail->isNull);
  // An empty entry has no title, sender or dates to show, so the row stops at EmptyObj.
  if (_mail->isNull) return;
  TextTitle->SetText(_mail->title);
  SetPicture(Sender, SenderOf(*_mail, "Head"));
  TextLeftDate->SetText(_mail->leftDate);
  TextCreateDate->SetText(_mail->createDateFormat);
  RefreshReadState();
}

void UIMailItem::RefreshReadState() {
  // After a refill the chosen mail may sit in another row; that row finds its id here, lights
  // itself and becomes g_chosen.
  Mails().curSelectMailID == _mail->id ? SetMailHighlight() : SetMailReadState();
  AttachmentIcon->Object().SetActive(_mail->HaveAttachment());
  UITools::Gray(_mail->isExpired, AttachmentIcon.Get());
  UnreadObj->SetActive(_mail->status == MailModel::EnumMailStatus::UnRead);
}

void UIMailItem::SetMailHighlight() {
  // The former row is put out before this one is lit. If both are the same row, the highlight
  // still wins because it is set last.
  if (g_chosen) g_chosen->SetMailReadState();
  g_chosen = this;
  Mails().curSelectMailID = _mail->id;
  SetPicture(ImgIcon, ICON_MAIL_READ_HIGHLIGHT);
  SetMailTextHighlight(true);
}

void UIMailItem::SetMailReadState() {
  SetPicture(ImgIcon,
             _mail->status == MailModel::EnumMailStatus::Read ? ICON_MAIL_READ_NORMAL : ICON_MAIL_UNREAD);
  SetMailTextHighlight(false);
}

void UIMailItem::SetMailTextHighlight(bool highlight) {
  Highlight->SetActive(highlight);
  TextTitle->color = highlight ? TitleHighlightColor : TitleNormalColor;
  TextCreateDate->color = TextLeftDate->color = highlight ? TimeHighlightColor : TimeNormalColor;
}

void UIMailItem::OnReadMailClicked() {
  Mails().IsAutoOpenMail = false;
  SetMailHighlight();
  UIMailInfo* panel = PanelIn(PanelMailInfo.Get());
  if (!panel) return;
  panel->Init(_mail);
  // A mail that was already read opens without envelope or request. The unread mark goes when
  // kMailRead brings the mail back to OnReadMail.
  if (_mail->status != MailModel::EnumMailStatus::UnRead) return;
  // Comes after Init, which switches on the panel that the envelope is loaded into.
  panel->Unseal();
  Singleton<MailController>::Ref().OnReq1801(_mail->id);
}

void UIMailItem::OnReadMail(const MailModel::MailPtr& mail) {
  // Rows that wait to be used again still have their last mail.
  if (!Object().Active() || !mail || !_mail || mail->id != _mail->id) return;
  // The event may carry a new object for the same id. Only icon, attachment and unread mark are
  // redrawn; title and dates stay.
  _mail = mail;
  RefreshReadState();
}

// ---------------------------------------------------------------- the screen

std::string UIMailLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("mail_8");
}

bool UIMailLayer::OnViewWillDismiss() {
  constexpr int kLeftMails = 2004;
  ReportStep(kLeftMails);
  return false;
}

void UIMailLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  SetPicture(ImgBg, ImgBgPath);
  TextMailMaxNum->SetText(Format(LanguageMgr::LanguageUI("mail_1"), Mails().MaxMailNum));
  RefreshMails(true);
}

void UIMailLayer::OnExit() {
  TitledLayer::OnExit();
  Mails().IsAutoOpenMail = false;
  // g_chosen belongs to the file, not to the layer, so it would outlive the screen if it weren't
  // cleared here.
  ForgetChosen();
  MailController::RefreshRedPoint();
}

void UIMailLayer::RefreshMails(bool resetPos) {
  const MailModel::Mails& mails = Mails().GetSortedMails();
  engine::FillList<UIMailItem>(
      *LoopListView, mails,
      [panel = PanelMailInfo](UIMailItem& row, const MailModel::MailPtr& mail) {
        row.PanelMailInfo = panel;
        row.SetMail(mail);
      },
      MAIL_ITEM);
  // Entering and new mails go back to the top; a removal or a renewal leaves the player where he
  // was.
  if (resetPos) LoopListView->ScrollToStart();
  // The list can hold empty entries, so its size doesn't tell whether there is a mail. With
  // nothing but empty entries the screen shows as empty.
  const bool any = std::ranges::any_of(mails, [](const auto& mail) { return !mail->isNull; });
  MailListObj->SetActive(any);
  EmptyObj->SetActive(!any);
  RefreshUI();
}

void UIMailLayer::RefreshUI() {
  // The button to open all and the text with the mail limit take turns: one of them is shown at a
  // time.
  const bool something = Singleton<MailController>::Ref().CheckHaveAttachment();
  BtnReadAll->Object().SetActive(something);
  TextMailMaxNum->Object().SetActive(!something);
}

void UIMailLayer::OnRemoveMail(const MailModel::MailPtr& mail) {
  if (!mail) return;
  // Before the refill, so that no row finds its id as the chosen one. The open panel hides itself
  // on the same event.
  ForgetChosen();
  RefreshMails(false);
}

void UIMailLayer::OnRefreshPlayerInfo(engine::Args gain) {
  // A message that names gains leaves the mails alone; an empty one renews them.
  if (!gain.empty()) return;
  // Renew must come before the refill, as the rows compare themselves with the id it returns. That
  // id is empty when the mail is gone or none is open, and then no mail stays chosen.
  if (auto* panel = PanelMailInfo->GetBelow<UIMailInfo>(true)) Mails().curSelectMailID = panel->Renew();
  RefreshMails(false);
}

void UIMailLayer::OnClickOpenAllMail() {
  // Stays on until the player taps a row, takes, removes or leaves the screen; each of these turns
  // it off.
  Mails().IsAutoOpenMail = true;
  Singleton<MailController>::Ref().AutoReadAllMail();
}

}  // namespace Game
