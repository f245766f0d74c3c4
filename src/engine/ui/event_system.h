#pragma once

#include <utility>
#include <vector>

#include "engine/ui/pointer.h"
#include "engine/window/input.h"

namespace engine {

class Graphic;
class Selectable;

/// Leads the player's pointers and keys to the widgets, first thing in every frame. Lives with the world.
class EventSystem : public Tracked {
 public:
  static constexpr float kDragDistance = 12;    // design pixels before a press becomes a drag
  static constexpr float kLongPress = 0.5f;     // seconds
  static constexpr float kDoubleTap = 0.4f;     // seconds between two presses of a quick run, at most
  static constexpr float kDoubleTapReach = 60;  // design pixels between them, at most
  static constexpr float kToLook = 0.35f;       // seconds that nobody needs less of to see what has opened
  static constexpr float kToStop = 1;           // the same for who taps on and on
  static constexpr float kTapsOn = 0.6f;        // seconds between two taps of who taps on, at most
  static constexpr float kEcho = 3;             // seconds after a tap in which others may still be its echo
  static EventSystem& Get();

  struct Hit {
    Ref<Graphic> graphic;
    Ref<Camera> camera;
  };
  /// All graphics at a point of the screen that take touches, uppermost first.
  static std::vector<Hit> HitAll(Vec2 screen);
  /// The uppermost one; none over the bare scene.
  static Graphic* HitTest(Vec2 screen, Ref<Camera>* camera = nullptr);
  /// Whether a press there would be heard now, and not be taken for the echo of the last tap.
  bool Hears(Vec2 screen) const;
  /// What was tapped last has made way for something else on the same screen, as the next row of a list.
  void TappedHasGone();
  /// The same while the finger is still down on something inside this: no click follows.
  void PressedHasGone(const Object& inside);

  /// The widget that was touched last and has the keyboard; none after a touch elsewhere.
  Object* Selected() const { return selected_.Get(); }
  void Select(Object* object);

  /// True once in each run of taps at one place without a pause of kTapsOn. For what costs something: whoever
  /// taps on means none of what comes to lie below his finger.
  bool OncePerRun() { return !std::exchange(run_.used, true); }

  /// What took the press has made way for what lies below: there it begins anew. Nothing once it is over.
  void PressAgain(int pointer);

  /// Ends all presses and drags, as when the program loses the focus. No clicks; the next tap echoes none.
  void Cancel();

  void Step();

 private:
  struct Finger {
    PointerEvent event;
    Ref<Object> clicks, drags;         // what would take the click, the drag
    Ref<Selectable> grey;              // nobody means what lights up below his finger: it hears no click
    double since = 0;                  // real time of the press
    std::vector<Ref<Object>> hovered;  // the hit one and all above it
    bool down = false, dragging = false;
    bool moved = false;  // last of all in this frame: it is known what it points at
  };
  Finger& Of(int pointer);
  void Locate(Finger& finger, Vec2 position);
  void Hover(Finger& finger);
  void Press(Finger& finger);
  void Move(Finger& finger);
  void Release(Finger& finger, bool cancelled);
  void WatchWhatOpens();
  bool IsEcho(Vec2 position, const Object* sheet) const;

  /// The last tap that was heard. What has just opened or come to light there is not meant by the next
  /// press, least of all by one of a quick run. Presses that go unheard prolong nothing: whoever taps on and
  /// on is heard again.
  struct Tap {
    Vec2 position{0};
    Ref<Object> sheet;
    double since = -1e9;  // real time of its press
    double again = -1e9;  // of the last one there, heard or not
    Ref<Object> shown;    // the sheet that lies there by now
    double opened = -1e9;
  };
  Tap last_tap_;
  struct Run {
    Vec2 position{0};
    double last = -1e9;  // real time of its last press, heard or not
    bool used = false;
  };
  Run run_;
  std::vector<Finger> fingers_;
  Ref<Object> selected_;
};

}  // namespace engine
