/*
 * Keeps the tree of objects: who is whose child, which are active, when their components wake,
 * rest and die, and where each stands in the world. State that depends on the parent (active,
 * being destroyed, world matrix) is stored in each object and pushed or marked down the tree when
 * something above changes. Component callbacks may change the tree or destroy the caller, so loops
 * around them run on copies or check a Ref again. Destruction ends in the world's graveyard list,
 * not in an immediate delete.
 */
#include "engine/core/object.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"

namespace engine {

namespace {

void (*g_bind_events)(Component&) = nullptr;

// Events declared by a base class count too, so the whole chain of bases is searched.
bool HasEvents(const ClassInfo& type) {
  return !type.events.empty() || (type.base && HasEvents(*type.base));
}

}  // namespace

void SetEventBinder(void (*bind)(Component&)) {
  g_bind_events = bind;
}

// Takes a known name or a number from 0 to 31: "UI" gives 5, "12" gives 12, while "40" logs a
// warning and gives 0.
int RenderLayer(std::string_view name) {
  constexpr std::pair<std::string_view, int> kLayers[] = {
      {"Default", 0}, {"TransparentFX", 1}, {"UI", 5}, {"UI3D", 8}, {"SelectTarget", 9}};
  for (const auto& [known, number] : kLayers)
    if (known == name) return number;
  int64_t number = 0;
  if (ParseText(name, number) && number >= 0 && number < 32) return static_cast<int>(number);
  LogWarning("There is no render layer \"{}\"", name);
  return 0;
}

Object& Object::Create(std::string_view name, Object* parent) {
  auto* object = new Object(name);
  World& world = World::Get();
  ++world.live_;
  (parent ? parent->children_ : world.roots_).push_back(object);
  object->parent_ = parent;
  if (parent) object->layer_ = parent->layer_;
  // Set directly, without RefreshActive, since a new object has no components to wake yet.
  object->active_here_ = !parent || parent->active_here_;
  object->held_ = parent && parent->held_;
  object->destroying_ = parent && parent->destroying_;
  return *object;
}

Object::~Object() {
  for (Component* component : components_) delete component;
  for (Object* child : children_) delete child;
  if (World::Exists()) --World::Get().live_;
}

void Object::SetLayer(int layer, bool with_children) {
  layer_ = layer;
  if (with_children)
    for (Object* child : children_) child->SetLayer(layer, true);
}

std::string Object::Path() const {
  return parent_ ? parent_->Path() + "/" + name_ : name_;
}

// Refuses a parent that is this object or lies below it, as that would close a loop; IsChildOf
// counts an object as its own child.
void Object::SetParent(Object* parent, bool keep_world) {
  if (parent == parent_ || (parent && parent->IsChildOf(*this))) return;
  Vec3 position(0), scale(1);
  Quat rotation(1, 0, 0, 0);
  // Read before the parent changes, because all three are worked out through the old one.
  if (keep_world) position = Position(), rotation = Rotation(), scale = WorldScale();
  World& world = World::Get();
  auto& siblings = parent_ ? parent_->children_ : world.roots_;
  siblings.erase(std::find(siblings.begin(), siblings.end(), this));
  parent_ = parent;
  ++arrivals_;
  (parent ? parent->children_ : world.roots_).push_back(this);
  // Moved() returns at once on a marked object; clearing the mark makes it walk the subtree again.
  moved_ = false;
  Moved();
  if (is_rect_) Resized();
  if (keep_world) {
    const Vec3 above = parent ? parent->WorldScale() : Vec3(1);
    // World scale 2 under a parent of 4 gives a local 0.5. A parent scale of 0 cannot be divided
    // out, so the world value is kept as it is.
    for (int i = 0; i < 3; ++i) scale_[i] = above[i] != 0 ? scale[i] / above[i] : scale[i];
    SetRotation(rotation);
    SetPosition(position);
  }
  if (doomed_) world.dying_.push_back({Ref<Object>(*this), world.Time.now});  // it goes all the same
  RefreshDestroying();
  // Comes last because it can call component code, which then finds parent, place and destroying
  // state settled.
  RefreshActive();
}

int Object::SiblingIndex() const {
  const auto& siblings = parent_ ? parent_->children_ : World::Get().roots_;
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// The object is taken out first, so the index counts the others only. Among three siblings 2 is
// the last place; 99 ends there too, and -1 becomes 0.
void Object::SetSiblingIndex(int index) {
  auto& siblings = parent_ ? parent_->children_ : World::Get().roots_;
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

bool Object::IsChildOf(const Object& other) const {
  for (const Object* object = this; object; object = object->parent_)
    if (object == &other) return true;
  return false;
}

bool Object::Is(std::string_view name) const {
  if (!name_.starts_with(name)) return false;
  return name_.size() == name.size() || std::string_view(name_).substr(name.size()) == kDoubledMark;
}

// Backtracks: if two children match "A" and the first holds no "B", the path "A/B" is still looked
// for in the second.
Object* Object::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (Object* child : children_) {
    if (!child->Is(first)) continue;
    if (slash == std::string_view::npos) return child;
    if (Object* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// Goes depth first, so a match deep under the first child wins over the second child itself.
Object* Object::FindBelow(std::string_view name) const {
  for (Object* child : children_) {
    if (child->Is(name)) return child;
    if (Object* found = child->FindBelow(name)) return found;
  }
  return nullptr;
}

void Object::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  RefreshActive();
}

// Recomputes active_here_, which holds when the object and its whole chain of parents are switched
// on. A held object is left as it is.
void Object::RefreshActive() {
  if (held_) return;
  const bool active = active_ && (!parent_ || parent_->active_here_);
  if (active == active_here_) return;
  // Mark the whole tree first: whoever is called next sees it as it will be.
  std::vector<Ref<Object>> changed;
  const auto mark = [&](auto& self, Object& object) -> void {
    object.active_here_ = active;
    changed.push_back(object);
    // A child that is switched off itself, is held or already has the new state is skipped with
    // all below it.
    for (Object* child : object.children_)
      if (child->active_ && child->active_here_ != active && !child->held_) self(self, *child);
  };
  mark(mark, *this);
  for (const Ref<Object>& object : changed) {
    // An earlier callback may have destroyed this object or switched it back; a nested call has
    // then dealt with it.
    if (!object || object->active_here_ != active) continue;
    if (active) {
      object->WakeComponents();
    } else {
      const std::vector<Component*> components = object->components_;
      for (Component* component : components) {
        if (!object) break;
        object->Rest(*component);
        // Called even for a component that was not running, where Rest() returns early.
        World::Get().Routines.StopAll(*component);
      }
    }
  }
}

void Object::WakeComponents() {
  const Ref<Object> self = *this;
  // The size is read anew on each turn, so components added by an Awake are reached, and the loop
  // ends if one destroys or switches off the object.
  for (size_t i = 0; self && i < components_.size() && active_here_; ++i) Wake(*components_[i]);
}

// Awake runs once in a component's life, even if it is disabled; OnEnable runs on each change to
// running. awake_ and running_ are set before their callbacks, so a nested call does not repeat
// them.
void Object::Wake(Component& component) {
  const Ref<Object> self = *this;
  if (!component.awake_) {
    component.awake_ = true;
    if (g_bind_events && !(component.traits_ & Component::kHearsLater) && HasEvents(component.GetClass()))
      g_bind_events(component);
    Guard(component.GetClass().name, [&] { component.Awake(); });
    if (!self) return;
  }
  // Checked after Awake, which may itself have disabled or removed the component or switched off
  // the object.
  if (!component.enabled_ || component.running_ || component.gone_ || !active_here_) return;
  component.running_ = true;
  World& world = World::Get();
  const ClassInfo& type = component.GetClass();
  if (!component.started_) {
    if (type.starts)
      world.starting_.push_back(component);
    else
      component.started_ = true;
  }
  const auto enter = [&](std::vector<Component*>& list, int& slot) {
    // Rest() leaves the slot alone, so a component switched off and on again is not listed twice.
    if (slot >= 0) return;
    slot = static_cast<int>(list.size());
    list.push_back(&component);
  };
  if (type.updates) enter(world.updates_, component.update_slot_);
  if (type.updates_late) enter(world.late_updates_, component.late_slot_);
  Guard(type.name, [&] { component.OnEnable(); });
}

void Object::Rest(Component& component) {
  if (!component.running_) return;
  component.running_ = false;
  Guard(component.GetClass().name, [&] { component.OnDisable(); });
}

void Object::Destroy() {
  Destroy(0);
}

// With a delay the object is only queued and not yet doomed, so a later Destroy() without delay
// still takes effect. At time 10, Destroy(2) is queued for 12.
void Object::Destroy(float after_seconds) {
  if (doomed_) return;
  World& world = World::Get();
  world.dying_.push_back({Ref<Object>(*this), world.Time.now + after_seconds});
  if (after_seconds > 0) return;
  doomed_ = true;
  RefreshDestroying();
}

// Stops where nothing changes, since the children already agree. An object moved out from under a
// dying parent loses the state unless it is doomed itself.
void Object::RefreshDestroying() {
  const bool now = doomed_ || (parent_ && parent_->destroying_);
  if (now == destroying_) return;
  destroying_ = now;
  for (Object* child : children_) child->RefreshDestroying();
}

// The order matters: the tree is switched off first, so OnDisable comes before OnDestroy. Only
// then is the object unlinked, which lets callbacks still see its parent. buried_ makes a second
// call do nothing.
void Object::DestroyNow() {
  if (buried_) return;
  const Ref<Object> self = *this;
  doomed_ = true;
  RefreshDestroying();
  active_ = false;
  RefreshActive();
  TellDestroyed();
  if (!self) return;  // somebody destroyed it from inside
  World& world = World::Get();
  std::erase(parent_ ? parent_->children_ : world.roots_, this);
  EndLives();
  world.graveyard_.push_back(this);
}

// Tells an object's components before its children. gone_ is set before OnDestroy so that it runs
// once, and a component that never woke is not told.
void Object::TellDestroyed() {
  doomed_ = true;
  const std::vector<Component*> components = components_;
  for (Component* component : components) {
    if (component->gone_) continue;
    component->gone_ = true;
    if (component->awake_) Guard(component->GetClass().name, [&] { component->OnDestroy(); });
  }
  const std::vector<Object*> children = children_;
  for (Object* child : children)
    if (child->parent_ == this) child->TellDestroyed();  // others were saved by somebody's OnDestroy
}

void Object::EndLives() {
  buried_ = true;
  World& world = World::Get();
  for (Component* component : components_) {
    // Slots are emptied, not erased: clearing slot 3 of 10 leaves the indexes kept by the
    // components in 4 to 9 valid.
    if (component->update_slot_ >= 0) world.updates_[component->update_slot_] = nullptr;
    if (component->late_slot_ >= 0) world.late_updates_[component->late_slot_] = nullptr;
    component->Tracked::EndLife();
  }
  EndLife();
  for (Object* child : children_) child->EndLives();
}

void Object::Persist() {
  persistent_ = true;
}

void Object::Attach(Component* component, const std::function<void()>& prepare) {
  component->object_ = this;
  components_.push_back(component);
  // Runs before Wake, so what it sets is there when Awake is called. On an inactive object, waking
  // waits for RefreshActive.
  if (prepare) prepare();
  if (active_here_ && !held_) Wake(*component);
}

Component* Object::Add(const ClassInfo& type) {
  if (!type.create) return nullptr;
  Component* component = type.create();
  Attach(component, {});
  return component;
}

void Object::Remove(Component& component) {
  if (component.gone_) return;
  Rest(component);
  World::Get().removed_.push_back(component);
}

// Visits this object first, then what is below it. One false from visit ends the whole walk, and
// an inactive object hides its subtree unless with_inactive is set. Children are copied because
// visit may change them.
void Object::EachBelow(const std::function<bool(Object&)>& visit, bool with_inactive) const {
  const auto walk = [&](auto& self, Object& object) -> bool {
    if (!with_inactive && !object.active_here_) return true;
    if (!visit(object)) return false;
    const std::vector<Object*> children = object.children_;
    for (Object* child : children)
      if (!self(self, *child)) return false;
    return true;
  };
  walk(walk, const_cast<Object&>(*this));
}

// ---------------------------------------------------------------- place

void Object::Moved() const {
  // Relies on a rule: below a marked object everything is marked too. ToWorld() keeps it by
  // clearing parents before children.
  if (moved_) return;
  moved_ = true;
  for (const Object* child : children_) child->Moved();
}

void Object::Resized() {
  ++size_version_;
  Moved();
  // Only children whose anchors differ take their size from this one; for the others the mark set
  // by Moved() is enough.
  for (Object* child : children_)
    if (child->is_rect_ && child->anchor_min_ != child->anchor_max_) child->Resized();
}

// Offset of the anchors from the parent's pivot. For a parent of 200 by 100 with pivot 0.5 and
// both anchors at (1, 1), it is (100, 50).
Vec2 Object::AnchorPoint() const {
  if (!parent_ || !parent_->is_rect_) return Vec2(0);
  const Vec2 size = parent_->Size();
  return size * (glm::mix(anchor_min_, anchor_max_, pivot_) - parent_->pivot_);
}

Vec3 Object::LocalPosition() const {
  return is_rect_ ? Vec3(AnchorPoint() + anchored_, position_.z) : position_;
}

// Many are told their place in each frame: where nothing changes, all below keeps what it has worked out.

void Object::SetLocalPosition(Vec3 position) {
  const Vec2 anchored = is_rect_ ? Vec2(position) - AnchorPoint() : anchored_;
  if (position == position_ && anchored == anchored_) return;
  anchored_ = anchored;
  position_ = position;
  Moved();
}

void Object::SetLocalRotation(Quat rotation) {
  if (rotation == rotation_) return;
  rotation_ = rotation;
  Moved();
}

void Object::SetLocalScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  Moved();
}

void Object::ResetLocal() {
  SetLocalRotation(Quat(1, 0, 0, 0));
  SetLocalScale(1);
  SetLocalPosition(Vec3(0));
}

const Mat4& Object::ToWorld() const {
  if (!moved_) return to_world_;
  const glm::mat3 turn = glm::mat3_cast(rotation_);
  // Columns are the turned axes, each stretched by its scale, then the position: scale acts first,
  // then rotation, then the move.
  to_world_ = Mat4(Vec4(turn[0] * scale_.x, 0), Vec4(turn[1] * scale_.y, 0), Vec4(turn[2] * scale_.z, 0),
                   Vec4(LocalPosition(), 1));
  if (parent_) to_world_ = parent_->ToWorld() * to_world_;
  moved_ = false;
  return to_world_;
}

void Object::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->WorldToLocal(position) : position);
}

Quat Object::Rotation() const {
  return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}

void Object::SetRotation(Quat rotation) {
  SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation);
}

