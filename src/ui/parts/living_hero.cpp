/*
 * Chooses a jointed body by the name of the current picture and keeps it moving. Update looks for
 * a new body whenever sprite differs from known_, starts rest_ again once nothing else runs, and
 * moves time on. FindBody sets rest_, which also begins the names of the entering and tapped
 * movements, such as "calm.tapped". Draw shows the parts while body and picture belong together,
 * else the plain picture.
 */
#include "ui/parts/living_hero.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(LivingHero)

/// "hero_1003_bust_striking", "hero_10031_figure" for him in a costume, or "draw.cast.1" for three at once.
void LivingHero::FindBody() {
  constexpr std::string_view kHero = "hero_", kBust = "_bust", kFigure = "_figure", kTroupe = "draw.cast.";
  const std::string_view name = sprite ? std::string_view(sprite->name) : "";
  AssetBundleManager& assets = AssetBundleManager::Instance();
  off_ = {0, 0};
  if (name.starts_with(kTroupe)) {
    Become(assets.FindPath(sprite->name + "_joints"), assets.FindPath(sprite->name + "_parts"));
    rest_ = "troupe";
  }
  if (!name.starts_with(kHero)) return;
  if (const size_t at = name.find(kBust); at != name.npos) {
    const std::string bust(name.substr(0, at + kBust.size()));
    Become(assets.FindPath(bust + "_joints"), assets.FindPath(bust + "_parts"));
    // Skips the underscore too: "hero_1003_bust_striking" rests as "striking", "hero_1003_bust" as
    // "calm".
    rest_ = name.size() > bust.size() ? name.substr(bust.size() + 1) : "calm";
  } else if (name.ends_with(kFigure)) {
    constexpr size_t kDigits = 4;  // of a hero; what follows them is the costume
    const std::string_view number = name.substr(kHero.size(), name.size() - kHero.size() - kFigure.size());
    // "hero_10031_figure" leaves "10031", so costume "1" and folder "char_h1003_s1";
    // "hero_1003_figure" gets costume "0".
    const std::string_view costume = number.size() > kDigits ? number.substr(kDigits) : "0";
    const std::string folder = fmt::format("char_h{}_s{}", number.substr(0, kDigits), costume);
    const std::string path = "assets/hotres/char/" + folder;
    assets.LoadAssetBundle(path + std::string(AssetBundleModel::AssetBundleSuffix));
    Become(path + "/" + folder + "_x0_puppet_asset.asset", path + "/" + folder + "_x0_puppet.png");
    rest_ = "figure";
    off_ = {-16, 20};
  }
}

void LivingHero::BecomeShown() {
  constexpr float kOutOfStep = 0.7f;
  static int count = 0;
  known_ = sprite;
  // FindBody can return without a new body, and the former one must not stay then.
  BecomeNobody();
  FindBody();
  if (Play(rest_ + ".enters") || !Play(rest_)) return;
  // The first to get here starts 0.7 seconds in, the sixth 4.2 and the seventh at 0, so that
  // figures shown together do not move in step.
  Advance(kOutOfStep * static_cast<float>(++count % 7));
}

void LivingHero::Start() {
  if (Touched) Touched->OnClick.Add(this, [this] { Play(rest_ + ".tapped"); });
}

void LivingHero::Update() {
  if (sprite != known_) BecomeShown();
  if (!IsMoving()) Play(rest_);
  Advance(engine::World::Get().Time.delta);
}

void LivingHero::Draw(engine::DrawList& out) {
  // A picture set after the last Update would otherwise be drawn with the parts of the one before.
  if (!HasPose() || sprite != known_) return Image::Draw(out);
  const engine::Rect place = Object().LocalRect();
  const engine::Vec2 natural = sprite->VisibleSize(), room = place.size / natural;
  const float scale = std::min(room.x, room.y);
  const engine::Vec2 size = natural * scale;
  DrawParts(out, place.min + (place.size - size) * Object().Pivot() + size * 0.5f + off_ * scale,
            engine::Vec2(scale), ShownColor(), material);
}

}  // namespace Game
