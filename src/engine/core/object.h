#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine {

class Component;
class World;
struct ClassInfo;

/// Number of a render layer: "Default", "TransparentFX", "UI", "UI3D", "SelectTarget", or a number from 0
/// to 31. Unknown names are logged and mean "Default".
int RenderLayer(std::string_view name);

/// `dynamic_cast`, which remembers for each class of component what came out: the search through its bases is
/// slow, above all where it finds nothing. Main thread only.
template <class T, class Base>
T* As(Base* component) {
  struct Answer {
    const std::type_info* type = nullptr;
    bool fits = false;
    std::ptrdiff_t offset = 0;  // of T in the component
  };
  constexpr size_t kPlaces = 61;  // a prime, over which neighbours in memory spread
  static std::array<Answer, kPlaces> known;
  if (!component) return nullptr;
  const std::type_info* type = &typeid(*component);
  const auto whole = reinterpret_cast<uintptr_t>(component);
  Answer& answer = known[reinterpret_cast<uintptr_t>(type) / sizeof(void*) % kPlaces];
  if (answer.type != type) {
    T* cast = dynamic_cast<T*>(component);
    answer = {type, cast != nullptr, static_cast<std::ptrdiff_t>(reinterpret_cast<uintptr_t>(cast) - whole)};
  }
  return answer.fits ? reinterpret_cast<T*>(whole + static_cast<uintptr_t>(answer.offset)) : nullptr;
}

/// A node of the scene: a name, a place in space and in the tree, and the components that give it behaviour.
/// Owned by its parent, or by the world when it has none. Remember it in a `Ref<Object>`.
class Object final : public Tracked {
 public:
  /// At the end of `parent`'s children, or at the top of the current scene.
  static Object& Create(std::string_view name, Object* parent = nullptr);