// Multiplies part by part and ignores rotation: a parent scaled (2, 1, 1) doubles the child's x
// even when the child is turned.
Vec3 Object::WorldScale() const {
  return parent_ ? parent_->WorldScale() * scale_ : scale_;
}

void Object::MakeRect() {
  if (is_rect_) return;
  is_rect_ = true;
  // Keeps the object where it was: at x 30 with the anchor point at 100, anchored x becomes -70.
  anchored_ = Vec2(position_) - AnchorPoint();
  Resized();
}

void Object::SetAnchors(Vec2 min, Vec2 max) {
  anchor_min_ = min;
  anchor_max_ = max;
  Resized();
}

void Object::SetPivot(Vec2 pivot) {
  pivot_ = pivot;
  Resized();
}

void Object::SetAnchoredPosition(Vec2 position) {
  if (position == anchored_) return;
  anchored_ = position;
  Moved();
}

void Object::SetSizeDelta(Vec2 delta) {
  if (delta == size_delta_) return;
  size_delta_ = delta;
  Resized();
}

Vec2 Object::Size() const {
  if (!is_rect_) return Vec2(0);
  if (anchor_min_ == anchor_max_ || !parent_) return size_delta_;
  // Between anchors the delta is added to the span: anchors 0 and 1 in a parent 200 wide with
  // delta -20 give 180.
  return size_delta_ + (anchor_max_ - anchor_min_) * parent_->Size();
}

void Object::SetSize(Vec2 size) {
  // Shifts the delta by the missing size, which works for any anchors: from 180 to 150, a delta of
  // -20 becomes -50.
  SetSizeDelta(size_delta_ + size - Size());
}

Rect Object::LocalRect() const {
  const Vec2 size = Size();
  // The pivot is the origin: size 100 by 40 with pivot 0.5 starts at (-50, -20).
  return {-pivot_ * size, size};
}

// Fills the parent but for the margins. With left 10, right 30, pivot 0.5 and a parent 200 wide,
// the delta is -40, the width 160 and anchored x -10, so it spans -90 to 70 within -100 to 100.
void Object::Stretch(float left, float top, float right, float bottom) {
  MakeRect();
  anchor_min_ = Vec2(0);
  anchor_max_ = Vec2(1);
  size_delta_ = {-left - right, -top - bottom};
  anchored_ = Vec2(left, bottom) * (Vec2(1) - pivot_) - Vec2(right, top) * pivot_;
  Resized();
}

}  // namespace engine
