/*
 * Dresses a shared effect for one card and carries its Flight object along an arc. FlyTo fixes
 * both ends and places it at once; Update then places it anew each frame from PassTime alone, so
 * no error adds up on the way.
 */
#include "battle/perform/card_effect.h"

#include <fmt/format.h>

#include <array>
#include <cmath>
#include <string_view>

#include "config/hero_tables.h"
#include "engine/core/object.h"
#include "foundation/constant.h"

namespace Game {

DESCRIBED(CardEffect)

namespace {

constexpr std::array<std::string_view, 5> kBursts{"fx.burst.defense", "fx.burst.physic", "fx.burst.magic",
                                                  "fx.burst.assist", "fx.burst.export"};
constexpr float kAhead = 0.01f;  // seconds by which it looks where it goes

}  // namespace

void CardEffect::ShowCard(int card) {
  const engine::SpritePtr thing =
      Things.empty() && Swarms.empty() ? nullptr : engine::FindSprite(fmt::format("Thing_{}", card));
  for (const auto& picture : Things)
    if (picture) picture->sprite = thing;
  for (const auto& swarm : Swarms)
    if (swarm) swarm->sprite = thing;
  // Without its last digit the card id is the hero's: 10031 gives 1003.
  const auto* hero = Cfg_Hero_JsonReader::GetConfig(card / 10);
  if (!hero) return;  // equipment and items belong to no class
  const engine::SpritePtr burst = engine::FindSprite(Constant::Pick(kBursts, hero->heroType));
  for (const auto& picture : Bursts)
    if (picture) picture->sprite = burst;
}

void CardEffect::FlyTo(engine::Vec3 target) {
  const engine::Vec3 side = Object().LocalScale();  // mirrored for the rival
  from_ = (FromAbove ? target : Object().Position()) + SetsOut * side;
  to_ = target;
  Move();
}

void CardEffect::Update() {
  Move();
  SelfRecycle::Update();
}

engine::Vec3 CardEffect::PlaceAt(float time) const {
  const float share = Way.At(time);
  // The added height is 0 at both ends and the full Arc halfway. With an Arc of 2, a share of 0.25
  // gives 4 * 2 * 0.25 * 0.75 = 1.5.
  return glm::mix(from_, to_, share) + engine::Vec3(0, 4 * Arc * share * (1 - share), 0);
}

void CardEffect::Move() {
  if (!Flight) return;
  const engine::Vec3 place = PlaceAt(PassTime);
  Flight->SetPosition(place);
  const engine::Vec3 way = PlaceAt(PassTime + kAhead) - place;
  // When it stands still there is no direction, and the last angle stays. The angle is local, so x
  // is multiplied by the scale: under a scale of -1, flying left comes out as 0 degrees.
  if (Aims && (way.x != 0 || way.y != 0))
    Flight->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x * Object().LocalScale().x))});
}

}  // namespace Game
