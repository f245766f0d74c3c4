/*
 * Declares a view that redraws itself through Refresh on entry and on both chapter events. Its
 * prize is a borrowed tile, which has to be given back before another takes its place and when the
 * view is destroyed.
 */
#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/offers/achieve_task_model.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The chapter that the player has reached, as the lobby shows it.
class UIMainUIAchieveTask : public UIView<UIMainUIAchieveTask> {
 public:
  static constexpr std::string_view kViewPath = LayerType::LobbyMainAchieveTaskLayer;

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  void OnDestroy() override;
  void OnClickEnter();

 private:
  void Refresh();
  void ShowPrize(int awardId);

  std::vector<engine::SpritePtr> bgs;  // behind a card, behind anything else
  engine::Ref<engine::Image> ImgAwardBg;
  engine::Ref<engine::Object> ImgAward, AwardNumObj, BattlePassRedPointTran;
  engine::Ref<engine::Text> TxtTitle;
  // One object for each step, in order; those below the task's step are active.
  std::vector<engine::Ref<engine::Object>> PrpgressObjs;
  // The card or the stone now under ImgAward, held by their common base so that one GiveBack
  // serves both.
  engine::Ref<RecycleAsset> icon_;

  DESCRIBE(UIMainUIAchieveTask, IUIView,
           FIELDS(bgs, ImgAwardBg, ImgAward, AwardNumObj, BattlePassRedPointTran, TxtTitle, PrpgressObjs),
           METHODS(OnClickEnter), EVENTS(Refresh, kChapterReached, Refresh, kChapterChanged))
};

}  // namespace Game
