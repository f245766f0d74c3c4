#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "engine/core/math.h"

namespace engine {

class Camera;
class Canvas;
class Graphic;
class Object;

/// What takes touches right now, and where: one walk through the scene answers for any number of points. Of
/// no use once the scene has moved.
class TouchMap {
 public:
  TouchMap();

  struct Hit {
    Graphic* graphic = nullptr;
    Camera* camera = nullptr;
  };
  /// All graphics at a point of the screen, uppermost first.
  std::vector<Hit> All(Vec2 screen) const;
  /// The uppermost one; none over the bare scene.
  Hit Top(Vec2 screen) const;

 private:
  struct State {
    const Canvas* canvas = nullptr;  // the root one
    Camera* camera = nullptr;
    int depth = 0;
    int64_t order = 0;
    int mask = -1;
    bool touches = true;
  };
  struct Area {
    Mat4 to_local;
    Rect rect;
    int mask;  // what cuts it off
  };
  using Key = std::tuple<int, int64_t, size_t>;  // camera, order, place in the tree
  struct Place {
    Key key;
    Hit hit;
    Area area;
  };

  void Visit(const Object& object, State state);
  /// In the order of the tree.
  template <class Found>
  void EachAt(Vec2 screen, const Found& found) const;

  std::vector<Place> places_;
  std::vector<Area> masks_;
  size_t visited_ = 0;
};

}  // namespace engine
