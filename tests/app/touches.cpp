#include "tests/app/touches.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string_view>

#include "app/visitor.h"
#include "engine/core/world.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/touch_map.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {
namespace {

using engine::Object;
using engine::Vec2;

/// They lie there to keep touches away.
constexpr std::array<std::string_view, 2> kCovers{
    "Menu",     // the lobby's own hangs over its buttons while it is open
    "LockObj",  // over a career that is still closed
};

bool IsCover(const Object& object) {
  for (const Object* above = &object; above; above = above->Parent())
    if (std::ranges::count(kCovers, above->Name())) return true;
  const Vec2 size = glm::abs(Visitor::PlaceOf(object, {1, 1}) - Visitor::PlaceOf(object, {0, 0}));
  const Vec2 most = engine::ScreenSize() * 0.95f;
  return size.x > most.x && size.y > most.y;  // below a dialog that is part of its screen
}

/// Who gets a touch of this graphic: a button, also one that is off, a list, a place to drop something.
const Object* TakerOf(const Object* object) {
  const auto takes = [](const engine::Component* component) {
    return component->Traits() == engine::Component::kTakesPointer && component->Running();
  };
  while (object && std::ranges::none_of(object->Components(), takes)) object = object->Parent();
  return object;
}

const BaseLayer* LayerOf(const Object& object) {
  return object.GetAbove<BaseLayer>();
}

/// Names what hides a good part of it; a list may only run on below a bar.
void CheckTarget(const engine::TouchMap& touches, const Object& target, const std::string& where) {
  constexpr int kPoints = 7;  // in each direction
  int all = 0;
  std::map<const Object*, int> hidden;
  for (int i = 0; i < kPoints * kPoints; ++i) {
    const Vec2 share = (Vec2(i % kPoints, i / kPoints) + 0.5f) / static_cast<float>(kPoints);
    const auto hits = touches.All(Visitor::PlaceOf(target, share));
    const auto own = std::ranges::find_if(
        hits, [&](const engine::TouchMap::Hit& hit) { return TakerOf(&hit.graphic->Object()) == &target; });
    if (own == hits.end()) continue;
    ++all;
    if (std::any_of(hits.begin(), own, [](const auto& hit) { return IsCover(hit.graphic->Object()); }))
      continue;
    const Object& top = hits[0].graphic->Object();
    const Object* taker = TakerOf(&top);
    if (taker != &target && (!taker || target.IsChildOf(*taker)) && LayerOf(top) == LayerOf(target))
      ++hidden[&top];
  }
  const int most = target.Get<engine::ScrollView>() ? all / 15 : all / 5;
  for (const auto& [top, points] : hidden)
    EXPECT_LE(points, most) << where << ": " << top->Path() << " takes touches from " << target.Path();
}

/// Only paper may keep a tap from closing the dialog.
void CheckBeside(const engine::TouchMap& touches, const std::string& where) {
  const IntentPtr dialog = LayerManager::GetCurLayerIntent();
  if (!dialog || !dialog->CheckAction(Intent::ACTION_TOUCH_CLOSE)) return;
  constexpr int kColumns = 32, kRows = 18;
  std::set<const engine::Graphic*> veils;
  for (int i = 0; i < kColumns * kRows; ++i) {
    const Vec2 share = (Vec2(i % kColumns, i / kColumns) + 0.5f) / Vec2(kColumns, kRows);
    const engine::Graphic* top = touches.Top(share * engine::ScreenSize()).graphic;
    const BaseLayer* layer = top ? LayerOf(top->Object()) : nullptr;
    if (!layer || layer->GetIntent() != dialog || &layer->Object() == &top->Object()) continue;
    const Object* taker = TakerOf(&top->Object());
    if ((!taker || taker == &layer->Object()) && top->color.a < 1) veils.insert(top);
  }
  for (const engine::Graphic* veil : veils)
    ADD_FAILURE() << where << ": a tap on " << veil->Object().Path() << " doesn't close the dialog";
}

}  // namespace

void ExpectTouchesToArrive(const std::string& where) {
  const engine::TouchMap touches;
  for (const Object* root : engine::World::Get().Roots()) {
    if (!root->Active()) continue;
    for (const engine::PointerTarget* target : root->GetAllBelow<engine::PointerTarget>()) {
      const auto* widget = target->Object().Get<engine::Selectable>();
      if (target->Running() && (!widget || widget->interactable))
        CheckTarget(touches, target->Object(), where);
    }
  }
  CheckBeside(touches, where);
}

}  // namespace Game
