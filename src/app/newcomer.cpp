#include "app/newcomer.h"

#include <fmt/format.h>

#include "battle/core/stage.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/stack/layer_type.h"

namespace Game {

void Newcomer::Learn() {
  const auto is_home = [] { return Visitor::Find("StartBtn") != nullptr; };
  const auto plays = [] {
    return PVP::Stage::Scene().GetState() == PVP::SceneState::PostMsg ||
           PVP::Stage::Scene().GetState() == PVP::SceneState::FightShow;
  };
  while (!visitor_.Lost()) {
    GoOn("the next act", [&] { return is_home() || plays(); });
    if (is_home()) break;
    const int act = Singleton<TutorialModel>::Ref().CurTutorialLevel();
    BattleVisitor(visitor_, sight_).Play();
    GoOn("the result", [] { return Visitor::Find("BowBtn") || Visitor::Find("LeaveBtn"); });
    visitor_.Watch(1.5f);
    sight_(fmt::format("act_{}_over", act));
  }
  if (Singleton<TutorialModel>::Ref().Awards) visitor_.Tap("ConfirmBtn");  // the last prize
  visitor_.WaitFor(LayerType::UI_Tutorial_Prefab.Name());
  visitor_.Watch(1);
  sight_("owl_in_the_lobby");
}

void Newcomer::GoOn(std::string_view until, const std::function<bool()>& is_there) {
  visitor_.WaitUntil(
      until,
      [&] {
        if (is_there()) return true;
        for (const char* way : {"BowBtn", "LeaveBtn", "ClickeToContinue", "ConfirmButton", "RandomButton",
                                "Options", "NextEffect", "JumpButton", "StartButton", "ContinueButton"})
          if (const engine::Object* button = Visitor::Find(way)) {
            sight_(std::string("way_") + way);
            visitor_.TapAt(Visitor::PlaceOf(*button));
            break;
          }
        return false;
      },
      60);
}

}  // namespace Game
