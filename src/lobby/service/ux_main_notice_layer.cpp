/*
 * Shows the notices as a list of rows beside one sheet with the open notice. The layer fills the
 * list with ids, and each row looks its notice up in the model again by its id. Which one is open
 * is the notice's status there: a tap has NoticeController change it, then refreshes the rows, and
 * the row whose notice is On fills the shared sheet. OnEnter fills the list twice, before and
 * after the answer of GetNotice.
 */
#include "lobby/service/ux_main_notice_layer.h"

#include <utility>

#include "engine/services/web_request.h"
#include "foundation/singleton.h"
#include "lobby/notice_controller.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(NoticeSheet)
DESCRIBED(UIMainNoticeItem)
DESCRIBED(UxMainNoticeLayer)

// ---------------------------------------------------------------- an open one

void NoticeSheet::Show(const NoticeModel::Notice& notice) {
  if (notice.image.empty()) {
    // Forgetting the address also makes DownSprite's callback drop a picture that is still on its
    // way, which would otherwise cover the poster.
    shown_.clear();
    SetPicture(Img, notice.ty == NoticeModel::NoticeTypeEnum::Events    ? "poster.events"
                    : notice.ty == NoticeModel::NoticeTypeEnum::Special ? "poster.company"
                                                                        : "poster.news");
  } else if (notice.image != shown_) {
    // Reached only for another address than the last one, so a refresh of the same notice doesn't
    // load its picture again.
    DownSprite(notice.image);
  }
  TextTitle->SetText(notice.title);
  TextContent->SetText(notice.content);
  Words->ScrollToStart();
}

void NoticeSheet::DownSprite(const std::string& url) {
  constexpr float kSeconds = 10;
  shown_ = url;
  Img->sprite = nullptr;
  engine::FetchSprite(url, kSeconds, this, [this, url](engine::SpritePtr sprite) {
    // If A is requested and then B, a late A no longer matches shown_ and is dropped. A failed
    // download leaves the picture empty.
    if (sprite && url == shown_) Img->sprite = std::move(sprite);
  });
}

// ---------------------------------------------------------------- a row

void UIMainNoticeItem::Init(const NoticeModel::Notice* notice) {
  if (!notice) return;
  // The id is kept and not the pointer, so the row holds no address into the list of notices.
  id_ = notice->id;
  RefreshButtonStatus();
  ShowContentUI();
}

const NoticeModel::Notice* UIMainNoticeItem::Shown() const {
  return Notices().Get(id_);
}

void UIMainNoticeItem::RefreshButtonStatus() {
  const NoticeModel::Notice* notice = Shown();
  if (!notice) return;
  const bool on = notice->status == NoticeModel::NoticeStatus::On;
  BtnOn->SetActive(on);
  BtnOff->SetActive(!on);
  // The mark for new ones shows only on a closed, unread notice.
  NewObj->SetActive(!on && !notice->read);
  TextTitleOn->SetText(notice->title);
  TextTitleOff->SetText(notice->title);
  SetPicture(Sign, notice->ty == NoticeModel::NoticeTypeEnum::Events    ? "icon.activity"
                   : notice->ty == NoticeModel::NoticeTypeEnum::Special ? "icon.crown"
                                                                        : "icon.speaker");
}

void UIMainNoticeItem::ShowContentUI() {
  const NoticeModel::Notice* notice = Shown();
  // Only the open notice may write to the sheet, which all rows share.
  if (notice && notice->status == NoticeModel::NoticeStatus::On && Sheet) Sheet->Show(*notice);
}

void UIMainNoticeItem::OnClickNotice() {
  Singleton<NoticeController>::Ref().RefreshNoticesStatus(id_);
  if (ScrollView) ScrollView->RefreshShownItems();
}

// ---------------------------------------------------------------- the dialog

void UxMainNoticeLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (intent->GetExtras()) _closeLayerCallback = intent->GetExtras()->Get(CloseLayerKey);
  // Shows at once what the model already holds. With an empty model this call would also show
  // EmptyObj, so the next line hides it until the answer is there.
  CreateListView();
  EmptyObj->SetActive(false);  // nobody knows yet
  Singleton<NoticeController>::Ref().GetNotice(this, [this] {
    // The first one lies open: he reads it without a tap.
    if (!Notices().notices.empty())
      Singleton<NoticeController>::Ref().RefreshNoticesStatus(Notices().notices.front().id);
    // Comes after the first notice has been opened, so that its row finds the status On and fills
    // the sheet.
    CreateListView();
  });
}

void UxMainNoticeLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // While layers are rebuilt the action stays stored; it runs only when the dialog really closes.
  if (LayerManager::IsRebuilding()) return;
  if (const Action next = std::exchange(_closeLayerCallback, {})) next();
}

void UxMainNoticeLayer::CreateListView() {
  std::vector<int> ids;
  for (const NoticeModel::Notice& notice : Notices().notices) ids.push_back(notice.id);
  EmptyObj->SetActive(ids.empty());
  // Only for one to three notices; with none, EmptyObj takes its place.
  Prompter->SetActive(!ids.empty() && ids.size() <= 3);
  Sheet->Object().SetActive(!ids.empty());
  engine::FillList<UIMainNoticeItem>(*ScrollView, ids, [this](UIMainNoticeItem& row, int id) {
    // Set before Init, which passes the open notice to the sheet straight away.
    row.Sheet = Sheet;
    row.ScrollView = ScrollView;
    row.Init(Notices().Get(id));
  });
}

}  // namespace Game
