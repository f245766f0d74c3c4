/*
 * Plays a new player's first session through the visitor's taps and reports the sights on the way.
 * Learn alternates between GoOn, which taps through whatever stands between two acts, and a
 * BattleVisitor, which plays the act, until the lobby's start button is there. Arrive then closes
 * the layers that greet the player in the lobby.
 */
#include "app/newcomer.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"

namespace Game {

void Newcomer::Learn() {
  const auto is_home = [] { return Visitor::Find("StartBtn") != nullptr; };
  const auto plays = [] {  // the last act's stage may still stand
    const PVP::SceneState state = PVP::Stage::Scene().GetState();
    return !Battle().battleResult.HasResult &&
           (state == PVP::SceneState::PostMsg || state == PVP::SceneState::FightShow);
  };
  while (!visitor_.Lost()) {
    GoOn("the next act", [&] { return is_home() || plays(); });
    if (is_home()) break;
    // Read before the act is played, so that the picture is named after this act whatever the
    // level is afterwards.
    const int act = Singleton<TutorialModel>::Ref().CurTutorialLevel();
    BattleVisitor(visitor_, sight_).Play();
    GoOn("the result", [] { return Visitor::Find("BowBtn") || Visitor::Find("LeaveBtn"); });
    visitor_.Watch(1.5f);
    sight_(fmt::format("act_{}_over", act));
  }
}

void Newcomer::Arrive() {
  struct Greeting {
    const LayerType& layer;
    const char *sight, *exit;
  };
  // The hero must stay first: has_welcome is found by comparing with the start of this array.
  static const Greeting kGreetings[] = {{LayerType::UI_Hero_Activating_Prefab, "new_hero", "CloseBtn"},
                                        {LayerType::UI_Equip_Activating_Prefab, "new_equipment", "CloseBtn"},
                                        {LayerType::UI_ItemList_Prefab, "awards", "ConfirmBtn"},
                                        {LayerType::Ux_Main_NoticeLayer_Prefab, "notices", "CloseBtn"}};
  const auto find_open = [] {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return std::ranges::find_if(
        kGreetings, [&](const Greeting& greeting) { return top && top->LayerType.SameName(greeting.layer); });
  };
  constexpr float kLook = 2, kBetween = 3;  // nobody taps the moment away
  bool has_welcome = false;
  while (!visitor_.Lost()) {
    // Until the hero has been shown, the next greeting may take up to the limit of 60. After that
    // a short pause without a new one ends the visit.
    if (has_welcome)
      visitor_.Watch(kBetween);
    else
      visitor_.WaitUntil("his welcome", [&] { return find_open() != std::end(kGreetings); }, 60);
    const Greeting* open = find_open();
    if (open == std::end(kGreetings)) return;
    visitor_.Watch(kLook);
    has_welcome |= open == kGreetings;  // the hero is the first of it
    sight_(open->sight);
    // The layer may have closed during the look. Then nothing is tapped, and the next round looks
    // again.
    if (const engine::Object* layer = Visitor::Find(open->layer.Name()))
      if (const engine::Object* exit = layer->FindBelow(open->exit)) visitor_.TapAt(Visitor::PlaceOf(*exit));
  }
}

void Newcomer::GoOn(std::string_view until, const std::function<bool()>& is_there) {
  bool has_named_himself = false;
  visitor_.WaitUntil(
      until,
      [&] {
        // Asked before any tap: Learn waits for "BowBtn" or "LeaveBtn" as the result, and both are
        // also ways on. The button must still stand for the picture, and the next GoOn taps it.
        if (is_there()) return true;
        // If the dice is still there after "ConfirmButton" was tapped, a new name is rolled, and
        // the next call confirms that one.
        if (const engine::Object* dice = Visitor::Find("RandomButton"); dice && has_named_himself) {
          has_named_himself = false;  // in vain: somebody else has that name
          visitor_.TapAt(Visitor::PlaceOf(*dice));
          return false;
        }
        // The order is the precedence, with one tap per call. "ConfirmButton" stands before
        // "RandomButton", so a name is confirmed before another is rolled.
        for (const char* way : {"BowBtn", "LeaveBtn", "ClickeToContinue", "ConfirmButton", "RandomButton",
                                "Options", "NextEffect", "JumpButton", "StartButton", "ContinueButton"})
          if (const engine::Object* button = Visitor::Find(way)) {
            sight_(std::string("way_") + way);
            visitor_.TapAt(Visitor::PlaceOf(*button));
            has_named_himself = way == std::string_view("ConfirmButton");
            break;
          }
        return false;
      },
      60);
}

}  // namespace Game
