/*
 * Opens offscreen windows, pushes SDL events into the queue and checks what reaches the game.
 * Pumping the window turns the events into input and pauses, and a step of the world then makes
 * the input visible to the game, so the tests keep that order. The cases cover the shape of the
 * picture, touches, pauses, a mouse that leaves and drawing while minimized.
 */
#include "engine/window/window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/window/input.h"

namespace {

using namespace engine;

struct ShapeCase {
  const char* name;
  int width, height;
  Vec2 screen;   // that the game sees
  Vec2 pointer;  // where a click in the window's middle, a quarter from the top, arrives
};

class WindowShape : public testing::TestWithParam<ShapeCase> {
 protected:
  // Opening a window changes the global screen size, so the size that other tests count on is put
  // back.
  ~WindowShape() override { SetScreenSize({1560, 720}); }
};

TEST_P(WindowShape, KeepsTheGameWhole) {
  World world;
  Input::Get().Reset();
  const auto window =
      Window::Open({.width = GetParam().width, .height = GetParam().height, .face = Window::Face::Offscreen});
  ASSERT_TRUE(window);
  EXPECT_EQ(ScreenSize(), GetParam().screen);

  SDL_Event click{};
  click.type = SDL_MOUSEBUTTONDOWN;
  click.button.button = SDL_BUTTON_LEFT;
  // SDL counts whole pixels from the upper left corner of the window, bars included.
  click.button.x = GetParam().width / 2;
  click.button.y = GetParam().height / 4;
  SDL_PushEvent(&click);
  EXPECT_TRUE(window->Pump());
  world.Step(0.016f);
  EXPECT_TRUE(Input::Get().PointerPressed());
  // Whole pixels cost some accuracy: 1170 / 4 is cut to 292, which arrives at 878 where 877 is
  // expected.
  EXPECT_LT(glm::length(Input::Get().PointerPosition() - GetParam().pointer), 1.5f);
}

// The game takes the whole window up to a certain shape, and bars fill the rest. At 2000 x 720 the
// picture is 1728 wide with bars of 136 at each side, so a click at 1000 arrives at 864. At 1000 x
// 1000 it is 800 high with bars of 100, so a click 250 from the top is 150 into the picture and
// arrives at 800 - 150 = 650.
INSTANTIATE_TEST_SUITE_P(Windows, WindowShape,
                         testing::Values(ShapeCase{"AsDesigned", 1560, 720, {1560, 720}, {780, 540}},
                                         ShapeCase{"Wider", 1700, 720, {1700, 720}, {850, 540}},
                                         ShapeCase{"BarsAtTheSides", 2000, 720, {1728, 720}, {864, 540}},
                                         ShapeCase{"Taller", 1560, 1170, {1560, 1170}, {780, 877}},
                                         ShapeCase{"BarsAboveAndBelow", 1000, 1000, {1000, 800}, {500, 650}}),
                         [](const auto& row) { return std::string(row.param.name); });

/// Notes what it is told.
class Listener : public Component {
 public:
  std::vector<std::string> heard;
  void OnApplicationPause(bool paused) override { heard.push_back(paused ? "pause" : "go on"); }
};

TEST(Window, PausesComeInPairsAndFingersKeepTheirNumbers) {
  World world;
  Input::Get().Reset();
  const auto window = Window::Open({.face = Window::Face::Offscreen});
  ASSERT_TRUE(window);
  Listener& listener = Object::Create("Listener").Add<Listener>();
  // Starts with a restore that no pause came before and repeats both events. Only real changes may
  // be told, so the five events give one pause and one return.
  for (const int what : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_MINIMIZED,
                         SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_RESTORED}) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(what);
    SDL_PushEvent(&event);
  }
  const auto touch = [](Uint32 what, SDL_FingerID finger) {
    SDL_Event event{};
    event.type = what;
    event.tfinger.fingerId = finger;
    SDL_PushEvent(&event);
  };
  // SDL may use any number for a finger, 0 included. Fingers get the lowest free pointer from 1
  // on: 70 becomes 1 and 0 becomes 2, and once 70 lifts, 12 takes over the 1.
  touch(SDL_FINGERDOWN, 70);
  touch(SDL_FINGERDOWN, 0);
  touch(SDL_FINGERUP, 70);
  touch(SDL_FINGERMOTION, 0);
  touch(SDL_FINGERDOWN, 12);
  window->Pump();
  world.Step(0.016f);
  EXPECT_EQ(listener.heard, (std::vector<std::string>{"pause", "go on"}));
  std::vector<int> pointers;
  for (const InputEvent& event : Input::Get().Events()) pointers.push_back(event.pointer);
  EXPECT_EQ(pointers, (std::vector<int>{1, 2, 1, 2, 1}));

  // A call comes in: two fingers are still down, and their end is never told.
  SDL_Event lost{};
  lost.type = SDL_WINDOWEVENT;
  lost.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  SDL_PushEvent(&lost);
  // The lost focus cancels pointers 1 and 2 and frees their numbers, so this new finger starts at
  // 1 again.
  touch(SDL_FINGERDOWN, 5);
  window->Pump();
  world.Step(0.016f);
  std::string heard;
  for (const InputEvent& event : Input::Get().Events())
    heard += (event.kind == InputEvent::Kind::Cancel ? "-" : "+") + std::to_string(event.pointer);
  EXPECT_EQ(heard, "-1-2+1");

  // The next pump returns false, which tells the caller to end its loop.
  LeaveGame();
  EXPECT_FALSE(window->Pump());
}

TEST(Window, AMouseThatHasLeftItPointsAtNothing) {
  World world;
  const auto window = Window::Open({.face = Window::Face::Offscreen});
  ASSERT_TRUE(window);
  // Puts the pointer in the middle of the screen first, so that being outside afterwards can only
  // come from the leave event.
  Input::Get().Move({780, 360});
  SDL_Event left{};
  left.type = SDL_WINDOWEVENT;
  left.window.event = SDL_WINDOWEVENT_LEAVE;
  SDL_PushEvent(&left);
  window->Pump();
  world.Step(0.016f);
  EXPECT_FALSE(Rect({0, 0}, ScreenSize()).Contains(Input::Get().PointerPosition()));
}

/// Counts how often it is drawn.
class Sight : public Drawable {
 public:
  // Counted apart, because a minimized window stops the drawing but not the updates.
  int drawn = 0, updated = 0;
  void Draw(DrawList&) override { ++drawn; }
  void Update() override { ++updated; }
  DESCRIBE(Sight, Drawable)
};
DESCRIBED(Sight)

TEST(Window, DrawsNothingWhileItIsMinimizedAndTheGameGoesOn) {
  World world;
  const auto window = Window::Open({.face = Window::Face::Offscreen});
  ASSERT_TRUE(window);
  window->Show(world);
  Object& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  Sight& sight = Object::Create("Sight", &canvas).Add<Sight>();
  // Runs one frame after the given window event and returns the total number of draws so far, not
  // those of this frame.
  const auto frame_after = [&](SDL_WindowEventID what) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(what);
    SDL_PushEvent(&event);
    window->Pump();
    world.Step(0.016f);
    return sight.drawn;
  };
  EXPECT_EQ(frame_after(SDL_WINDOWEVENT_SHOWN), 1);
  EXPECT_EQ(frame_after(SDL_WINDOWEVENT_MINIMIZED), 1);
  EXPECT_EQ(frame_after(SDL_WINDOWEVENT_RESTORED), 2);
  // One update for each of the three frames, while the minimized one left the count of draws at 1.
  EXPECT_EQ(sight.updated, 3);
}

}  // namespace
