/*
 * Shows the rules as a list of chapters beside the pages of the chosen one. The layer splits the
 * chapter names out of a language text, tells SettingsController how many there are and fills the
 * list. The choice lives in that controller and not in the rows, so a tap changes it there and
 * then refreshes the list. Each row asks whether it is selected, and the selected one fills the
 * page list that all rows share.
 */
#include "lobby/service/ui_setting_rule_layer.h"

#include <utility>

#include "config/load_config_mgr.h"
#include "config/split.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/settings_controller.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(SettingRulePage)
DESCRIBED(UISettingRuleItem)
DESCRIBED(UISettingRuleLayer)

namespace {

SettingsController& Settings() {
  return Singleton<SettingsController>::Ref();
}

std::vector<std::string> PartsOf(const std::string& key) {
  std::vector<std::string> parts;
  // Kept in a variable because the parts are views into it; they are copied before it goes.
  // "A|B|C" gives three strings.
  const std::string all = LanguageMgr::LanguageUI(key);
  for (const std::string_view part : Split(all, '|')) parts.emplace_back(part);
  return parts;
}

}  // namespace

// ---------------------------------------------------------------- a chapter

void UISettingRuleItem::Init(int index, const std::string& tapName) {
  _tapIndex = index;
  _tapName = tapName;
  RefreshButtonStatus();
  ShowImage();
}

bool UISettingRuleItem::IsSelected() const {
  const auto& rules = Settings().rules;
  // A negative index turns into a huge unsigned one, so it too fails the range check and counts as
  // not selected.
  return static_cast<size_t>(_tapIndex) < rules.size() && rules[static_cast<size_t>(_tapIndex)].isSelected;
}

void UISettingRuleItem::RefreshButtonStatus() {
  BtnOn->SetActive(IsSelected());
  BtnOff->SetActive(!IsSelected());
  TextTitleOn->SetText(_tapName);
  TextTitleOff->SetText(_tapName);
}

void UISettingRuleItem::ShowImage() {
  // Every row comes through here, but only the selected one may touch the shared page list, or the
  // last row filled would win.
  if (!IsSelected() || !ContentScrollView) return;
  // Language keys count from 1: the chapter with index 0 reads UI_GameRule_Detail1 and
  // UI_GameRule_Words1.
  const std::string number = std::to_string(_tapIndex + 1);
  std::vector<std::pair<std::string, std::string>> pages;
  for (std::string& picture : PartsOf("UI_GameRule_Detail" + number))
    pages.emplace_back(std::move(picture), "");
  const auto words = PartsOf("UI_GameRule_Words" + number);
  // The pictures decide the number of pages. With four pictures and three texts the last page has
  // no words; surplus texts are dropped.
  for (size_t i = 0; i < std::min(pages.size(), words.size()); ++i) pages[i].second = words[i];
  engine::FillList<SettingRulePage>(
      *ContentScrollView, pages,
      [](SettingRulePage& row, const auto& page) {
        const std::string path = Format(LoadConfigMgr::GetResourceCode("SglPic_Rule"), page.first);
        SetPicture(row.Image->Get<engine::Image>(), path);
        row.Words->SetText(page.second);
        row.Number->SetText(std::to_string(row.Get<engine::ListItem>()->Index() + 1));
      },
      "ContentItem");
  ContentScrollView->ScrollToStart();
}

void UISettingRuleItem::OnClickNotice() {
  if (IsSelected()) return;
  // The choice has to change before the refresh, since the rows read it from the controller.
  Settings().RefreshSettingRulesStatus(_tapIndex);
  if (ScrollView) ScrollView->RefreshShownItems();
}

// ---------------------------------------------------------------- the dialog

void UISettingRuleLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (intent->GetExtras()) _closeLayerCallback = intent->GetExtras()->Get(CloseLayerKey);
  std::vector<std::pair<int, std::string>> chapters;
  for (std::string& name : PartsOf("UI_Lobby_Rules"))
    chapters.emplace_back(static_cast<int>(chapters.size()), std::move(name));
  // Must come before the list is filled: Init asks these rules for the selection.
  Settings().SetSettingRulesData(static_cast<int>(chapters.size()));
  engine::FillList<UISettingRuleItem>(*ScrollView, chapters,
                                      [this](UISettingRuleItem& row, const auto& chapter) {
                                        // Both lists are set before Init, which may fill the pages
                                        // at once and skips that without a ContentScrollView.
                                        row.ScrollView = ScrollView;
                                        row.ContentScrollView = ContentScrollView;
                                        row.Init(chapter.first, chapter.second);
                                      });
}

void UISettingRuleLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // A rebuild is no real closing, so the action is kept for later.
  if (LayerManager::IsRebuilding()) return;
  // The member is emptied before the call, so the action can't run a second time from here.
  if (const Action next = std::exchange(_closeLayerCallback, {})) next();
}

}  // namespace Game
