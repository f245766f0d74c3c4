/*
 * Gives a bust picture its joints by name and plays its movements, one for entering, one for
 * resting and one for a tap. Update follows a change of sprite first, then the button, then falls
 * back to rest_ before it moves time on, so that a movement started in this frame also advances in
 * it.
 */
#include "ui/parts/living_portrait.h"

#include <algorithm>
#include <utility>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(LivingPortrait)

void LivingPortrait::BecomeShown() {
  constexpr std::string_view kBust = "_bust";
  known_ = sprite;
  Become(nullptr);
  const size_t end = sprite ? sprite->name.find(kBust) : std::string::npos;
  if (end == std::string::npos) return;
  const std::string bust = sprite->name.substr(0, end + kBust.size());
  AssetBundleManager& assets = AssetBundleManager::Instance();
  if (const auto joints = assets.LoadAsset<TextAsset>(assets.FindPath(bust + "_joints")))
    Become(ReadBody(joints->text, engine::FindSprite(bust + "_parts")));
  rest_ = sprite->name.size() > bust.size() ? sprite->name.substr(bust.size() + 1) : "calm";
  Play(rest_ + ".enters");
}

void LivingPortrait::Update() {
  if (sprite != known_) BecomeShown();
  const bool pressed = Touched && Touched->Pressed();
  // The answer comes on release: pressed_ still holds the last frame's state when it is compared
  // with the present one.
  if (std::exchange(pressed_, pressed) && !pressed) Play(rest_ + ".tapped");
  if (!IsMoving()) Play(rest_);
  Advance(engine::World::Get().Time.delta);
}

void LivingPortrait::Draw(engine::DrawList& out) {
  if (!HasPose() || sprite != known_) return Image::Draw(out);
  const engine::Rect place = Object().LocalRect();
  const engine::Vec2 natural = sprite->VisibleSize(), room = place.size / natural;
  // The smaller ratio keeps the whole picture inside: 200 by 100 in a place of 100 by 100 is drawn
  // at 0.5.
  const float scale = std::min(room.x, room.y);
  const engine::Vec2 size = natural * scale;
  DrawParts(out, place.min + (place.size - size) * Object().Pivot() + size * 0.5f, engine::Vec2(scale),
            ShownColor(), material);
}

}  // namespace Game
