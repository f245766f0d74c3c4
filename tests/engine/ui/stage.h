#pragma once

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/window/input.h"

/// A canvas of 1560 x 720 on a screen of that size, and a player who touches it.
class Stage : public testing::Test {
 protected:
  Stage() {
    engine::SetScreenSize({1560, 720});
    engine::Input::Get().Reset();
    canvas = &engine::Object::Create("Canvas");
    canvas->MakeRect();
    canvas->Add<engine::Canvas>([](engine::Canvas& made) { made.mode = engine::Canvas::Mode::Overlay; });
  }
  ~Stage() override { engine::Input::Get().Reset(); }

  /// The objects of this template text, below the canvas.
  engine::Object& Make(std::string_view inside) {
    const auto made = engine::Template::Parse("<template>" + std::string(inside) + "</template>", "Screen");
    return *made->Make(canvas);
  }
  void Step(int frames = 1, float seconds = 1 / 60.f) {
    for (int i = 0; i < frames; ++i) world.Step(seconds);
  }
  engine::Input& input = engine::Input::Get();

  engine::World world;
  engine::Object* canvas = nullptr;
};
