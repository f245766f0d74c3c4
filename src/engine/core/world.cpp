/*
 * Runs the game frame by frame: Step moves the clocks, then calls systems, starts, updates,
 * delayed calls, routines, destructions and scene changes in a fixed order. Called code may change
 * the lists while they are being walked, so the loops go by index or over a copy, and gaps are
 * closed afterwards. Removed components and destroyed objects are queued first, and
 * RunDestructions frees their memory near the end of the frame.
 */
#include "engine/core/world.h"

#include <algorithm>
#include <deque>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/window/input.h"

namespace engine {

namespace {
World* g_world = nullptr;
std::deque<std::shared_ptr<SceneLoad>> g_later_loads;  // asked for while another one was on its way
}  // namespace

World::World() {
  g_world = this;
}

World::~World() {
  const std::vector<Object*> roots = roots_;
  // Destroying one root may take others along, so each pointer from the copy is looked up in the
  // live list before it is used.
  for (Object* root : roots)
    if (std::find(roots_.begin(), roots_.end(), root) != roots_.end()) root->DestroyNow();
  RunDestructions();
  // The queue is not a member and outlives the world, so it is emptied here for the next one.
  g_later_loads.clear();
  g_world = nullptr;
}

World& World::Get() {
  // Needs a living world; ask Exists() first where there may be none.
  return *g_world;
}
bool World::Exists() {
  return g_world != nullptr;
}

void World::AddSystem(Phase phase, Owner owner, std::function<void()> run) {
  systems_[static_cast<int>(phase)].push_back({std::move(owner), std::move(run)});
}

void World::Step(float real_seconds) {
  Time.real_delta = real_seconds;
  Time.real_now += real_seconds;
  // With a scale of 0.5, a real step of 0.02 moves game time by 0.01; with 0 game time stands
  // still while real time goes on.
  Time.delta = real_seconds * Time.scale;
  Time.now += Time.delta;
  ++Time.frame;

  Input::Get().NextFrame();
  RunSystems(Phase::Input);
  RunStarts();
  RunUpdates(false);
  RunDelayed();
  Routines.Step();
  RunUpdates(true);
  RunSystems(Phase::Motion);
  // Components that came up since the first round get their Start before layout and drawing.
  RunStarts();
  RunSystems(Phase::Layout);
  RunSystems(Phase::Draw);
  Routines.StepEndOfFrame();
  RunDestructions();
  StepSceneLoad();
}

void World::RunSystems(Phase phase) {
  auto& systems = systems_[static_cast<int>(phase)];
  // The size is read anew in each round, so a system added to this phase by a running one still
  // runs in this frame.
  for (size_t i = 0; i < systems.size(); ++i) {
    if (systems[i].owner.Died()) continue;
    auto run = std::move(systems[i].run);  // the list may grow meanwhile
    Guard("frame system", run);
    systems[i].run = std::move(run);
  }
  // Erasing waits until the loop is over, because the loop puts each function back by its index.
  std::erase_if(systems, [](const System& system) { return system.owner.Died(); });
}

void World::RunStarts() {
  for (size_t i = 0; i < starting_.size(); ++i) {
    const Ref<Component> component = starting_[i];
    if (!component || component->started_ || component->gone_ || component->object_->destroying_) continue;
    if (!component->running_) continue;  // enters the list again when it is enabled again
    // Set before the call, so a second entry for the same component, or a Start that leads back
    // here, does not start it twice.
    component->started_ = true;
    Guard(component->GetClass().name, [&] { component->Start(); });
  }
  starting_.clear();
}

void World::RunUpdates(bool late) {
  auto& list = late ? late_updates_ : updates_;
  size_t holes = 0;
  for (size_t i = 0; i < list.size(); ++i) {
    Component* component = list[i];
    if (!component) {
      ++holes;
      continue;
    }
    if (!component->running_ || !component->started_ || component->object_->destroying_) continue;
    try {
      late ? component->LateUpdate() : component->Update();
    } catch (const std::exception& error) {
      // A throwing component is logged and the loop goes on with the next one.
      LogError("{}: {}", Describe(*component), error.what());
    } catch (...) {
      LogError("{}: unknown exception", Describe(*component));
    }
  }
  // Closes the list only when more than a quarter is holes: with 100 slots, 25 holes stay and 26
  // are removed. The slots must then be numbered again, because RunDestructions uses them to clear
  // a component's entry.
  if (holes * 4 <= list.size()) return;
  std::erase(list, nullptr);
  for (size_t i = 0; i < list.size(); ++i)
    (late ? list[i]->late_slot_ : list[i]->update_slot_) = static_cast<int>(i);
}

void World::RunDelayed() {
  // The count is taken beforehand, so calls added by these actions wait for the next frame.
  const size_t count = delayed_.size();
  for (size_t i = 0; i < count; ++i) {
    const double now = delayed_[i].real_time ? Time.real_now : Time.now;
    if (delayed_[i].gone || !delayed_[i].target || delayed_[i].at > now + 1e-6) continue;
    // A repeating call moves on from its due time, not from now, so it does not drift. Due at 1.0
    // with period 0.5 and now at 2.2, it runs once in this frame and catches up in the next two.
    if (delayed_[i].period > 0)
      delayed_[i].at += delayed_[i].period;
    else
      delayed_[i].gone = true;
    const Delayed call = delayed_[i];  // the list may grow meanwhile
    Guard(call.name, call.action);
  }
  // Some go on when they are dropped, and name others: not while the list closes up.
  std::vector<std::function<void()>> dropped;
  for (Delayed& call : delayed_) {
    call.gone |= !call.target;
    if (call.gone) dropped.push_back(std::move(call.action));
  }
  std::erase_if(delayed_, [](const Delayed& call) { return call.gone; });
}

void World::RunDestructions() {
  for (size_t i = 0; i < dying_.size(); ++i) {
    // Measured in game time, so a later destruction waits while the scale is 0.
    if (dying_[i].second > Time.now + 1e-6) continue;
    const Ref<Object> object = std::exchange(dying_[i].first, nullptr);
    if (object) object->DestroyNow();
  }
  std::erase_if(dying_, [](const auto& entry) { return !entry.first; });

  for (size_t i = 0; i < removed_.size(); ++i) {
    const Ref<Component> component = removed_[i];
    if (!component || component->gone_) continue;
    // Marked before OnDestroy runs, so a second entry for this component is skipped.
    component->gone_ = true;
    Routines.StopAll(*component);
    if (component->awake_) Guard(component->GetClass().name, [&] { component->OnDestroy(); });
    if (!component) continue;  // it took its object along
    // The slot is emptied, not erased, so that the slots of the other components stay right.
    if (component->update_slot_ >= 0) updates_[component->update_slot_] = nullptr;
    if (component->late_slot_ >= 0) late_updates_[component->late_slot_] = nullptr;
    std::erase(component->object_->components_, component.Get());
    component_graveyard_.push_back(component.Get());
  }
  removed_.clear();
  // The list is taken out before the loop, so a destructor that adds to it does not disturb the
  // walk; such additions wait for the next call.
  for (Component* component : std::exchange(component_graveyard_, {})) delete component;
  for (Object* object : std::exchange(graveyard_, {})) delete object;
}

Object* World::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (Object* root : roots_) {
    Object* found = nullptr;
    root->EachBelow(
        [&](Object& object) {
          if (!object.Is(first)) return true;
          // For "Menu/Play", a "Menu" without a "Play" does not end the search; a later "Menu" may
          // still have it.
          found = slash == std::string_view::npos ? &object : object.Find(path.substr(slash + 1));
          return !found;
        },
        false);
    if (found) return found;
  }
  return nullptr;
}

