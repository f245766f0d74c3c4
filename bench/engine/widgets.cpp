/*
 * Measures user interface objects being made, destroyed and stepped. One benchmark makes a list of
 * 33 rows from a parsed template and compares it with MakeByHand, which builds the rows by direct
 * calls; the other steps a world that holds ten such lists. In both the World is declared first,
 * then MakeCanvas creates the parent under which the rows are made.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "bench/engine/allocations.h"
#include "bench/reference.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "engine/window/input.h"

namespace {

using namespace engine;

Object& MakeCanvas() {
  SetScreenSize({1560, 720});
  Object& canvas = Object::Create("Canvas");
  canvas.MakeRect();
  canvas.Add<Canvas>([](Canvas& made) { made.mode = Canvas::Mode::Overlay; });
  return canvas;
}

/// Rows of a list: a sheet with a picture, two texts and a button with a label; 6 objects each.
TemplatePtr RowsTemplate(int rows) {
  return Template::Parse("<template><repeat count=\"" + std::to_string(rows) + R"(" step="0 70">
      <Image name="Row" rect="0 0 700 64" color="#ecd9b2">
        <Image name="Avatar" rect="8 7 50 50"/>
        <Text name="Name" rect="70 5 240 28" font_size="22" bold="1" text="Maren Holt"/>
        <Text name="Words" rect="70 31 340 26" font_size="19" text="Ten wins in a row!" tags="0"/>
        <Button name="Give" rect="560 8 130 48" sink="4" Image.color="#ffc64f">
          <Text name="Label" stretch="8 2 8 2" font_size="22" align="center" text="Give"/></Button>
      </Image></repeat></template>)",
                         "Rows");
}

// Anchors the object to its parent's upper left corner, with y negative downwards, and places it
// by its centre. The template's rect "8 7 50 50" therefore becomes the place {33, -32}: 8 + 25 and
// -(7 + 25).
Object& AddRect(std::string_view name, Object& parent, Vec2 place, Vec2 size) {
  Object& object = Object::Create(name, &parent);
  object.MakeRect();
  object.SetAnchors({0, 1}, {0, 1});
  object.SetSizeDelta(size);
  object.SetAnchoredPosition(place);
  return object;
}

void AddText(Object& object, float size, const char* words) {
  Text& text = object.Add<Text>();
  text.font_size = size;
  text.text = words;
}

// Has to match RowsTemplate(33) in number, places and components, or the reference would do
// different work. It makes 1 + 33 * 6 = 199 objects.
Object& MakeByHand(Object& canvas) {
  Object& root = AddRect("Rows", canvas, {0, 0}, {1560, 720});
  for (int i = 0; i < 33; ++i) {
    // Rows are 64 high and 70 apart, as in the template: the centre of row 2 is at -32 - 140 =
    // -172.
    Object& row = AddRect("Row", root, {350, -32.f - 70.f * static_cast<float>(i)}, {700, 64});
    row.Add<Image>().color = {0.93f, 0.85f, 0.7f, 1};
    AddRect("Avatar", row, {33, -32}, {50, 50}).Add<Image>();
    AddText(AddRect("Name", row, {190, -19}, {240, 28}), 22, "Maren Holt");
    AddText(AddRect("Words", row, {240, -44}, {340, 26}), 19, "Ten wins in a row!");
    Object& button = AddRect("Give", row, {625, -32}, {130, 48});
    button.Add<Button>().sink = 4;
    button.Add<Image>();
    // The template's margins of 8 2 8 2 inside 130 by 48 leave 114 by 44, centred at {65, -24}.
    AddText(AddRect("Label", button, {65, -24}, {114, 44}), 22, "Give");
  }
  return root;
}

/// A template made and destroyed. Reference: the same objects in plain code.
void BM_TemplateOf200Objects(benchmark::State& state) {
  World world;
  Object& canvas = MakeCanvas();
  const TemplatePtr rows = RowsTemplate(33);
  // Both the loop and the reference end with this, so the cost of destroying and of the step is in
  // both times.
  const auto destroy = [&](Object& made) {
    made.DestroyNow();
    world.Step(0.016f);  // frees their memory
  };
  // One trial list gives the number of objects; it is destroyed before the reference and the loop
  // make their own.
  const size_t before = world.LiveObjects();
  Object* first = rows->Make(&canvas);
  state.counters["objects"] = static_cast<double>(world.LiveObjects() - before);
  destroy(*first);
  const Reference reference(state, [&] { destroy(MakeByHand(canvas)); });
  for (auto _ : state) destroy(*rows->Make(&canvas));
}
BENCHMARK(BM_TemplateOf200Objects)->Unit(benchmark::kMicrosecond);

/// One frame without drawing: 2,000 objects with 330 buttons, layouts that have nothing to do, and a mouse.
void BM_FrameOf2000Objects(benchmark::State& state) {
  World world;
  Object& canvas = MakeCanvas();
  for (int i = 0; i < 10; ++i) {
    Object* rows = RowsTemplate(33)->Make(&canvas);
    rows->Add<VerticalLayout>().spacing = 6;
  }
  // The middle of the 1560 by 720 screen that MakeCanvas sets.
  Input::Get().Move({780, 360});
  // Keeps the first frame of the new objects out of the loop and the allocation count.
  world.Step(0.016f);
  state.counters["objects"] = static_cast<double>(world.LiveObjects());
  const AllocationCount count(state);
  for (auto _ : state) world.Step(0.016f);
}
BENCHMARK(BM_FrameOf2000Objects)->Unit(benchmark::kMicrosecond);

}  // namespace
