/*
 * Finds the badge below an object or creates it, then passes it the type and the number. A new one
 * is made only for a number other than 0.
 */
#include "lobby/red_point_controller.h"

#include "engine/core/log.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

void RedPointController::CreateRedPoint(engine::Object* redPointTran, RedPointType ty, int redPointNum,
                                        engine::Object* effect) {
  CommonRedPoint* badge = redPointTran ? redPointTran->GetBelow<CommonRedPoint>(true) : nullptr;
  // This also lets a null object with number 0 pass silently; with another number it ends in the
  // log below.
  if (!badge && redPointNum == 0) return;  // nothing to hide
  if (!badge && redPointTran) {
    badge = UxShareManager::CreateShareUI<CommonRedPoint>(UxShareManager::RedPointUI, redPointTran);
    if (badge) badge->SetEffectObj(effect);
  }
  if (badge)
    badge->ShowRedPoint(ty, redPointNum);
  else
    engine::LogError("CreateRedPoint  is null,name: {}, error log: no badge",
                     redPointTran ? redPointTran->Name() : "");
}

}  // namespace Game
