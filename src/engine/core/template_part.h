#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/signal.h"
#include "engine/core/template.h"

namespace engine {

/// One object of a template. For those who read, copy and make templates only.
struct Template::Part {
  /// What is made of a template: an object for each part, and all their components one after the other.
  struct Tree {
    std::vector<Object*> objects;
    std::vector<Component*> components;
    std::vector<size_t> first;  // component of each part

    Component* At(int part, int component) const { return components[first[part] + component]; }
  };
  struct Set {
    const FieldInfo* field;
    std::shared_ptr<void> value;
  };
  struct Refer {
    const FieldInfo* field;
    std::vector<std::pair<int, int>> targets;  // part, component of it (-1: the object)

    void Apply(Component& component, const Tree& made) const;
  };
  struct Connect {
    const FieldInfo* signal;
    std::string method;
    struct Constant {
      Value value;
      bool self = false;    // the widget itself
      bool called = false;  // the component whose method it is
    };
    std::vector<Constant> constants;
    ptrdiff_t at = -1;  // where it stands, while the template that answers for it is read

    /// To the nearest component from its object upwards that has the method; false when there is none.
    bool Apply(Component& component) const;
  };
  struct Made {
    const ClassInfo* type;
    std::vector<Set> sets;
    std::vector<Refer> refers;
    std::vector<Connect> connects;
    std::vector<std::pair<const FieldInfo*, std::string>> named;  // references given by an attribute
    bool enabled = true;
    ptrdiff_t at = -1;  // as above
  };

  int parent = -1;
  std::string name, tag;
  int layer = -1;
  bool active = true;
  bool has_place = false;
  Docking docking = Docking::Top;  // of what lies in it; another one only where it is as high as the window
  Vec2 anchor_min{0.5f}, anchor_max{0.5f}, pivot{0.5f}, anchored{0}, delta{0};
  Vec2 design_size{0};
  float z = 0;
  Quat rotation{1, 0, 0, 0};
  Vec3 scale{1};
  bool rect = true;
  std::vector<Made> components;
};

}  // namespace engine
