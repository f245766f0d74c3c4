/*
 * Throws, moves and draws short-lived particles that are kept in the local space of their object.
 * Play resets the clock; LateUpdate then carries the particles along if the object has moved, ages
 * them, throws the new ones that burst and rate call for, and reports once when nothing is left.
 * Draw only reads the particles and turns each into a folded scrap, a sprite or a sliver. The
 * clock, the fraction of a particle still owed and the flag for the report last from frame to
 * frame, so the order of steps in LateUpdate matters.
 */
#include "engine/motion/particles.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/world.h"

namespace engine {

DESCRIBED(ParticleSystem)

namespace {

constexpr float kFold = 0.5f;       // radians by which each half of a scrap is bent up
constexpr float kFoldsAway = 0.8f;  // share of its life after which a scrap closes
// Of length 1, so that its dot product with a unit normal is a plain cosine.
const Vec3 kLight = glm::normalize(Vec3(-0.4f, 0.7f, -0.6f));

Vec2 Direction(float degrees) {
  return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))};
}

/// Paper in shade falls towards plum.
Color Lit(Color color, float light) {
  // Light 1 leaves the colour as it is; light 0 keeps 0.62 of red, 0.52 of green and 0.6 of blue.
  return {color.r * (0.62f + 0.38f * light), color.g * (0.52f + 0.48f * light),
          color.b * (0.6f + 0.4f * light), color.a};
}

}  // namespace

bool Parse(std::string_view text, ParticleShape& out) {
  // In the order of ParticleShape, as the position found becomes the value.
  constexpr std::array<std::string_view, 3> kNames = {"scrap", "spark", "sprite"};
  const auto found = std::ranges::find(kNames, text);
  if (found == kNames.end()) return false;
  out = static_cast<ParticleShape>(found - kNames.begin());
  return true;
}

ParticleSystem::ParticleSystem() {
  static unsigned made = 0;
  random_.seed(++made);  // neighbours differ, every run of the program is the same
}

float ParticleSystem::Between(Vec2 range) {
  // The library's own distribution takes a logarithm for each number.
  constexpr auto kLeast = std::minstd_rand::min(), kMost = std::minstd_rand::max();
  // The lowest number drawn gives range.x and the highest range.y; a pair in falling order works
  // as well.
  return range.x +
         (range.y - range.x) * (static_cast<float>(random_() - kLeast) / static_cast<float>(kMost - kLeast));
}

void ParticleSystem::Play() {
  particles_.clear();
  playing_ = true;
  told_ = false;
  time_ = owed_ = 0;
  // Starts from the present place, so that a move made before Play does not shift the first
  // particles.
  before_ = Object().ToWorld();
}

void ParticleSystem::Stop(bool clear) {
  playing_ = false;
  if (!clear) return;
  particles_.clear();
  // Clearing counts as told, so OnStopped is not called; a stop that lets particles fly leaves the
  // call to LateUpdate.
  told_ = true;
}

void ParticleSystem::Throw(int count) {
  // With no room left the count is 0 or less and the loop does not run. What exceeds the limit is
  // dropped, as LateUpdate takes the full number off owed_ all the same.
  count = std::min(count, most - static_cast<int>(particles_.size()));
  for (int i = 0; i < count; ++i) {
    Particle particle;
    const float way = angle + Between({-spread / 2, spread / 2});
    particle.position = {Between({-area.x / 2, area.x / 2}), Between({-area.y / 2, area.y / 2}), 0};
    particle.way = Vec3(Direction(way) * Between(speed), 0);
    if (!colors.empty()) particle.color = colors[random_() % colors.size()];
    particle.age = 0;
    // Kept above 0 because drawing divides the age by it.
    particle.life = std::max(Between(life), 0.01f);
    particle.size = Between(width);
    particle.turn = Between({0, 360});
    particle.spin = Between(spin);
    particle.tumble = Between({0, 360});
    particle.flutter = particle.spin * 2.3f;
    particles_.push_back(particle);
  }
}

