/*
 * Shows the running activities as a row of tabs, with one page at a time beside them, and also
 * holds the dialog for long texts. Entering only asks for the activities with request 2506;
 * RefreshMainActiveDialog then copies the list from ActivityModel, rebuilds the tabs and selects
 * one. Selecting a tab finds or loads the page for the activity's type, puts the item into the
 * shared bundle and enters the page. _curTabType and shown_ say what is open, and the index of a
 * tab is the index of its item in _activityItems.
 */
#include "tasks/activities/ui_main_active_dialog.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/player/reports.h"
#include "shop/active_task_controller.h"
#include "tasks/activities/ui_activity_common.h"
#include "tasks/activities/ui_activity_magic_limbec.h"
#include "tasks/activities/ui_lobby_sign.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIActiveTaskTabEntry)
DESCRIBED(UIMainActiveDialog)
DESCRIBED(CommonActivityScrollDialog)

namespace {

using Type = ActivityModel::ActivityType;
constexpr const char* kTab = "UIActive_Tab_TaskItem";
// Holds the open tab when the screen's state is saved, and outranks the tab asked for by the
// intent.
constexpr Extra<int> kSavedTab{"CurTabType"};
constexpr int kLeftActivities = 1006, kOpenedPage = 1002;  // of the guide

}  // namespace

// ---------------------------------------------------------------- a tab

void UIActiveTaskTabEntry::InitUI(const std::string& tabName, int index, std::string_view rope,
                                  std::string_view icon) {
  Title->SetText(tabName);
  TabIndex = index;
  SetPicture(ImgRope, rope);
  SetPicture(ImgIcon, icon);
  // A new tab starts unselected, whatever the prefab shows.
  Look(false);
}

void UIActiveTaskTabEntry::Look(bool selected) {
  Title->color = selected ? TitleHighlightColor : TitleNormlColor;
  NormalIcon->SetActive(!selected);
  HighlightIcon->SetActive(selected);
}

void UIActiveTaskTabEntry::RefreshRedPoint(int num, bool) {
  // A negative count is treated as none. The second argument, whether the dot stands for something
  // new, makes no difference to this kind of tab.
  RedPointController::CreateRedPoint(RedPointTran.Get(), RedPointType::Img, std::max(0, num));
}

// ---------------------------------------------------------------- the screen

std::string UIMainActiveDialog::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Sign_Tips07");
}

bool UIMainActiveDialog::OnViewWillDismiss() {
  ReportStep(kLeftActivities);
  return false;
}

void UIMainActiveDialog::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  // A copy of the extras that stays for the whole visit: OnTabSelected adds the current item, and
  // pages get the rest of the extras with it.
  _bundle = std::make_shared<Bundle>(intent->Extras());
  _cancelAction = _bundle->Get(kCancel);
  _curTabType = _bundle->Get(kTabSelect);
  // A restored screen returns to the tab that was open. The number may no longer fit the list, and
  // InitUI clamps it.
  if (const auto& saved = intent->GetOutState(); saved && saved->Has(kSavedTab))
    _curTabType = saved->Get(kSavedTab);
  SetPicture(ImgBg, "SglPic_Bg_Universal");
  EmptyObj->SetActive(false);
  Singleton<ActiveTaskController>::Ref().OnReq2506();
  ReportDoing(Constant::EnumGameModelType::ActivityIdle);
}

void UIMainActiveDialog::OnResume() {
  TitledLayer::OnResume();
  ReportDoing(Constant::EnumGameModelType::ActivityIdle);
}

void UIMainActiveDialog::OnExit() {
  TitledLayer::OnExit();
  Singleton<ActiveTaskController>::Ref().OnReq2506();
  // The member is emptied before the call, so the action runs once even if the screen exits again.
  if (_cancelAction) std::exchange(_cancelAction, {})();
}

void UIMainActiveDialog::OnSaveInstanceState(Bundle& outState) {
  outState.Put(kSavedTab, _curTabType);
}

void UIMainActiveDialog::OnReconnetEventOnReq2506() {
  Singleton<ActiveTaskController>::Ref().OnReq2506();
}

void UIMainActiveDialog::RefreshMainActiveDialog() {
  // Goes first, because it throws the old tabs away and the red points are set on the new ones.
  InitUI();
  OnRefreshRedPoint();
}

