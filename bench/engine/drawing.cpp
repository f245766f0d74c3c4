/*
 * Measures one canvas in two ways: ScenePainter alone filling a draw list, and a whole step of a
 * world shown in an offscreen window. Both use Screen, whose two kinds of Drawable put a sprite or
 * a text into the list when Draw is called. The scene is painted before AllocationCount and
 * Reference are made, and the loop follows them directly, because both measure from their creation
 * to the end of the function.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <cstring>

#include "bench/engine/allocations.h"
#include "bench/reference.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/graphics/renderer.h"
#include "engine/text/text_layout.h"
#include "engine/window/window.h"

// A screen of 500 pictures and 300 short texts. References: copying as many vertices as the frame has, and
// drawing the same triangles again from the buffers that are already there.

namespace {

using namespace engine;

class Picture : public Drawable {
 public:
  SpritePtr sprite;
  void Draw(DrawList& out) override { out.Sprite(Object().LocalRect(), *sprite, color, material); }
};

class Label : public Drawable {
 public:
  std::string text;
  void Draw(DrawList& out) override {
    layout_.Set(text, {.size = 20, .anchor = TextAnchor::MiddleCenter}, Object().LocalRect());
    layout_.Draw(out, {.color = color});
  }

 private:
  TextLayout layout_;
};

struct Screen {
  World world;
  Screen() {
    Object& root = Object::Create("Canvas");
    root.Add<Canvas>();
    std::vector<SpritePtr> sprites;
    for (int i = 0; i < 60; ++i)
      sprites.push_back(MakeSprite("picture", 48, 48, std::vector<uint8_t>(size_t{4} * 48 * 48, 255)));
    for (int i = 0; i < 800; ++i) {
      Object& object = Object::Create("Thing", &root);
      object.MakeRect();
      object.SetSize({48, 24});
      // Thirty objects to a row: i = 799 is column 19 of row 26 and lands at (200, 336).
      object.SetAnchoredPosition({(i % 30) * 50 - 750, (i / 30) * 26 - 340});
      // Five of every eight objects are pictures and three are labels; 100 such groups make up the
      // 800.
      if (i % 8 < 5)
        object.Add<Picture>().sprite = sprites[i % sprites.size()];
      else
        object.Add<Label>().text = i % 2 ? "12/20" : "排位赛";
    }
  }
};

void FrameWithoutDevice(benchmark::State& state) {
  Screen screen;
  ScenePainter painter;
  DrawList list;
  std::vector<Pass> passes;
  // Painted once ahead of the loop, because the number of vertices in the list sizes the copy for
  // the reference.
  painter.Paint(screen.world, list, passes);
  std::vector<Vertex> copy(list.vertices.size());
  const AllocationCount count(state);
  const Reference reference(state, [&] {
    std::memcpy(copy.data(), list.vertices.data(), copy.size() * sizeof(Vertex));
    benchmark::DoNotOptimize(copy.data());
    benchmark::ClobberMemory();
  });
  for (auto _ : state) painter.Paint(screen.world, list, passes);
  state.counters["vertices"] = static_cast<double>(list.vertices.size());
}
BENCHMARK(FrameWithoutDevice)->Unit(benchmark::kMicrosecond);

void DrawnFrame(benchmark::State& state) {
  // Declared before the screen and so destroyed after it: the window outlives the world it shows.
  const auto window = Window::Open({.face = Window::Face::Offscreen});
  if (!window) return state.SkipWithError("no graphics");
  Screen screen;
  window->Show(screen.world);
  // LastFrame below needs a frame that has been drawn; its index count sets the size of the
  // reference's draw call.
  for (int i = 0; i < 3; ++i) screen.world.Step(0.016f);
  const auto indices = static_cast<GLsizei>(Renderer::Get()->LastFrame().indices);
  const AllocationCount count(state);
  const Reference reference(state, [&] {
    glClear(GL_COLOR_BUFFER_BIT);
    // Relies on the program and buffers that the last frame left bound; the null pointer means
    // offset 0 in the index buffer.
    glDrawElements(GL_TRIANGLES, indices, GL_UNSIGNED_INT, nullptr);
    glFinish();
  });
  for (auto _ : state) {
    screen.world.Step(0.016f);
    // Waits until the device is done, or the loop would time little more than handing over
    // commands.
    glFinish();
  }
  state.counters["draw_calls"] = static_cast<double>(Renderer::Get()->LastFrame().draw_calls);
}
// CPU time would leave out waiting for the device, so real time is taken.
BENCHMARK(DrawnFrame)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
