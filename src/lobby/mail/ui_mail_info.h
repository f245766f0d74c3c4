#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "model/people/mail_events.h"
#include "ui/tiles/item_icons.h"

namespace Game {

/// One thing in a mail.
class UIMailAttachment : public engine::Component {
 public:
  void SetAttachment(const MailModel::Attachment& attachment, bool received);
  void OnDestroy() override;

 private:
  void Reset();

  engine::Ref<UICommonItemIconBase> _commonItemIcon;

  DESCRIBE(UIMailAttachment, engine::Component)
};

/// A row of them.
class UIMailAttachmentGroupItem : public engine::Component {
 public:
  static constexpr int MAX_ITEMS_PER_GROUP = 6;

  void Awake() override;
  /// `layoutImmediate`: side by side in the middle; else each in its own place.
  void Init(int startIndex, int length, const std::vector<MailModel::Attachment>& attachmentList,
            bool layoutImmediate);

  bool ReceiveAwardState = false;  // they have been taken

 private:
  std::vector<engine::Ref<UIMailAttachment>> Items;
  engine::Ref<engine::HorizontalLayout> Layout;
  std::vector<engine::Vec2> places_;

  DESCRIBE(UIMailAttachmentGroupItem, engine::Component, FIELDS(Items, Layout))
};

/// One of the company has written it: his "Bust", his "Head".
std::string SenderOf(const MailModel::Mail& mail, std::string_view view);

/// The mail that is being read.
class UIMailInfo : public engine::Component {
 public:
  static constexpr const char *PREFAB_MAIL_INFO = "UI_MailInfo_Prefab",
                              *MAIL_ATTACHMENT_ITEM = "UI_Mail_Attachments_GroupItem";

  void Init(MailModel::MailPtr mail);
  /// He has it in its envelope still.
  void Unseal();
  void InitEmpty();
  /// Shows its mail as the model has it now; none when it has gone. Answers its id, if one is open.
  std::string Renew();
  void OnClickReceiveAttachment();
  void OnClickRemoveMail();

 private:
  void InitUI();
  void RefreshButtons();
  void InitMailAttachmentList();
  bool CheckAttachmentReceived() const;
  bool CheckRemoveMail() const;
  void OnReceiveAttachment(const MailModel::MailPtr& mail);
  void OnRemoveMail() { InitEmpty(); }

  engine::Ref<engine::Button> BtnRemoveMail, BtnReceiveAttachment;
  engine::Ref<engine::Text> TitleTxt, ContentTxt, TakeTxt;
  engine::Ref<engine::Text> DateTxt;  // when it came, how long it stays
  engine::Ref<engine::Image> Sender;  // one of the company
  engine::Ref<engine::ScrollView> ContentLayout;
  engine::Ref<engine::Object> PanelObj, AttachmentObj;
  engine::Ref<engine::Object> Letter;      // the words and who has written them
  engine::Ref<engine::Object> ExpiredObj;  // over what can't be taken any more
  engine::Ref<engine::ListView> LoopListView;
  MailModel::MailPtr _mail;

  DESCRIBE(UIMailInfo, engine::Component,
           FIELDS(BtnRemoveMail, BtnReceiveAttachment, TitleTxt, ContentTxt, TakeTxt, DateTxt, Sender, Letter,
                  ContentLayout, PanelObj, AttachmentObj, ExpiredObj, LoopListView),
           METHODS(OnClickReceiveAttachment, OnClickRemoveMail),
           EVENTS(OnReceiveAttachment, kMailAttachmentsTaken, OnRemoveMail, kMailRemoved))
};

}  // namespace Game
