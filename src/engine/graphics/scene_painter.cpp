/*
 * Turns the tree of objects into batches and passes. Collect walks down from each root and notes
 * drawables, masks and outermost canvases, handing order, alpha, mask and nudge on to the
 * children. Paint sorts the entries once, and DrawEntries then runs through them for each camera
 * and a last time for the overlays, picking what belongs there. The notes are rebuilt by each
 * Paint and point to live objects, so they are good only during it.
 */
#include "engine/graphics/scene_painter.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"

namespace engine {
namespace {

int64_t OrderKey(int layer, int order) {
  // The layer outweighs any order. It is added, not merged bit by bit, so negative orders work:
  // layer 1 with order -5 gives 4294967291, still above all of layer 0.
  return (int64_t{layer} << 32) + order;
}

}  // namespace

// The state is passed by value: changes reach this object and those below it, but not its
// siblings.
void ScenePainter::Collect(const Object& object, State state) {
  if (!object.ActiveSelf()) return;
  bool draws = false;
  Vec3 own_nudge = state.nudge;
  // All shaping components are read before any entry is made, so their position among the
  // components does not matter to the drawables.
  for (Component* component : object.Components()) {
    draws = draws || component->Traits() & Component::kDraws;
    if (!(component->Traits() & Component::kShapes)) continue;
    if (auto* canvas = dynamic_cast<Canvas*>(component)) {
      // A disabled canvas hides everything below it as well.
      if (!canvas->Enabled()) return;
      // Only the outermost canvas is noted. One inside it can change the order at most.
      if (state.canvas < 0) {
        canvas->Fit();
        Camera* camera = canvas->mode == Canvas::Mode::World ? canvas->camera.Get() : canvas->SeenBy();
        canvases_.push_back({canvas, camera, canvas->mode != Canvas::Mode::World && !camera});
        state.canvas = static_cast<int>(canvases_.size()) - 1;
        state.order = OrderKey(canvas->sorting_layer, canvas->sorting_order);
      } else if (canvas->override_sorting) {
        state.order = OrderKey(canvas->sorting_layer, canvas->sorting_order);
      }
    } else if (!component->Enabled()) {
      continue;
    } else if (auto* group = dynamic_cast<CanvasGroup*>(component)) {
      state.alpha = group->ignore_parents ? group->alpha : state.alpha * group->alpha;
    } else if (auto* nudge = dynamic_cast<Nudge*>(component)) {
      // The 0 as fourth part leaves out the object's position: only rotation and scale act on the
      // nudge.
      state.nudge += Vec3(object.ToWorld() * Vec4(nudge->by, 0, 0));
      // Otherwise only the children are moved, and this object keeps the nudge it came with.
      if (nudge->itself) own_nudge = state.nudge;
    } else if (dynamic_cast<Mask*>(component)) {
      masks_.push_back({&object, state.mask});
      state.mask = static_cast<int>(masks_.size()) - 1;
    }
  }
  if (state.alpha > 0 && draws) {
    for (Component* component : object.Components()) {
      if (!(component->Traits() & Component::kDraws) || !component->Running()) continue;
      auto* drawable = static_cast<Drawable*>(component);
      const bool own = state.canvas < 0 || drawable->own_sorting;
      entries_.push_back({drawable,
                          own ? OrderKey(drawable->sorting_layer, drawable->sorting_order) : state.order,
                          entries_.size(), state.alpha, state.mask, state.canvas, own_nudge});
    }
  }
  // Done even at alpha 0, since a group below that ignores its parents can be visible again.
  for (const Object* child : object.Children()) Collect(*child, state);
}

bool ScenePainter::ClipOf(int mask, DrawList& out, Rect& clip) const {
  clip = {};
  bool first = true;
  for (; mask >= 0; mask = masks_[mask].above) {
    // Borrows the list's place to project the corners. The caller has to set its own place
    // afterwards.
    out.SetPlace(masks_[mask].rect->ToWorld());
    const Rect rect = masks_[mask].rect->LocalRect();
    // The clip is the upright box around all four corners, so a rotated mask lets through more
    // than its own shape.
    Vec2 from(1e9f), to(-1e9f);
    for (Vec2 corner :
         {rect.min, rect.Max(), Vec2(rect.min.x, rect.Max().y), Vec2(rect.Max().x, rect.min.y)}) {
      const Vec2 point = out.ToScreen(corner);
      from = glm::min(from, point);
      to = glm::max(to, point);
    }
    from = glm::round(from);
    to = glm::round(to);
    // Nested masks leave only what they share: 0 to 100 and 60 to 150 make 60 to 100.
    if (!first) {
      from = glm::max(from, clip.min);
      to = glm::min(to, clip.Max());
    }
    first = false;
    if (from.x >= to.x || from.y >= to.y) return false;
    clip = {from, to - from};
  }
  return true;
}

void ScenePainter::DrawEntries(DrawList& out, const Camera* camera) {
  int mask = -1;
  bool seen = true;
  Rect clip;
  for (const Entry& entry : entries_) {
    if (entry.canvas >= 0) {
      const Shown& shown = canvases_[entry.canvas];
      // A camera skips overlays and canvases meant for another camera; a canvas in the world
      // without a camera is seen by all. The round without a camera takes overlays only.
      if (camera ? shown.overlay || (shown.camera && shown.camera != camera) : !shown.overlay) continue;
    } else if (!camera) {
      continue;
    }
    const Object& object = entry.drawable->Object();
    const int layer = entry.canvas >= 0 ? canvases_[entry.canvas].canvas->LayerOf(object) : object.Layer();
    // One bit per layer: layer 3 needs the bit with the value 8.
    if (camera && !(camera->culling_mask >> layer & 1)) continue;
    // Entries in a row often share a mask, so its clip is worked out only on a change. It depends
    // on the view and is not kept between cameras.
    if (entry.mask != mask) {
      mask = entry.mask;
      seen = ClipOf(mask, out, clip);
    }
    if (!seen) continue;
    out.clip = clip;
    out.tint = Color(1, 1, 1, entry.alpha);
    out.snaps = entry.canvas >= 0 && canvases_[entry.canvas].canvas->mode != Canvas::Mode::World;
    if (entry.nudge == Vec3(0)) {
      out.SetPlace(object.ToWorld());
    } else {
      Mat4 place = object.ToWorld();
      // Added to the translation column, which moves the drawable in the world without turning it.
      place[3] += Vec4(entry.nudge, 0);
      out.SetPlace(place);
    }
    try {
      entry.drawable->Draw(out);
    } catch (const std::exception& error) {
      LogError("{} failed to draw: {}", Describe(*entry.drawable), error.what());
    } catch (...) {
      LogError("{} failed to draw", Describe(*entry.drawable));
    }
  }
}

void ScenePainter::Paint(const World& world, DrawList& out, std::vector<Pass>& passes) {
  out.Clear();
  passes.clear();
  entries_.clear();
  masks_.clear();
  canvases_.clear();
  for (const Object* root : world.Roots()) Collect(*root, {});
  // The place in the tree breaks ties and is different for every entry, so the result does not
  // depend on a stable sort.
  const auto key = [](const Entry& entry) { return std::pair(entry.order, entry.place); };
  if (!std::ranges::is_sorted(entries_, {}, key)) std::ranges::sort(entries_, {}, key);

  const auto draw = [&](Pass pass, const Camera* camera, const Mat4& view_projection) {
    pass.first_batch = out.batches.size();
    out.SetView(view_projection, pass.pixels);
    DrawEntries(out, camera);
    pass.batch_count = out.batches.size() - pass.first_batch;
    passes.push_back(std::move(pass));
  };
  cameras_.assign(Camera::All().begin(), Camera::All().end());
  // Cameras with a target go first, so their textures are ready when the others show them.
  for (const bool into_texture : {true, false}) {
    for (Camera* camera : cameras_) {
      if ((camera->target != nullptr) != into_texture) continue;
      // Called before the camera's values are read, so what it changes counts for this frame.
      camera->OnPreCull();
      draw({camera->target, camera->PixelRect(), camera->clears, camera->clear_color}, camera,
           camera->Projection() * camera->View());
    }
  }
  const Vec2 screen = ScreenSize();
  // Overlays get one unit per pixel and a pass that does not clear, on top of the cameras'
  // picture.
  draw({nullptr, {Vec2(0), screen}}, nullptr, glm::orthoLH_NO(0.0f, screen.x, 0.0f, screen.y, -1e4f, 1e4f));
}

}  // namespace engine