/// The open page stays, wherever its tab hangs by now. That of an event which is over makes room for another.
void UIMainActiveDialog::InitUI() {
  // Must be read before the list is replaced, as the index belongs to the old one. On the first
  // run the list is empty, so this is null and the tab asked for is just clamped.
  const Item open = ItemAt(_curTabType);
  _activityItems = Singleton<ActivityModel>::Ref().ActivityList;
  const int last = static_cast<int>(_activityItems.size()) - 1;
  const auto same =
      std::ranges::find_if(_activityItems, [&](const Item& item) { return open && item->id == open->id; });
  // The activity is followed by its id: if it stood at 2 and one before it ended, the index
  // becomes 1. If it is gone itself, the index is kept within the list, so 3 with three left
  // becomes 2. With an empty list, last is -1 and the inner max keeps the upper bound at 0.
  _curTabType = same == _activityItems.end() ? std::clamp(_curTabType, 0, std::max(0, last))
                                             : static_cast<int>(same - _activityItems.begin());
  if (_activityItems.empty() && shown_) shown_->Object().SetActive(false);
  EmptyObj->SetActive(_activityItems.empty());
  InitActiveTaskItem();
  // Selecting enters the page again, and so brings the fresh item to a page that was already open.
  OnSelectTabEvent(_curTabType);
}

ActivityModel::Item UIMainActiveDialog::ItemAt(int index) const {
  // Null for an index outside the list, so callers can pass one that is out of date.
  return index >= 0 && index < static_cast<int>(_activityItems.size())
             ? _activityItems[static_cast<size_t>(index)]
             : nullptr;
}

// ---------------------------------------------------------------- tabs

void UIMainActiveDialog::InitActiveTaskItem() {
  // Tabs are rebuilt from nothing, since names, order and number may all have changed.
  UITabGroup->ClearEntry();
  const int count = static_cast<int>(_activityItems.size());
  for (int i = 0; i < count; ++i) {
    engine::Object* made = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(kTab), &UITabGroup->Object());
    auto* tab = made ? made->Get<UIActiveTaskTabEntry>() : nullptr;
    if (!tab) continue;
    constexpr const char *kLastRope = "Activity_SIGN_Rope3", *kRope = "Activity_SIGN_Rope2";
    const Item item = ItemAt(i);
    constexpr const char* kIcons[] = {"icon.activity", "icon.tasks", "icon.pot",
                                      "icon.coin",     "icon.door",  "icon.crane"};
    // The last tab gets its own rope. The icon goes by activity type, and the clamp keeps a type
    // outside the table in range: 7 takes the last icon and -1 the first.
    tab->InitUI(item->name, i, i == count - 1 ? kLastRope : kRope,
                kIcons[std::clamp(static_cast<int>(item->activityType), 0, 5)]);
    tab->OnPreSelected = [](UITabEntry& entry) {
      if (entry.Callback) entry.Callback(entry);
    };
    // Keeps a plain pointer to the screen, so the tabs must not outlive it.
    tab->OnSelected = [this](UITabEntry& entry) { OnTabSelected(entry); };
    UITabGroup->AddEntry(tab);
  }
}

void UIMainActiveDialog::OnSelectTabEvent(int index) {
  UITabGroup->SelectTabEntry(index);
}

IUIView* UIMainActiveDialog::PageOf(Type type) {
  // A reference into the cache, so the assignments below also store the page. There is one page
  // for each type, and two activities of the same type share it. A failed load leaves null and is
  // tried again next time.
  engine::Ref<IUIView>& page = _views[static_cast<size_t>(type)];
  if (page) return page.Get();
  engine::Object& place = *ContentTrans;
  switch (type) {
    case Type::Daily:
      page = UILobbySign::Load(place);
      break;
    case Type::Daily2:
      page = UILobbySign2::Load(place);
      break;
    case Type::Magic:
      page = UIActivityMagicLimbec::Load(place);
      break;
    default:
      page = UIActivityCommon::Load(place);
  }
  return page.Get();
}

