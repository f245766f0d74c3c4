/*
 * Helps with the tree of scene objects and adapts cameras and rectangles to device and screen. The
 * tree helpers accept null objects and work depth first. The perspective adapter remembers the
 * projection in Awake and derives a new one from it each LateUpdate. The rectangle adapter runs
 * from Start and every Update, but rests once it has settled for a screen size.
 */
#include "ui/parts/object_tools.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "foundation/server_state.h"

namespace Game {

DESCRIBED(GameObjectData)
DESCRIBED(CameraPlatformAdapt)
DESCRIBED(PerspectiveResolutionAdapt)
DESCRIBED(UIResolutionAdapt)

void GameObjectExpand::AddChild(engine::Object* parent, engine::Object* child, bool takeOldTransform) {
  if (!parent || !child) return;
  child->SetParent(parent);
  if (!takeOldTransform) child->ResetLocal();
  child->SetLayer(parent->Layer());
}

void GameObjectExpand::ReplaceLayerInChildren(engine::Object* go, int layer) {
  if (!go) return;
  go->SetLayer(layer);
  // A child of layer 1 keeps its layer, and the walk does not enter it, so what hangs below it
  // stays unchanged too.
  for (engine::Object* child : go->Children())
    if (child->Layer() != 1) ReplaceLayerInChildren(child, layer);
}

engine::Object* GameObjectExpand::Clone(const engine::Object* go) {
  return go ? engine::Template::Of(*go)->Make() : nullptr;
}

engine::Object* TransformExtensions::findRecursively(engine::Object* current, std::string_view childName) {
  if (!current) return nullptr;
  // Find comes before the object's own name, so a child wins over a parent that is named the same.
  if (engine::Object* child = current->Find(childName)) return child;
  if (current->Name() == childName) return current;
  for (engine::Object* child : current->Children())
    if (engine::Object* found = findRecursively(child, childName)) return found;
  return nullptr;
}

void TransformExtensions::attach(engine::Object* me, engine::Object* parent) {
  if (me) me->SetParent(parent);
}

void CameraPlatformAdapt::Awake() {
  auto* camera = Get<engine::Camera>();
  if (!camera) return;
  camera->allows_hdr = SystemCap::IsSupportHDR();
  camera->allows_msaa = false;
  if (!camera->allows_hdr)
    engine::LogWarning(
        "CameraPlatformAdapt warning, this hardware do not support wide bit texture, close HDR and MSAA.");
}

void PerspectiveResolutionAdapt::Awake() {
  camera_ = Get<engine::Camera>();
  if (camera_) orginProjection = camera_->Projection();
}

void PerspectiveResolutionAdapt::LateUpdate() {
  if (!camera_) return;
  const engine::Vec2 screen = engine::ScreenSize();
  const float aspect = screen.x / screen.y;
  const float t = std::tan(glm::radians(camera_->field_of_view * 0.5f));
  // Starts from the remembered matrix, not from the last result, and replaces just the two scales;
  // the depth terms stay as they were.
  engine::Mat4 projection = orginProjection;
  if (aspect < Narrowest) {
    // The horizontal scale stays at that of Narrowest and the view grows in height instead. With a
    // field of view of 60 degrees and a 4:3 screen, t is 0.577, the scales become about 0.974 and
    // 1.299, where the height alone would give 1.732.
    projection[0][0] = 1 / (t * Narrowest);
    projection[1][1] = aspect * projection[0][0];
  } else {
    projection[0][0] = 1 / (aspect * t);
    projection[1][1] = 1 / t;
  }
  camera_->projection = projection;
}

void UIResolutionAdapt::ResetResolutionByResolution(AdaptType type) {
  const engine::Vec2 screen = engine::ScreenSize();
  const float W = screen.x, H = screen.y, R = 1.7777778f;
  // A new screen size undoes the settled state; with the same size a settled rectangle is left
  // alone, whatever the type asked for.
  if (W != screenWdth_ || H != screenHeight_)
    isFix_ = false;
  else if (isFix_)
    return;
  engine::Object& rect = Object();
  if (!rect.IsRect() || W <= 0 || H <= 0) return;

  float anchor_min = rect.AnchorMin().x, anchor_max = rect.AnchorMax().x;
  // Offsets are the distances of the left and right edge from their anchors.
  float left = rect.AnchoredPosition().x - rect.SizeDelta().x * rect.Pivot().x;
  float right = left + rect.SizeDelta().x;
  const float ratio = W / H;
  if (type == RevertScale1280x720P) {
    if (ratio < R) return;
    // The anchors reach beyond the parent by the surplus width: a ratio of 2 gives 0.125 extra, so
    // -0.0625 and 1.0625. The offsets stay.
    const float extra = ratio / R - 1;
    anchor_min = -extra / 2;
    anchor_max = 1 + extra / 2;
  } else if (ratio < R) {
    // For 1024 by 768 the scale is 0.75, left is -160 and right is 161.
    const float scale = W / (H * R);
    rect.SetLocalScale(scale);
    left = (1 - scale) * -0.5f * 1280;
    right = (1 - scale) * 0.5f * 1280 + 1;
  } else {
    rect.SetLocalScale(1);
    // Only 160 of each 280 surplus units widen the content. 1560 by 720 gives a width of 1440, a
    // share of 0.923 and anchors at about 0.038 and 0.962; 1280 by 720 gives exactly 0 and 1.
    const float width = (W * 720 / H - 1280) * 160 / 280 + 1280;
    const float share = width / 720 * H / W;
    anchor_min = (1 - share) * 0.5f;
    anchor_max = 1 - anchor_min;
    left = right = 0;
  }
  if (!IgnoreSafeArea) {
    rect.SetAnchors({anchor_min, rect.AnchorMin().y}, {anchor_max, rect.AnchorMax().y});
    rect.SetSizeDelta({right - left, rect.SizeDelta().y});
    // Turns the edges back into a position at the pivot, the reverse of how left was read above.
    // Size has to follow the same two edges.
    rect.SetAnchoredPosition({left + (right - left) * rect.Pivot().x, rect.AnchoredPosition().y});
  }
  const bool narrow = type == To1280x720P && ratio < R;
  // A narrow screen is never marked as settled, so scale and offsets are set again on every
  // Update.
  if (narrow) return;
  screenWdth_ = W;
  screenHeight_ = H;
  isFix_ = true;
}

}  // namespace Game
