#include "app/newcomer.h"

#include <fmt/format.h>

#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "foundation/singleton.h"
#include "model/tutorial_model.h"

namespace Game {

void Newcomer::Learn() {
  for (int act = 1; act <= TutorialModel::Level4 && !visitor_.Lost(); ++act) PlayAct(act);
  GoOn("the lobby", [] { return Visitor::Find("StartBtn") != nullptr; });
  visitor_.Tap("ConfirmBtn");  // the last prize
}

void Newcomer::PlayAct(int act) {
  GoOn(fmt::format("act {}", act), [] {
    return PVP::Stage::Scene().GetState() == PVP::SceneState::PostMsg ||
           PVP::Stage::Scene().GetState() == PVP::SceneState::FightShow;
  });
  BattleVisitor(visitor_, sight_).Play();
  GoOn("the result", [] { return Visitor::Find("BowBtn") || Visitor::Find("LeaveBtn"); });
  visitor_.Watch(1.5f);
  sight_(fmt::format("act_{}_won", act));
}

void Newcomer::GoOn(std::string_view until, const std::function<bool()>& is_there) {
  visitor_.WaitUntil(until, [&] {
    if (is_there()) return true;
    for (const char* way : {"BowBtn", "LeaveBtn", "ClickeToContinue", "ConfirmButton", "Options", "NextEffect", "JumpButton"})
      if (const engine::Object* button = Visitor::Find(way)) {
        sight_(std::string("way_") + way);
        visitor_.TapAt(Visitor::PlaceOf(*button));
        break;
      }
    return false;
  }, 60);
}

}  // namespace Game
