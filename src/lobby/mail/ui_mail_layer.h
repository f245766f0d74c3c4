#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/people/mail_events.h"
#include "model/player/player_events.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// A row of the mail screen. A tap opens its mail beside the list.
class UIMailItem : public engine::Component {
 public:
  static constexpr const char *ICON_MAIL_UNREAD = "UI_Lobby_Mail_List1",
                              *ICON_MAIL_READ_HIGHLIGHT = "UI_Lobby_Mail_List2",
                              *ICON_MAIL_READ_NORMAL = "UI_Lobby_Mail_List3";

  void SetMail(MailModel::MailPtr mail);
  /// It is the chosen one; the former one is not any more.
  void SetMailHighlight();
  void SetMailReadState();
  void OnReadMailClicked();

  engine::Ref<engine::Object> PanelMailInfo;  // where its mail opens

 private:
  void InitUI();
  void RefreshReadState();
  void SetMailTextHighlight(bool highlight);
  void OnReadMail(const MailModel::MailPtr& mail);

  engine::Ref<engine::Button> BtnMail;
  engine::Ref<engine::Image> ImgIcon;
  engine::Ref<engine::Image> Sender;  // looks out of the envelope
  engine::Ref<engine::Text> TextTitle, TextCreateDate, TextLeftDate;
  engine::Color TitleNormalColor, TitleHighlightColor, TimeNormalColor, TimeHighlightColor;
  engine::Ref<engine::Image> AttachmentIcon;
  engine::Ref<engine::Object> ItemObj, EmptyObj;
  engine::Ref<engine::Object> Highlight, UnreadObj;  // behind the chosen one; on one that nobody has read
  MailModel::MailPtr _mail;

  DESCRIBE(UIMailItem, engine::Component,
           FIELDS(BtnMail, ImgIcon, Sender, TextTitle, TextCreateDate, TextLeftDate, TitleNormalColor,
                  TitleHighlightColor, TimeNormalColor, TimeHighlightColor, AttachmentIcon, ItemObj, EmptyObj,
                  Highlight, UnreadObj),
           METHODS(OnReadMailClicked), EVENTS(OnReadMail, kMailRead, OnReadMail, kMailAttachmentsTaken))
};

/// The player's mails.
class UIMailLayer : public TitledLayer {
 public:
  static constexpr const char *MAIL_ITEM = "UI_Mail_Item", *ImgBgPath = "SglPic_Bg_Universal";

  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  void OnClickOpenAllMail();

 private:
  void RefreshMails(bool resetPos);
  void RefreshUI();
  void OnGetAttachment() { RefreshUI(); }
  void OnRemoveMail(const MailModel::MailPtr& mail);
  void OnGetMail() { RefreshMails(true); }
  /// After a lost connection the server tells all mails anew.
  void OnRefreshPlayerInfo(engine::Args gain);

  engine::Ref<engine::Image> ImgBg;
  engine::Ref<engine::Text> TextMailMaxNum;
  engine::Ref<engine::Button> BtnReadAll;
  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<engine::Object> MailListObj, EmptyObj;
  engine::Ref<engine::Object> PanelMailInfo;

  DESCRIBE(UIMailLayer, TitledLayer,
           FIELDS(ImgBg, TextMailMaxNum, BtnReadAll, LoopListView, MailListObj, EmptyObj, PanelMailInfo),
           METHODS(OnClickOpenAllMail),
           EVENTS(OnGetAttachment, kMailAttachmentsTaken, OnRemoveMail, kMailRemoved, OnGetMail,
                  kMailsArrived, OnRefreshPlayerInfo, kHoldingsChanged))
};

}  // namespace Game
