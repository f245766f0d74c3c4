#pragma once

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/player/notice_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// What an open notice says: its picture, or else the poster of its kind, its title and text.
class NoticeSheet : public engine::Component {
 public:
  void Show(const NoticeModel::Notice& notice);

 private:
  void DownSprite(const std::string& url);

  engine::Ref<engine::Image> Img;
  engine::Ref<engine::Text> TextTitle, TextContent;
  engine::Ref<engine::ScrollView> Words;
  std::string shown_;  // address of its picture

  DESCRIBE(NoticeSheet, engine::Component, FIELDS(Img, TextTitle, TextContent, Words))
};

/// A notice in the list. A tap opens it, and with that it counts as read.
class UIMainNoticeItem : public engine::Component {
 public:
  void Init(const NoticeModel::Notice* notice);
  void OnClickNotice();
  void ShowContentUI();

  engine::Ref<NoticeSheet> Sheet;  // where it opens
  engine::Ref<engine::ListView> ScrollView;

 private:
  void RefreshButtonStatus();
  const NoticeModel::Notice* Shown() const;

  engine::Ref<engine::Object> BtnOn, BtnOff, NewObj;
  engine::Ref<engine::Text> TextTitleOn, TextTitleOff;
  engine::Ref<engine::Image> Sign;  // by the kind of notice
  int id_ = -1;

  DESCRIBE(UIMainNoticeItem, engine::Component,
           FIELDS(BtnOn, BtnOff, NewObj, TextTitleOn, TextTitleOff, Sign),
           METHODS(Init, OnClickNotice, ShowContentUI))
};

/// The publisher's announcements.
class UxMainNoticeLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> CloseLayerKey{"CloseLayerKey"};  // what follows when it closes

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose() { CloseSelf(); }

 private:
  void CreateListView();

  engine::Ref<engine::ListView> ScrollView;
  engine::Ref<NoticeSheet> Sheet;
  engine::Ref<engine::Object> EmptyObj, Prompter;  // he stands below a short list
  Action _closeLayerCallback;

  DESCRIBE(UxMainNoticeLayer, BaseDialogLayer, FIELDS(ScrollView, Sheet, EmptyObj, Prompter),
           METHODS(OnClickClose))
};

}  // namespace Game
