#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine {

class Renderer;
class World;

/// Where the game is shown and the player's input comes from. One per program; main thread only.
///
///   auto window = Window::Open({.face = Window::Face::Screen});
///   window->Show(world);
///   while (window->Pump()) {
///     world.Step(seconds);
///     window->Present();
///   }
class Window : public Tracked {
 public:
  enum class Face {
    Screen,     // a window, or the whole screen of a phone
    Offscreen,  // draws without a display or graphics card: pictures of screens
    None        // draws nothing: logic tests
  };
  struct Settings {
    std::string title = "Wendmark";
    int width = 0, height = 0;  // 0: as suits the display
    Face face = Face::Screen;
  };
  /// Null when the device gives us no window or nothing to draw with (logged).
  static std::unique_ptr<Window> Open(const Settings& settings);
  ~Window();

  /// Draws this world at the end of each of its frames.
  void Show(World& world);
  /// Hands what the player did to `Input`, and pauses and focus to the world. False once the game is to end.
  bool Pump();
  /// Brings the drawn frame to the screen and keeps the wanted pace.
  void Present();

  /// Between the whole screen and a window of its own; F11 and Alt with Enter do it, too.
  void SwitchFullScreen();
  /// Another size of the window, for pictures and tests; `ScreenSize` follows at once.
  void Resize(int width, int height);

  struct Device;

 private:
  Window();
  std::unique_ptr<Device> device_;
  std::unique_ptr<Renderer> renderer_;
};

/// The display's size in pixels.
Vec2 DisplaySize();
/// Draws at this size instead of the window's own; less work for a weak device. (0, 0): the window's own.
void SetResolution(Vec2 pixels);

/// The loop ends with this frame.
void LeaveGame();

/// How often frames are shown.
struct FramePace {
  int vsync = 1;      // frames of the display for one of ours; 0: don't wait for it
  int rate = 60;      // frames a second at most; 0 or less: as many as the display
  bool draws = true;  // off: the game goes on unseen
};
FramePace& Pace();

}  // namespace engine
