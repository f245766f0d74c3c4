/*
 * Opens an SDL window with an OpenGL ES context, or runs without either, and joins it to the game.
 * Pump reads the SDL events: pointers and keys go to Input, pauses and focus to the World, if one
 * exists. Show adds a drawing step to the world's frames, and Present brings the result to the
 * window and waits for the pace. Fit ties the sizes together and must run after a change of window
 * or resolution, since ToScreen and Present rely on its results.
 */
#include "engine/window/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/renderer.h"
#include "engine/window/input.h"

namespace engine {
namespace {

// Narrower windows get bars above and below, wider ones at the sides; between them the screens adapt.
constexpr float kNarrowest = 1.25f, kWidest = 2.4f;
constexpr float kFirstWindow = 0.9f;  // of the display
constexpr int kUnseenRate = 60;       // frames a second where no display sets the pace

Vec2 g_resolution{0};
Vec2 g_display{1560, 720};
FramePace g_pace;
bool g_leaving = false;

/// The largest size within this one whose shape the screens can adapt to.
Vec2 InShape(Vec2 size) {
  // A square of 1000 by 1000 is too narrow, so 1.25 holds and gives 1000 by 800; 3000 by 1000 is
  // too wide and gives 2400 by 1000.
  const float aspect = std::clamp(size.x / size.y, kNarrowest, kWidest);
  return {std::min(size.x, size.y * aspect), std::min(size.y, size.x / aspect)};
}

bool SwitchesFullScreen(const SDL_Keysym& key) {
  return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT);
}

Key KeyOf(const SDL_Keysym& key) {
  // Other keys with Ctrl or the command key fall through to the second switch, so Ctrl with Left
  // is still Left.
  if (key.mod & (KMOD_CTRL | KMOD_GUI)) {
    switch (key.sym) {
      case SDLK_a:
        return Key::SelectAll;
      case SDLK_c:
        return Key::Copy;
      case SDLK_x:
        return Key::Cut;
      case SDLK_v:
        return Key::Paste;
      default:
        break;
    }
  }
  switch (key.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_RETURN:
      return Key::Enter;
    case SDLK_KP_ENTER:
      return Key::KeypadEnter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_TAB:
      return Key::Tab;
    default:
      return Key::None;
  }
}

}  // namespace

struct Window::Device {
  static Device* g_device;  // the open one

  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  bool visible = false;
  // On a display of high density, size and pixels differ; ToScreen and the caret's place convert
  // between them.
  Vec2 size{1};    // in the units of its events
  Vec2 pixels{1};  // of its drawing area
  Rect part;       // that the game fills, in pixels from the lower left corner
  // Differs from the default pace of 1, so that the first Present sets the swap interval.
  int vsync = -1;
  uint64_t next_frame = 0;
  bool takes_text = false;
  Rect caret;
  bool paused = false;
  // Holds SDL's id plus one, which leaves 0 free to mean an empty place.
  std::array<SDL_FingerID, 10> fingers{};  // that are down, each at its number; 0 for none

  void Fit();
  void SwitchFullScreen();
  void Interrupt();
  void Pause(bool now);
  int NumberOf(SDL_FingerID finger, bool goes_up);
  Vec2 ToScreen(Vec2 point) const;  // from the window's own units
  void Read(const SDL_Event& event);

  Device();
  ~Device() {
    g_device = nullptr;
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
  }
};

Window::Device* Window::Device::g_device = nullptr;

Window::Device::Device() {
  g_device = this;
  // A new window starts a new loop, whatever ended the one before.
  g_leaving = false;
}

Window::Window() : device_(std::make_unique<Device>()) {}

