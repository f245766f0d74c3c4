/*
 * Lists the states that can last on a hero, several to a row, in a dialog over the battle. Opening
 * it, or a rebuilt battle, clears and recounts the shared status model; the rows then read that
 * model by index and fill their boxes with items loaded on demand.
 */
#include "battle/around/battle_status_help.h"

#include "battle/around/sample_battle.h"
#include "battle/core/battle_state.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIBattleStatusHelpItem)
DESCRIBED(UIBattleStatusHelpCell)
DESCRIBED(UIBattleStatusHelpDialog)

namespace {

BattleStatusModel& Statuses() {
  return Singleton<BattleStatusModel>::Ref();
}

const ShotOf kBattleStatusHelpShot("UI_Battle_StatusHelp_Dialog_Prefab", [] {
  BeginSampleBattle(0);
  for (const int id : {501, 504, 508}) {
    auto state = std::make_shared<PVP::State>();
    state->StateCfgId = id;
    Battle().GetAllRoles().front()->Buffs.push_back(state);
  }
  Singleton<PvpSceneController>::Ref().ShowBattleStatusHelpLayer();
});

}  // namespace

void UIBattleStatusHelpItem::Init(const BattleStatusModel::BattleStatus& status) {
  TextName->SetText(status.name);
  TextDesc->SetText(status.desc);
  TextNum->Object().SetActive(status.value != 0);
  TranMask->SetActive(!status.isOn);
  icon_ = status.iconPath;
  if (icon_.empty()) return;
  // A row that is scrolled on shows another state meanwhile.
  const auto show = [this, path = icon_](auto icon) {
    // The path asked for is compared with the present one, so a picture that arrives late doesn't
    // land on another state.
    if (icon && path == icon_) ImgIcon->sprite = icon;
  };
  AssetBundleManager::Instance().LoadAssetAsync<engine::Sprite>(icon_, this, show);
}

void UIBattleStatusHelpCell::OnUpdateItem(int index) {
  const auto& all = Statuses().Get();
  for (size_t i = 0; i < Boxes.size(); ++i) {
    if (!Boxes[i]) continue;
    auto* item = Boxes[i]->GetBelow<UIBattleStatusHelpItem>(true);
    // With two boxes, the second box of row 3 shows state 3 * 2 + 1 = 7.
    const size_t shown = static_cast<size_t>(index) * Boxes.size() + i;
    if (!item && shown < all.size()) {
      item = AssetBundleManager::Instance().LoadPrefab<UIBattleStatusHelpItem>(
          LoadConfigMgr::GetResourceCode(BattleStatusModel::UIBattleStatusHelpItemPath));
      if (item) UITools::AddChildToParent(Boxes[i].Get(), &item->Object());
    }
    if (!item) continue;
    // A box past the end hides its item but keeps it for the next use.
    item->Object().SetActive(shown < all.size());
    if (shown < all.size()) item->Init(all[shown]);
  }
}

// The items were loaded apart from the row, so they are handed back for reuse when it goes.
void UIBattleStatusHelpCell::OnDestroy() {
  for (const auto& box : Boxes)
    if (auto* item = box ? box->GetBelow<UIBattleStatusHelpItem>(true) : nullptr) item->DoRecycle();
}

void UIBattleStatusHelpDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  Fill();
}

void UIBattleStatusHelpDialog::Fill() {
  Statuses().Reset();  // those of the battle's beginning may have gone
  Statuses().CheckAllHeroStatus();
  const int count = static_cast<int>(Statuses().GetBySort().size()), columns = std::max(Column, 1);
  // Rounds up: 5 states in 2 columns need 3 rows. Column must match the number of boxes in a cell,
  // or states are skipped or repeated.
  ScrollView->ShowRows((count + columns - 1) / columns, [](engine::ListView& list, int index) {
    engine::Object* row = list.NewItem("Cell");
    if (auto* cell = row ? row->Get<UIBattleStatusHelpCell>() : nullptr) cell->OnUpdateItem(index);
    return row;
  });
}

void UIBattleStatusHelpDialog::OnExit() {
  BaseDialogLayer::OnExit();
  Statuses().Reset();
}

}  // namespace Game
