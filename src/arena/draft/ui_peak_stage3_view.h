#pragma once

#include <vector>

#include "arena/draft/ui_peak_timer.h"
#include "arena/peak_controller.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "foundation/recycle_asset.h"
#include "model/cards/collecting_items.h"
#include "model/cards/lineup_events.h"
#include "ui/tiles/team_lineup_drag_action.h"

namespace Game {

/// The second half of a draft: the player puts the heroes that he has picked into their places, hands out the
/// equipment, and says that he is ready.
class UIPeakStage3View : public RecycleAsset {
 public:
  void Start() override;
  void OnDestroy() override;

  void OnClickOK();

 private:
  void ShowLineup();
  void ColorEquipment();
  void ShowTimer(bool isMy);
  void ShowReady(int userId);
  void ShowTalentDialog(int heroID);
  void OnUseTalent(const CollectingItemPtr& item);
  void Send(PeakController::LineUp what);

  void OnRsp1481(int userId);
  void OnRsp1482(int userId, int heroId, int talentId);
  void OnCardsMoved();

  engine::Ref<engine::CanvasGroup> TimerCanvasGrp;
  engine::Ref<engine::Text> TextTimerTitle;
  engine::Color DefaultColor, CustomColor;
  engine::Ref<UIPeakTimerogerss> PeakTimerogerss;
  engine::Ref<engine::Object> TranReadyLeft, TranReadyRight;
  engine::Ref<engine::Object> PanelSelectCard;  // over the lineup once he is ready
  engine::Ref<engine::Object> HowTo;            // until then
  engine::Ref<engine::Object> DragLayer;
  std::vector<engine::Ref<engine::Object>> tips;
  std::vector<engine::Ref<TeamLineupDragAction>> BoxHeros, BoxEquips, BoxItems;
  engine::Ref<engine::Button> BtnOk;

  TeamLineupModel::Lineup _teamLineup;

  DESCRIBE(UIPeakStage3View, RecycleAsset,
           FIELDS(TimerCanvasGrp, TextTimerTitle, DefaultColor, CustomColor, PeakTimerogerss, TranReadyLeft,
                  TranReadyRight, PanelSelectCard, HowTo, DragLayer, tips, BoxHeros, BoxEquips, BoxItems,
                  BtnOk),
           METHODS(OnClickOK),
           EVENTS(OnRsp1481, PeakController::ProtRsp1481, OnRsp1482, PeakController::ProtRsp1482,
                  OnCardsMoved, kLineupCardsMoved))
};

}  // namespace Game