std::unique_ptr<Window> Window::Open(const Settings& settings) {
  std::unique_ptr<Window> opened(new Window);
  Device& device = *opened->device_;
  const bool sized = settings.width > 0 && settings.height > 0;
  device.size = device.pixels = sized ? Vec2(settings.width, settings.height) : Vec2(1560, 720);
  // No SDL call is made here. With neither window nor renderer, Show and Present return at once
  // and Pump only reports whether the game is to end.
  if (settings.face == Face::None) {
    device.Fit();
    return opened;
  }
  device.visible = settings.face == Face::Screen;
  // Must come before SDL_InitSubSystem, which chooses the driver.
  if (!device.visible) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // Otherwise SDL would also report each finger as a mouse, and one touch would arrive as two
  // pointers.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    LogError("There is no display: {}", SDL_GetError());
    return nullptr;
  }
  // Where no display answers, the library falls back to drawing where nobody sees it.
  if (device.visible && !SDL_getenv("SDL_VIDEODRIVER") &&
      std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    LogError("There is no display that the game can be shown on");
    // The destructor closes the video system only if there was a window, so this way out does it
    // itself.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  // Without a given size, a usable area of 1920 by 1080 leads to a window of about 1728 by 972.
  if (SDL_Rect room; !sized && device.visible && SDL_GetDisplayUsableBounds(0, &room) == 0) {
    const Vec2 most = glm::max(Vec2(room.w, room.h) * kFirstWindow, Vec2(1));
    device.size = glm::floor(InShape(most));
  }
  // SDL reads these attributes when it creates the window and context, so they have to be set
  // before.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  device.window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                   static_cast<int>(device.size.x), static_cast<int>(device.size.y),
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (device.window) device.context = SDL_GL_CreateContext(device.window);
  // Covers a failed window, too, since the context is then never asked for.
  if (!device.context) {
    LogError("The window cannot be opened: {}", SDL_GetError());
    return nullptr;
  }
  SDL_DisableScreenSaver();
  SDL_DisplayMode mode;
  const bool known = device.visible && SDL_GetDesktopDisplayMode(0, &mode) == 0;
  g_display = known ? Vec2(mode.w, mode.h) : device.pixels;
  device.Fit();
  // Comes after the context, which SDL has made current by now, and after Fit has set the screen
  // size.
  opened->renderer_ = Renderer::Create();
  if (!opened->renderer_) return nullptr;
  return opened;
}

