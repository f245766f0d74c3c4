#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/active_task_model.h"

namespace Game {

struct Cfg_Item_JsonData;
enum class ItemType;

/// A row of the season ticket's tasks. Its button claims the award once the task is done.
class ActiveTaskItem : public engine::Component {
 public:
  void OnInit(const ActiveTaskModel::WarOrderTask& taskData);
  void ClickReward();
  /// The item that a task's condition names by the number of its card; none for other kinds.
  static const Cfg_Item_JsonData* GetItemData(ItemType itemType, int conPara);

 private:
  void ShowAwardIcon();
  void ShowTaskProgress();
  void FullUI();

  engine::Ref<engine::Object> UnfinishedObj, FinishedObj, AwardObj, GlowObj, IconObj;
  engine::Ref<engine::Image> ImgAward, ImgProgress, ImgIcon;
  engine::Ref<engine::Text> TextAwardNum, TextTask, TextFinished, TextProgress;

  ActiveTaskModel::WarOrderTask _taskData;

  DESCRIBE(ActiveTaskItem, engine::Component,
           FIELDS(UnfinishedObj, FinishedObj, AwardObj, GlowObj, IconObj, ImgAward, ImgProgress, ImgIcon,
                  TextAwardNum, TextTask, TextFinished, TextProgress),
           METHODS(ClickReward))
};

}  // namespace Game