void UIMainActiveDialog::OnTabSelected(UITabEntry& entry) {
  const Item item = ItemAt(entry.TabIndex);
  // The type is used as an index into _views, so anything outside the known range has to stop
  // here.
  if (!item || item->activityType < Type::Custom || item->activityType >= Type::Count) return;
  IUIView* page = PageOf(item->activityType);
  // Must come before OnEnter, where the page reads its item from the bundle.
  _bundle->Put(UIActivityCommon::kActivityItem, item);
  if (item->activityType == Type::Daily || item->activityType == Type::Magic ||
      item->activityType == Type::Daily2)
    ReportStep(kOpenedPage);
  // Also leaves the page when it is the same one but under another tab, as happens with two
  // activities of one type. When InitUI selects the tab of the activity already open, neither
  // differs, so the page is entered again without being left and keeps its state, such as a
  // purchase waiting for its gift.
  if (shown_ && (shown_ != page || entry.TabIndex != _curTabType)) {
    shown_->OnLeave();
    shown_->Object().SetActive(false);
  }
  shown_ = page;
  _curTabType = entry.TabIndex;
  // If the page couldn't be loaded, the former one is already hidden and the tab stays selected
  // over an empty place.
  if (!page) return;
  page->Object().SetActive(true);
  page->OnEnter(_bundle);
}

void UIMainActiveDialog::OnRefreshRedPoint() {
  using Status = ActivityModel::ActivityStatus;
  for (int i = 0; i < static_cast<int>(_activityItems.size()); ++i) {
    const Item item = ItemAt(i);
    auto* tab = dynamic_cast<UIActiveTaskTabEntry*>(UITabGroup->GetEntry(i));
    if (!tab) continue;
    const auto& tasks = item->activityTask;
    int count = 0;
    bool fresh = false;
    if (tasks.empty()) {
      // Sign-in activities have no tasks and go by their record, where status 1 means that today
      // is open. Other activities without tasks are passed over.
      if (item->activityType != Type::Daily && item->activityType != Type::Daily2) continue;
      count = item->signStats && item->signStats->signStats == 1;
    } else if (item->curStatus == Status::Received) {
      count = 1;
    } else {
      // Received marks a gift that waits, so two such tasks among five give 2. A task that is
      // merely new and available counts only if no gift waits, and then as 1, however many there
      // are.
      count = static_cast<int>(
          std::ranges::count(tasks, Status::Received, &ActivityModel::ActivityTask::taskStats));
      fresh = count == 0 && std::ranges::any_of(
                                tasks, [](const auto& task) { return task.isNewTask && task.IsAvailable(); });
      if (fresh) count = 1;
    }
    tab->RefreshRedPoint(count, fresh);
  }
}

// ---------------------------------------------------------------- a long text

void CommonActivityScrollDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  const auto show = [&](const engine::Ref<engine::Text>& text, Extra<std::string> extra) {
    // An empty or absent text leaves what the prefab says.
    if (std::string words = extras.Get(extra); !words.empty()) text->SetText(std::move(words));
  };
  show(TextTitle, DialogExtra::kActivityTitle);
  show(TextBody, DialogExtra::kActivityBody);
  show(TextButton, DialogExtra::kButtonText);
  callbackOK_ = extras.Get(DialogExtra::kCallbackOK);
  const bool rules = extras.Get(DialogExtra::kActivityShowRule);
  // With rules shown, their two buttons, the line and the confirm button appear, Reader is hidden
  // and the text area shrinks from 460 to 333 to make room.
  for (const auto& part : {BtnRule1, BtnRule2, Line}) part->SetActive(rules);
  ImgButton->Object().SetActive(rules);
  Reader->SetActive(!rules);
  ScrollObj->SetSize(rules ? engine::Vec2(849, 333) : engine::Vec2(849, 460));
  // Gray matches OnClickOK, which does nothing without a callback.
  SetPicture(ImgButton, callbackOK_ ? "UI_Common_YellowBTN" : "UI_Common_GrayBTN");
}

void CommonActivityScrollDialog::OnClickOK() {
  if (!callbackOK_) return;
  // Copied before closing, so that the call doesn't depend on the dialog still being there. It
  // comes after CloseSelf, so whatever the answer opens isn't met by this dialog's closing.
  const Action answer = callbackOK_;
  CloseSelf();
  answer();
}

// The titles are texts 01 and 02 and the bodies 03 and 04, so 01 goes with 03 here and 02 with 04
// in the other method.
void CommonActivityScrollDialog::OnClickRule1() {
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI("UI_Shop_AgreementTips01"),
                            LanguageMgr::LanguageUI("UI_Shop_AgreementTips03"));
}
void CommonActivityScrollDialog::OnClickRule2() {
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI("UI_Shop_AgreementTips02"),
                            LanguageMgr::LanguageUI("UI_Shop_AgreementTips04"));
}

}  // namespace Game