Window::~Window() {
  const bool had_window = device_->window;
  // The renderer goes while its context still exists; the device then takes context and window
  // with it, and the video system closes last.
  renderer_ = nullptr;
  device_ = nullptr;
  if (had_window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Device::Fit() {
  // An unseen window keeps the size that Open or Resize gave it.
  if (visible) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    size = glm::max(Vec2(width, height), Vec2(1));
    SDL_GL_GetDrawableSize(window, &width, &height);
    pixels = glm::max(Vec2(width, height), Vec2(1));
  }
  part.size = glm::round(InShape(pixels));
  // Centres the part, which leaves equal bars: of 1000 by 1000 pixels the game fills 1000 by 800,
  // beginning at (0, 100).
  part.min = glm::floor((pixels - part.size) / 2.0f);
  SetScreenSize(part.size);
  if (g_resolution.y <= 0) return;
  // A wanted resolution gives the size of a unit; the shape stays that of the window. What is meant to be the
  // window's own size must not be a pixel off, which would blur every text.
  const Vec2 wide(std::max(g_resolution.x, g_resolution.y), std::min(g_resolution.x, g_resolution.y));
  // The tighter side decides. A wish of 1280 by 720 gives 1280 / 1560, about 0.82; with a part of
  // 1560 by 720 and a DesignScale of 1, the game draws at 1280 by 591.
  const float unit = std::min(wide.x / 1560, wide.y / 720);
  const Vec2 drawn = glm::round(part.size * (unit / DesignScale()));
  if (glm::length(drawn - part.size) > 3) SetScreenSize(drawn);
}

void Window::Device::SwitchFullScreen() {
  if (!visible) return;
  // The flag for the desktop kind of full screen contains this bit, so the test finds it as well.
  const bool full = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
  if (SDL_SetWindowFullscreen(window, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) != 0)
    LogWarning("The window cannot change to the whole screen or back: {}", SDL_GetError());
  // Measures at once instead of waiting for the size event to come through Pump.
  Fit();
}

void Window::SwitchFullScreen() {
  device_->SwitchFullScreen();
}

void Window::Resize(int width, int height) {
  if (device_->visible) SDL_SetWindowSize(device_->window, width, height);
  // Counts for an unseen window; for a visible one Fit replaces both with what SDL reports.
  device_->size = device_->pixels = Vec2(width, height);
  device_->Fit();
}

void Window::Show(World& world) {
  if (!renderer_) return;
  // The step keeps a reference to the world and asks for pace and pause anew in each frame.
  world.AddSystem(Phase::Draw, Owner(this), [this, &world] {
    if (g_pace.draws && !device_->paused) renderer_->Draw(world);
  });
}

Vec2 Window::Device::ToScreen(Vec2 point) const {
  // SDL counts y from the top, so it is turned over first. With a size of 780 by 360, twice as
  // many pixels and no bars, (100, 60) becomes pixel (200, 600). Points on the bars end up outside
  // the screen.
  const Vec2 pixel = Vec2(point.x, size.y - point.y) * pixels / size;
  return (pixel - part.min) * ScreenSize() / part.size;
}

/// Fingers count from 1; each keeps its number until it goes up.
int Window::Device::NumberOf(SDL_FingerID finger, bool goes_up) {
  const SDL_FingerID id = finger + 1;  // SDL's own count may begin with 0
  auto place = std::ranges::find(fingers, id);
  // An unknown finger takes the lowest free number. With all ten taken, the next line makes a
  // further one share the last, so the result stays within 1 to 10.
  if (place == fingers.end()) place = std::ranges::find(fingers, 0);
  if (place == fingers.end()) --place;
  *place = goes_up ? 0 : id;
  return 1 + static_cast<int>(place - fingers.begin());
}

void Window::Device::Interrupt() {
  Input::Get().Interrupt();
  fingers = {};
}

/// The game hears of every pause once, and of its end only after it.
void Window::Device::Pause(bool now) {
  if (paused == now) return;
  paused = now;
  // Cancels the pointers and keys before the world hears of the pause, as their ends may never
  // arrive.
  if (paused) Interrupt();
  if (World::Exists()) World::Get().NotifyPause(now);
}

void Window::Device::Read(const SDL_Event& event) {
  Input& input = Input::Get();
  using Kind = InputEvent::Kind;
  const auto finger = [&](Kind kind) {
    // SDL gives a finger's place as a fraction of the window: 0.5 across a width of 780 is 390 in
    // its units.
    input.Post({.kind = kind,
                .pointer = NumberOf(event.tfinger.fingerId, kind == Kind::Release),
                .position = ToScreen(Vec2(event.tfinger.x, event.tfinger.y) * size)});
  };
  switch (event.type) {
    case SDL_QUIT:
      LeaveGame();
      break;
    case SDL_APP_DIDENTERBACKGROUND:
      Pause(true);
      break;
    case SDL_APP_DIDENTERFOREGROUND:
      Pause(false);
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) Fit();
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Pause(true);
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) Pause(false);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Interrupt();
      // A mouse that has left would otherwise keep its last position inside the screen.
      if (event.window.event == SDL_WINDOWEVENT_LEAVE) input.Post({.kind = Kind::Move, .position = Vec2(-1)});
      if (!World::Exists()) break;
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) World::Get().NotifyFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) World::Get().NotifyFocus(false);
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) break;
      input.Post({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::Press : Kind::Release,
                  .position = ToScreen(Vec2(event.button.x, event.button.y))});
      break;
    case SDL_MOUSEMOTION:
      input.Post({.kind = Kind::Move, .position = ToScreen(Vec2(event.motion.x, event.motion.y))});
      break;
    case SDL_MOUSEWHEEL:
      input.Post({.kind = Kind::Wheel, .position = Vec2(event.wheel.preciseX, event.wheel.preciseY)});
      break;
    case SDL_FINGERDOWN:
      finger(Kind::Press);
      break;
    case SDL_FINGERMOTION:
      finger(Kind::Move);
      break;
    case SDL_FINGERUP:
      finger(Kind::Release);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      // Asked before KeyOf, which would turn Alt with Enter into a plain Enter. The key's release
      // is swallowed, too, and a repeat doesn't switch back and forth.
      if (SwitchesFullScreen(event.key.keysym)) {
        if (event.type == SDL_KEYDOWN && !event.key.repeat) SwitchFullScreen();
        break;
      }
      if (const Key key = KeyOf(event.key.keysym); key != Key::None) {
        const bool edits = key != Key::Back && key != Key::Enter && key != Key::KeypadEnter;
        if (event.key.repeat && !edits) break;  // held down: the others act once
        input.Post({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                    .key = key,
                    .shift = (event.key.keysym.mod & KMOD_SHIFT) != 0});
      }
      break;
    case SDL_TEXTINPUT:
      input.Post({.kind = Kind::Text, .text = event.text.text});
      break;
    case SDL_TEXTEDITING:
      input.Post({.kind = Kind::Composition, .text = event.edit.text, .caret = event.edit.start});
      break;
    default:
      break;
  }
}