  const std::string& Name() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  /// What a text that is drawn at double size and half scale carries at the end of its name.
  static constexpr std::string_view kDoubledMark = "_AutoReSize";
  /// Whether it has this name. Searches by name pass over the mark above.
  bool Is(std::string_view name) const;
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string_view tag) { tag_ = tag; }
  /// Number of the render layer, 0 to 31: which cameras see it.
  int Layer() const { return layer_; }
  void SetLayer(int layer, bool with_children = false);
  std::string Path() const;  // "Canvas/Panel/Title"

  // --- tree
  Object* Parent() const { return parent_; }
  /// Grows each time it comes to another parent.
  uint32_t Arrivals() const { return arrivals_; }
  /// None: to the top of the scene. Keeps the local numbers, or the place in the world.
  void SetParent(Object* parent, bool keep_world = false);
  std::span<Object* const> Children() const { return children_; }
  Object* Child(size_t index) const { return index < children_.size() ? children_[index] : nullptr; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
  bool IsChildOf(const Object& other) const;  // of itself too
  /// A child by name or by a path "a/b"; none when missing.
  Object* Find(std::string_view path) const;
  /// The first one of this name below, parents before children.
  Object* FindBelow(std::string_view name) const;

  // --- activity
  bool ActiveSelf() const { return active_; }
  bool Active() const { return active_here_; }  // itself and all above it
  void SetActive(bool active);

  // --- life
  /// Takes effect at the end of the frame; until then nothing of it starts or updates.
  void Destroy();
  void Destroy(float after_seconds);
  void DestroyNow();
  bool Destroying() const { return destroying_; }  // itself, or something above it
  /// It was itself told to go. What only lies below such an object can be moved away and lives on.
  bool Doomed() const { return doomed_; }
  /// Survives scene changes, with everything below it. Only for objects without parent.
  void Persist();

  // --- components
  /// Awake and OnEnable run before this returns. `prepare` sees it before that.
  template <class T>
  T& Add(const std::function<void(T&)>& prepare = {}) {
    T* component = new T;
    Attach(component, prepare ? [&] { prepare(*component); } : std::function<void()>());
    return *component;
  }
  Component* Add(const ClassInfo& type);
  template <class T>
  T* Get() const {
    for (Component* component : components_)
      if (T* found = As<T>(component)) return found;
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  /// On this object or below it, parents first.
  template <class T>
  T* GetBelow(bool with_inactive = false) const {
    T* found = nullptr;
    EachBelow([&](Object& object) { return !(found = object.Get<T>()); }, with_inactive);
    return found;
  }
  template <class T>
  std::vector<T*> GetAllBelow(bool with_inactive = false) const {
    std::vector<T*> found;
    EachBelow(
        [&](Object& object) {
          for (Component* component : object.components_)
            if (T* match = As<T>(component)) found.push_back(match);
          return true;
        },
        with_inactive);
    return found;
  }
  /// On this object or the nearest one above it.
  template <class T>
  T* GetAbove() const {
    for (const Object* object = this; object; object = object->parent_)
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  std::span<Component* const> Components() const { return components_; }
  /// Takes effect at the end of the frame.
  void Remove(Component& component);
  /// Calls `visit` for this object and everything below it, parents first, until it answers false.
  void EachBelow(const std::function<bool(Object&)>& visit, bool with_inactive = true) const;

  // --- place
  Vec3 LocalPosition() const;
  void SetLocalPosition(Vec3 position);
  Quat LocalRotation() const { return rotation_; }
  void SetLocalRotation(Quat rotation);
  Vec3 LocalEuler() const { return ToEuler(rotation_); }
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  Vec3 LocalScale() const { return scale_; }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }
  void ResetLocal();  // position 0, no rotation, scale 1

  const Mat4& ToWorld() const;
  Vec3 Position() const { return Vec3(ToWorld()[3]); }
  void SetPosition(Vec3 position);
  Quat Rotation() const;
  void SetRotation(Quat rotation);
  Vec3 Euler() const { return ToEuler(Rotation()); }
  void SetEuler(Vec3 degrees) { SetRotation(FromEuler(degrees)); }
  Vec3 WorldScale() const;
  Vec3 LocalToWorld(Vec3 point) const { return Vec3(ToWorld() * Vec4(point, 1)); }
  Vec3 WorldToLocal(Vec3 point) const { return Vec3(glm::inverse(ToWorld()) * Vec4(point, 1)); }

  // --- rectangle: anchors are fractions of the parent's rectangle, counted from its lower left corner
  bool IsRect() const { return is_rect_; }
  void MakeRect();
  Vec2 AnchorMin() const { return anchor_min_; }
  Vec2 AnchorMax() const { return anchor_max_; }
  void SetAnchors(Vec2 min, Vec2 max);
  Vec2 Pivot() const { return pivot_; }
  void SetPivot(Vec2 pivot);
  /// From the anchors' reference point to the pivot.
  Vec2 AnchoredPosition() const { return anchored_; }
  void SetAnchoredPosition(Vec2 position);
  /// Size beyond what the anchors span.
  Vec2 SizeDelta() const { return size_delta_; }
  void SetSizeDelta(Vec2 delta);
  Vec2 Size() const;
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }
  /// Its own rectangle in local units; the pivot is at (0, 0).
  Rect LocalRect() const;
  /// Fills the parent, less these margins.
  void Stretch(float left = 0, float top = 0, float right = 0, float bottom = 0);
  /// Counts every change of size; layouts and texts compare it.
  uint32_t SizeVersion() const { return size_version_; }

 private:
  friend class World;
  friend class Component;
  friend class Template;
  friend class TemplateCopier;

  explicit Object(std::string_view name) : name_(name) {}
  ~Object();
  void Attach(Component* component, const std::function<void()>& prepare);
  void WakeComponents();
  void Wake(Component& component);  // Awake, then OnEnable, as far as due
  void Rest(Component& component);  // OnDisable, when it was running
  void EndLives();
  void RefreshActive();  // after a change above or here
  void RefreshDestroying();
  void TellDestroyed();  // OnDestroy, parents first
  void Moved() const;    // the cached place is out of date, here and below
  void Resized();
  Vec2 AnchorPoint() const;  // in the parent's local units

  std::string name_;
  std::string tag_ = "Untagged";
  int layer_ = 0;
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  std::vector<Component*> components_;
  bool active_ = true;
  bool active_here_ = false;
  bool held_ = false;  // being built from a template: nothing wakes yet
  bool destroying_ = false;
  bool doomed_ = false;
  bool buried_ = false;  // its life has ended; the memory goes at the end of the frame
  bool persistent_ = false;

  bool is_rect_ = false;
  mutable bool moved_ = true;
  Vec3 position_{0};  // x and y unused by rectangles
  Quat rotation_{1, 0, 0, 0};
  Vec3 scale_{1};
  Vec2 anchor_min_{0.5f}, anchor_max_{0.5f}, pivot_{0.5f}, anchored_{0}, size_delta_{100};
  uint32_t size_version_ = 0;
  uint32_t arrivals_ = 0;
  mutable Mat4 to_world_{1};
};

}  // namespace engine
