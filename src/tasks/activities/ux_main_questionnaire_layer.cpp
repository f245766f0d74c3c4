/*
 * Shows the prizes of the award set in the global battleCountAward as borrowed icons; confirming
 * calls AnswerQuestionnaire and closes, and leaving gives the icons back.
 */
#include "tasks/activities/ux_main_questionnaire_layer.h"

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/singleton.h"
#include "model/player/requests.h"
#include "ui/parts/give_back.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(UxMainQuestionnaireLayer)

void UxMainQuestionnaireLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  for (const CfgAwardItem& line :
       Cfg_Award_JsonReader::BuildAwardItemList(LoadConfigMgr::GetGlobalInt("battleCountAward")))
    if (auto* icon =
            UxShareManager::CreateShareUI<UICommonItemIcon>(UxShareManager::ItemIcon, ItemTran.Get())) {
      // Null results are not stored, so OnExit only has real icons to return.
      icon->Init(line.id, line.num);
      icons_.emplace_back(icon);
    }
}

void UxMainQuestionnaireLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Emptied afterwards, so a later exit cannot return the same icon twice.
  for (auto& icon : icons_) GiveBack(icon);
  icons_.clear();
}

void UxMainQuestionnaireLayer::OnClickConfirm() {
  AnswerQuestionnaire();
  CloseSelf();
}

}  // namespace Game