bool Window::Pump() {
  Device& device = *device_;
  if (!device.window) return !g_leaving;
  const Input& input = Input::Get();
  // SDL is called only when the wish has changed since the last Pump.
  if (device.takes_text != input.TakesText()) {
    device.takes_text = input.TakesText();
    device.takes_text ? SDL_StartTextInput() : SDL_StopTextInput();
  }
  if (const Rect caret = input.TextCaret(); device.takes_text && caret.min != device.caret.min) {
    device.caret = caret;
    // The way back from ToScreen: from screen pixels to those of the part, then to the window's
    // units.
    const Vec2 scale = device.part.size / ScreenSize() * device.size / device.pixels;
    const Vec2 corner =
        device.part.min * device.size / device.pixels + Vec2(caret.min.x, caret.Max().y) * scale;
    // SDL wants the upper edge counted from the top, hence the caret's Max().y and the turn of y.
    const SDL_Rect place{static_cast<int>(corner.x), static_cast<int>(device.size.y - corner.y),
                         static_cast<int>(caret.size.x * scale.x), static_cast<int>(caret.size.y * scale.y)};
    SDL_SetTextInputRect(&place);
  }
  // Empties the whole queue before answering, so a quit among these events already counts in this
  // call.
  for (SDL_Event event; SDL_PollEvent(&event);) device.Read(event);
  return !g_leaving;
}

void Window::Present() {
  Device& device = *device_;
  if (!device.visible) return;
  if (device.vsync != g_pace.vsync) {
    device.vsync = g_pace.vsync;
    SDL_GL_SetSwapInterval(device.vsync);
  }
  if (!device.paused) {
    renderer_->Present(device.pixels, device.part);
    SDL_GL_SwapWindow(device.window);
  }
  // While paused nothing is swapped, so the display no longer holds the loop back; without a rate
  // of its own it would spin.
  const int rate = g_pace.rate <= 0 && device.paused ? kUnseenRate : g_pace.rate;
  if (rate <= 0) return;
  const uint64_t ticks = SDL_GetPerformanceFrequency() / static_cast<uint64_t>(rate);
  const uint64_t now = SDL_GetPerformanceCounter();
  if (device.next_frame > now)
    SDL_Delay(static_cast<uint32_t>((device.next_frame - now) * 1000 / SDL_GetPerformanceFrequency()));
  // Counts on from the planned time, so small delays don't add up; after a late frame it counts
  // from now, without hurrying to catch up. With 16666 ticks a frame, a plan of 50000 leads to
  // 66666, but if it is already 80000, to 96666.
  device.next_frame = std::max(device.next_frame, now) + ticks;
}

Vec2 DisplaySize() {
  return g_display;
}

void SetResolution(Vec2 pixels) {
  g_resolution = pixels;
  // Without an open window the wish is only kept, and Fit applies it when one opens.
  if (Window::Device::g_device) Window::Device::g_device->Fit();
}

void LeaveGame() {
  // Only leaves a mark, so the frame under way is finished and the next answer of Pump is false.
  g_leaving = true;
}

FramePace& Pace() {
  return g_pace;
}

}  // namespace engine
