#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/routine.h"

namespace engine {

/// The clocks of the frame loop, in seconds. Game time follows the scale; real time never does.
struct Time {
  double now = 0;   // game time since the start
  float delta = 0;  // game time of this frame
  double real_now = 0;
  float real_delta = 0;
  float scale = 1;
  uint64_t frame = 0;
  /// Game time at which the latest physics step began: steps of 0.02.
  double Fixed() const { return static_cast<double>(static_cast<int64_t>(now / 0.02 + 1e-6)) * 0.02; }
};

/// Where in a frame a system runs.
enum class Phase {
  Input,   // first: input, posted actions, finished requests
  Motion,  // after all updates: tweens, animators, particles
  Layout,  // before drawing, again after late starts
  Draw,
  Count
};

/// A scene change on its way. Set `hold` to keep the old scene until it is cleared.
struct SceneLoad {
  std::string name;
  float progress = 0;  // 0.9 = ready, waits while held
  bool hold = false;
  bool done = false;  // the new scene's objects are awake and started
};

/// All scene objects, and the frame that moves them. One per program, main thread only.
///
/// A frame: Input systems; pending Starts; Update; routines; LateUpdate; Motion systems; pending Starts
/// until none is left; Layout; Draw; routines waiting for the end of the frame; destructions; scene changes.
class World {
 public:
  World();
  ~World();
  /// The world that now lives; tests make one each.
  static World& Get();
  static bool Exists();

  engine::Time Time;
  void Step(float real_seconds);

  /// Runs in every frame, in the order of adding, until the owner is gone.
  void AddSystem(Phase phase, Owner owner, std::function<void()> run);

  std::span<Object* const> Roots() const { return roots_; }
  /// By path from the top, or by name anywhere: active ones only, as screens are found.
  Object* Find(std::string_view path) const;
  template <class T>
  T* FindComponent() const {  // on active objects
    T* found = nullptr;
    for (Object* root : std::vector<Object*>(roots_.begin(), roots_.end()))
      if (root->Active() && (found = root->GetBelow<T>())) break;
    return found;
  }
  std::vector<Object*> FindTagged(std::string_view tag) const;

  /// Makes the objects of a scene. Set once by the game.
  std::function<void(const std::string& scene)> BuildScene;
  const std::string& SceneName() const { return scene_; }
  /// Replaces everything that is not persistent.
  std::shared_ptr<SceneLoad> LoadScene(std::string name);
  void LoadSceneNow(std::string name);

  void NotifyPause(bool paused);
  void NotifyFocus(bool focused);
  void NotifyQuit();

  RoutineRunner Routines;
  size_t LiveObjects() const { return live_; }

 private:
  friend class Object;
  friend class Component;
  friend class Template;
  struct System {
    Owner owner;
    std::function<void()> run;
  };
  struct Delayed {  // a component's named call
    Ref<Component> target;
    std::string name;
    bool real_time;
    double at;
    float period;
    std::function<void()> action;
    bool gone = false;
  };
  void RunSystems(Phase phase);
  void RunStarts();
  void RunUpdates(bool late);
  void RunDelayed();
  void RunDestructions();
  void StepSceneLoad();
  void Activate(const std::string& scene);
  void EachComponent(const std::function<void(Component&)>& call);

  std::vector<Object*> roots_;
  std::vector<System> systems_[static_cast<int>(Phase::Count)];
  std::vector<Ref<Component>> starting_;
  std::vector<Component*> updates_, late_updates_;  // holes where one has gone
  std::vector<Delayed> delayed_;
  std::vector<std::pair<Ref<Object>, double>> dying_;  // with the game time at which they go
  std::vector<Ref<Component>> removed_;
  std::shared_ptr<SceneLoad> load_;
  std::string scene_;
  std::vector<Object*> graveyard_;  // destroyed; their memory goes at the end of the frame
  std::vector<Component*> component_graveyard_;
  size_t live_ = 0;
};

}  // namespace engine
