#pragma once

#include <random>
#include <vector>

#include "engine/core/signal.h"
#include "engine/graphics/drawable.h"
#include "engine/motion/curve.h"

namespace engine {

enum class ParticleShape { Scrap, Spark, Sprite };
bool Parse(std::string_view text, ParticleShape& out);  // "scrap"

/// Throws small things about: scraps of folded paper that tumble, sparks that fly, or sprites.
/// Lengths are in local units: design pixels on a canvas, world units on the stage. Plays from its start
/// whenever it is shown.
class ParticleSystem : public Drawable {
 public:
  float duration = 1;  // seconds in which it throws
  bool loop = false;
  float delay = 0;
  int burst = 0;          // at once, at the start of each duration
  float rate = 0;         // a second
  int most = 200;         // alive at once
  Vec2 area{0};           // thrown from anywhere in a rectangle of this size
  Vec2 life{0.8f, 1.2f};  // seconds, from and to; so are the other pairs
  Vec2 speed{0};
  float angle = 90;    // degrees: 90 throws up
  float spread = 360;  // as wide a fan
  Vec2 width{12, 20};
  Vec2 spin{-180, 180};       // degrees a second
  float gravity = 0;          // pulls down, in units a second and second
  float drag = 0;             // share of the speed lost in a second
  Curve width_over;           // factors over the life, from 0 to 1; empty: full size, folding away at the end
  ColorRamp color_over;       // over the life, times the own colour; empty: full colour throughout
  std::vector<Color> colors;  // one of these for each, times the two above
  ParticleShape shape = ParticleShape::Scrap;
  SpritePtr sprite;
  bool additive = false;   // light adds up; the default material only
  bool world = false;      // what has been thrown stays behind when the object moves on
  bool real_time = false;  // goes on while the game is held
  float trail = 0;         // sparks and sprites are drawn out along their way, by this many seconds of it

  void Play();
  /// What flies goes on, unless it is cleared away.
  void Stop(bool clear = false);
  bool IsAlive() const { return playing_ || !particles_.empty(); }

  Signal<> OnStopped;  // all gone after its duration or a stop

  ParticleSystem();
  void OnEnable() override { Play(); }
  void OnDisable() override { Stop(true); }
  void LateUpdate() override;
  void Draw(DrawList& out) override;

  DESCRIBE(ParticleSystem, Drawable,
           FIELDS(duration, loop, delay, burst, rate, most, area, life, speed, angle, spread, width, spin,
                  gravity, drag, width_over, color_over, colors, shape, sprite, additive, world, real_time,
                  trail, OnStopped))

 private:
  struct Particle {
    Vec3 position, way;  // way: units a second
    Color color;
    float age, life, size;
    float turn, spin;       // degrees
    float tumble, flutter;  // scraps turn about their fold, too
  };
  float Between(Vec2 range);
  void Throw(int count);
  void Move(float seconds);
  void DrawScrap(DrawList& out, const Particle& particle, float size, Color color,
                 const MaterialPtr& with) const;

  bool playing_ = false;
  bool told_ = true;  // OnStopped has been called since the last Play
  float time_ = 0;    // since Play
  float owed_ = 0;    // particles of the rate, not thrown yet
  std::vector<Particle> particles_;
  std::minstd_rand random_;
  Mat4 before_{1};  // where the object stood in the last frame
};

}  // namespace engine