void ParticleSystem::Move(float seconds) {
  // A power of the time makes the loss independent of the frame rate: with drag 0.5 one second
  // keeps 0.5, and two halves of a second keep 0.707 each, again 0.5.
  const float kept = std::pow(1 - std::clamp(drag, 0.0f, 1.0f), seconds);
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.way *= kept;
    particle.way.y -= gravity * seconds;
    particle.position += particle.way * seconds;
    particle.turn += particle.spin * seconds;
    particle.tumble += particle.flutter * seconds;
  }
  // Whatever remains has an age below its life, so the share used in Draw stays under 1.
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleSystem::LateUpdate() {
  const float seconds = real_time ? World::Get().Time.real_delta : World::Get().Time.delta;
  if (world) {
    const Mat4 now = Object().ToWorld();
    if (now != before_) {
      // Leads from the old local space over the world into the new one. If the object moves 10 to
      // the right, a particle's local x falls by 10 and it stays in place. The 0 in the fourth
      // place below keeps the shift out of the speed.
      const Mat4 back = glm::inverse(now) * before_;
      for (Particle& particle : particles_) {
        particle.position = Vec3(back * Vec4(particle.position, 1));
        particle.way = Vec3(back * Vec4(particle.way, 0));
      }
      before_ = now;
    }
  }
  // Comes before the throwing, so new particles are first drawn at age 0 where they were thrown.
  Move(seconds);
  if (playing_) {
    // A value below 0 means that round 0 has not begun, either at the very start or during the
    // delay.
    const float from = time_ > 0 ? time_ - delay : -1;
    time_ += seconds;
    const float to = time_ - delay;
    const float span = std::max(duration, 0.01f);
    // One burst for each start of a round that the step has reached: looping with a span of 1, a
    // step from 0.9 to 2.1 throws for rounds 1 and 2.
    for (int round = from < 0 ? 0 : static_cast<int>(from / span) + 1;
         static_cast<float>(round) * span <= to && (loop || round == 0); ++round)
      Throw(burst);
    // Counts only the part of the step after the delay and, without loop, before the end of
    // duration. At rate 30 a step of 0.05 adds 1.5: one is thrown and 0.5 stays owed.
    owed_ += rate * std::max(std::min(to, loop ? to : duration) - std::max(from, 0.0f), 0.0f);
    // The small addition lets a sum that rounding left just under a whole number count as whole.
    const float whole = std::floor(owed_ + 1e-4f);
    Throw(static_cast<int>(whole));
    owed_ -= whole;
    playing_ = loop || to < duration;
  }
  // told_ is set before the call, so a listener may call Play, which clears it again for the new
  // run.
  if (IsAlive() || std::exchange(told_, true)) return;
  OnStopped();
}

void ParticleSystem::Draw(DrawList& out) {
  static const MaterialPtr adds = MakeMaterial("additive");
  const MaterialPtr& with = material || !additive ? material : adds;
  for (const Particle& particle : particles_) {
    const float age = particle.age / particle.life;
    const Color over = color_over.At(age);
    const Color shown{color.r * particle.color.r * over.r, color.g * particle.color.g * over.g,
                      color.b * particle.color.b * over.b, color.a * particle.color.a * over.a};
    const float now = particle.size * (width_over.Empty() ? 1 : width_over.At(age));
    if (shape == ParticleShape::Scrap) {
      DrawScrap(out, particle, now, shown, with);
      continue;
    }
    // Never shorter than the width: at speed 200 a trail of 0.1 draws 20 units.
    const float length = std::max(now, glm::length(particle.way) * trail);
    // A particle at rest has no direction to normalize, so its turn is used instead.
    const Vec2 along =
        trail > 0 && particle.way != Vec3(0) ? glm::normalize(Vec2(particle.way)) : Direction(particle.turn);
    const Vec2 across(-along.y, along.x);
    const Vec2 at(particle.position);
    const Vec2 far = along * length * 0.5f, wide = across * now * 0.5f;
    if (shape == ParticleShape::Sprite && sprite) {
      const Rect& region = sprite->region;
      const Vec2 end = region.Max();
      // The corners on the lower side take the region's largest y, which keeps the picture upright
      // at turn 0.
      const DrawList::Point corners[4] = {{at - far - wide, {region.min.x, end.y}, shown},
                                          {at + far - wide, end, shown},
                                          {at + far + wide, {end.x, region.min.y}, shown},
                                          {at - far + wide, region.min, shown}};
      static constexpr uint32_t kTriangles[] = {0, 1, 2, 0, 2, 3};
      out.Triangles(corners, kTriangles, sprite->texture, with);
    } else {
      // A sliver, brighter on its upper side.
      const Vec3 begin(at - far, 0), end(at + far, 0);
      out.Sheet(std::array{begin, end, Vec3(at + wide, 0)}, shown, with);
      out.Sheet(std::array{end, begin, Vec3(at - wide, 0)}, Lit(shown, 0.2f), with);
    }
  }
}

/// Two halves of card joined at a fold, each lit by the way it faces. At its end it closes like a book.
void ParticleSystem::DrawScrap(DrawList& out, const Particle& particle, float size, Color color,
                               const MaterialPtr& with) const {
  const float age = particle.age / particle.life;
  const bool closing = width_over.Empty() && age > kFoldsAway;
  // From 1 down to 0 over the last fifth of the life: at age 0.9 it is 0.5.
  const float open = closing ? (1 - age) / (1 - kFoldsAway) : 1;
  const Vec2 along = Direction(particle.turn);
  const Vec3 fold(along, 0);
  const Vec3 side(-along.y, along.x, 0);
  const Vec3 up(0, 0, -1);
  const Vec3 half = fold * size * 0.5f;
  for (const float wing : {1.0f, -1.0f}) {
    // As open goes to 0 each wing bends to a quarter turn from the tumbling plane, and the factor
    // wing in out_to then makes both point the same way, fold closed.
    const float bend =
        glm::radians(particle.tumble) + wing * (kFold + (1 - open) * (glm::half_pi<float>() - kFold));
    const Vec3 out_to = (side * std::cos(bend) + up * std::sin(bend)) * wing;
    const Vec3 faces = glm::normalize(glm::cross(fold, out_to));
    // The absolute value lights a wing alike from either side.
    const float light = std::abs(glm::dot(faces, kLight));
    const Vec3 edge = out_to * size * 0.42f;
    const Vec3& at = particle.position;
    out.Sheet(std::array{at - half, at + half, at + half * 0.8f + edge, at - half * 0.9f + edge},
              Lit(color, light), with);
  }
}

}  // namespace engine
