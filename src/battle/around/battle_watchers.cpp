/*
 * Lists who watches the battle, and holds a small button that explains something in a tip. The
 * list reads the watchers straight from the battle model and is refreshed on entry and whenever
 * the event for them arrives, so the dialog keeps no copy of its own.
 */
#include "battle/around/battle_watchers.h"

#include "battle/around/sample_battle.h"
#include "battle/core/pvp_scene_model.h"
#include "engine/ui/button.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIBattleWatcherItem)
DESCRIBED(UIBattleWatcher)
DESCRIBED(UIBattleTips)

namespace {

const std::vector<PvpSceneModel::Watcher>& Watchers() {
  return Battle().GetWatcherRequser();
}

const ShotOf kBattleWatchersShot("UI_Battle_WatcherList_Prefab", [] {
  BeginSampleBattle();
  int id = 900;
  for (const char* name : {"Tobin Reed", "林小满", "Asa Bloom", "Pell", "Juniper Vale", "Odile", "Maro"})
    Battle().AddWatcherRequser(++id, name);
  Singleton<PvpSceneController>::Ref().ShowWatcherListLayer();
});

}  // namespace

void UIBattleWatcherItem::OnUpdateItem(int index) {
  // The watchers may have become fewer since the row was asked for; the name is then left alone.
  if (index >= 0 && index < static_cast<int>(Watchers().size()))
    TextName->SetText(Watchers()[static_cast<size_t>(index)].uaerName);
}

void UIBattleWatcher::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Starts empty and only sets how rows are made; Refresh gives the count, on entry as later.
  ScrollView->InitListView(0, [](engine::ListView& list, int index) {
    engine::Object* row = list.NewItem("Item");
    if (auto* item = row ? row->Get<UIBattleWatcherItem>() : nullptr) item->OnUpdateItem(index);
    return row;
  });
  Refresh();
}

void UIBattleWatcher::Refresh() {
  const int count = static_cast<int>(Watchers().size());
  ScrollView->SetCount(count, false);
  // Rows already on screen may now stand for other people, even if the count is the same.
  ScrollView->RefreshShownItems();
  if (TextCount) TextCount->SetText(std::to_string(count));
}

void UIBattleTips::Awake() {
  if (auto* button = Get<engine::Button>()) button->OnClick.Add(this, [this] { OnClickTips(); });
}

void UIBattleTips::OnClickTips() {
  const std::string body = LanguageMgr::LanguageUI(textBody);
  // The value's text is read at the tap, so the tip tells the current one.
  UITools::ShowItemTips(LanguageMgr::LanguageUI(textTitle),
                        textBodyValue ? Format(body, textBodyValue->text) : body, 1);
}

}  // namespace Game
