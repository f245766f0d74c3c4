#pragma once

#include <vector>

#include "engine/graphics/camera.h"
#include "engine/graphics/draw_list.h"

namespace engine {

class Canvas;
class Drawable;
class World;

/// What one camera draws: a range of the list's batches.
struct Pass {
  TexturePtr target;  // none: the window
  Rect pixels;        // the part of it that is drawn on
  bool clears = false;
  Color clear_color;
  size_t first_batch = 0, batch_count = 0;
};

/// Walks through the tree and asks every visible drawable for its triangles, in the one global order: cameras
/// by depth (those with a target first, overlays last), then sorting layer, sorting order, place in the tree.
/// Needs no graphics device.
class ScenePainter {
 public:
  void Paint(const World& world, DrawList& out, std::vector<Pass>& passes);

 private:
  struct Masked {
    const Object* rect;
    int above;  // the mask around it; -1: none
  };
  struct Entry {
    Drawable* drawable;
    int64_t order;  // sorting layer, then sorting order
    size_t place;   // in the tree
    float alpha;
    int mask;
    int canvas;  // index into canvases_; -1: none
    Vec3 nudge;  // in the world
  };
  struct Shown {
    Canvas* canvas;
    Camera* camera;  // none: an overlay, or one placed in the world
    bool overlay;
  };
  struct State {
    float alpha = 1;
    int mask = -1, canvas = -1;
    int64_t order = 0;
    Vec3 nudge{0};
  };
  void Collect(const Object& object, State state);
  void DrawEntries(DrawList& out, const Camera* camera);
  /// False when nothing can be seen through the masks.
  bool ClipOf(int mask, DrawList& out, Rect& clip) const;

  std::vector<Entry> entries_;
  std::vector<Masked> masks_;
  std::vector<Shown> canvases_;
  std::vector<Camera*> cameras_;
};

}  // namespace engine