std::vector<Object*> World::FindTagged(std::string_view tag) const {
  std::vector<Object*> found;
  for (Object* root : roots_)
    root->EachBelow(
        [&](Object& object) {
          if (object.Tag() == tag) found.push_back(&object);
          return true;
        },
        false);
  return found;
}

std::shared_ptr<SceneLoad> World::LoadScene(std::string name) {
  const auto load = std::make_shared<SceneLoad>();
  load->name = std::move(name);
  if (load_) {
    g_later_loads.push_back(load);
  } else {
    load_ = load;
    load->progress = 0.9f;  // its bundles are there: it only waits for the end of the frame
  }
  return load;
}

// Switches at once, even past a load on hold. Pending and queued loads are marked done although
// their scenes are not built.
void World::LoadSceneNow(std::string name) {
  for (; load_; load_ = nullptr) {  // whoever waits for the others need not wait any longer
    load_->done = true;
    for (const auto& later : std::exchange(g_later_loads, {})) later->done = true;
  }
  Activate(name);
  RunStarts();
}

void World::StepSceneLoad() {
  if (!load_) return;
  if (load_->progress < 0.9f) {
    load_->progress = 0.9f;
    return;
  }
  if (load_->hold) return;
  // The load is taken out and the next one moved up before Activate, so scene code can ask for
  // another load. The one moved up starts at progress 0: the next frame raises it to 0.9 and the
  // frame after that can activate it.
  const auto load = std::exchange(load_, nullptr);
  if (!g_later_loads.empty()) {
    load_ = g_later_loads.front();
    g_later_loads.pop_front();
  }
  Activate(load->name);
  RunStarts();
  load->progress = 1;
  // Set last, after the starts, since whoever waits for it expects a scene that is ready.
  load->done = true;
}

void World::Activate(const std::string& scene) {
  // Held as references because destroying one root may take others along; those then test false.
  const std::vector<Ref<Object>> old(roots_.begin(), roots_.end());
  for (const Ref<Object>& root : old)
    if (root && !root->persistent_) root->DestroyNow();
  scene_ = scene;
  if (BuildScene) Guard("scene " + scene, [&] { BuildScene(scene); });
}

void World::EachComponent(const std::function<void(Component&)>& call) {
  // Collected before the first call, so that calls may create or destroy components without
  // upsetting the walk.
  std::vector<Ref<Component>> all;
  for (Object* root : roots_)
    for (Component* component : root->GetAllBelow<Component>())
      if (component->running_) all.push_back(component);
  for (const Ref<Component>& component : all)
    if (component) Guard(component->GetClass().name, [&] { call(*component); });
}

void World::NotifyPause(bool paused) {
  EachComponent([=](Component& component) { component.OnApplicationPause(paused); });
}
void World::NotifyFocus(bool focused) {
  EachComponent([=](Component& component) { component.OnApplicationFocus(focused); });
}
void World::NotifyQuit() {
  EachComponent([](Component& component) { component.OnApplicationQuit(); });
}

}  // namespace engine
