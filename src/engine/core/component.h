#pragma once

#include <coroutine>
#include <functional>
#include <string_view>

#include "engine/core/describe.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace engine {

enum class Clock : uint8_t { Game, Real };

/// Behaviour of a scene object. The engine calls, in this order and each guarded against exceptions:
///   Awake      inside the call that creates the object, after its template fields are set;
///              an object that is inactive in its template gets it when first activated
///   OnEnable   at every change to active (the first right after Awake), OnDisable at every change back
///   Start      once, after the creator has had its say and before the first draw, in tree order
///   Update     each frame while active; LateUpdate after all Updates
///   OnDestroy  before the object goes; active ones get OnDisable first
class Component : public Tracked {
 public:
  Component() = default;
  Component(const Component&) = delete;
  virtual ~Component() = default;

  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void OnDestroy() {}
  virtual void OnApplicationPause(bool paused) {}
  virtual void OnApplicationFocus(bool focused) {}
  virtual void OnApplicationQuit() {}

  /// The scene object it belongs to. Valid from before Awake until after OnDestroy.
  engine::Object& Object() const { return *object_; }
  template <class T>
  T* Get() const {
    return object_->Get<T>();
  }

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  /// Enabled, on an active object, and awake.
  bool Running() const { return running_; }

  /// Runs at once up to the routine's first wait, then once a frame; ends with this component.
  /// A routine of a component that is not active does not start.
  RoutineHandle Run(Routine routine);

  /// Calls `action` after `delay` seconds of game time, then every `period` seconds if that is above 0.
  /// A running one of the same name is replaced. Works on inactive objects too; ends with the component.
  /// Real time goes on while the game is slowed down or paused.
  void Invoke(std::string_view name, float delay, float period, std::function<void()> action,
              Clock clock = Clock::Game);
  void CancelInvoke(std::string_view name);
  bool IsInvoking(std::string_view name) const;

  /// Calls a described method by its name; false when the class has none such (logged).
  bool Call(std::string_view method, Args args = {});

  static const ClassInfo& StaticClass();
  virtual const ClassInfo& GetClass() const { return StaticClass(); }

  /// What the drawing walk looks for on its way through the tree, so that it need not ask every component.
  enum Trait : uint8_t {
    kNone = 0,
    kDraws = 1,
    kShapes = 2 /* canvas, group, mask */,
    kTakesPointer = 4,
    kHearsLater = 8
  };
  // kHearsLater: its bus events are bound by whoever opens it, not before its Awake
  uint8_t Traits() const { return traits_; }

 protected:
  uint8_t traits_ = kNone;  // set by the constructor of the class that has the trait

 private:
  friend class engine::Object;
  friend class World;
  friend class Template;
  friend class TemplateCopier;

  engine::Object* object_ = nullptr;
  bool enabled_ = true;
  bool awake_ = false;
  bool running_ = false;
  bool started_ = false;
  bool gone_ = false;
  int update_slot_ = -1;  // its places in the world's lists
  int late_slot_ = -1;
};

/// The whole name of a component for the log: "MailLayer on Canvas/Layers/Mail".
std::string Describe(const Component& component);

/// Set by the message bus: called right before the Awake of every component whose class has EVENTS.
void SetEventBinder(void (*bind)(Component& component));

}  // namespace engine
