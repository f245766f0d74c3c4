#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/draw_list.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/ease.h"

namespace Game {

/// The parts of a paper figure, which hang on joints and turn from pose to pose. Templates write what it does
/// like other animations, each step with its seconds and the pose it leads to:
///
///   Movements="Atk: 0.12 back ease OutQuad; 0.13 blow ease InQuad; 0.3 stand | Idle loop: ..."
///
/// A step without seconds takes none, unless its movement is as long as another one: see GameActor.
class Limbs {
 public:
  /// What a pose changes at a part. Pictures have their y downwards, turns are clockwise.
  struct Joint {
    engine::Vec2 move{0};
    float turn = 0;  // degrees
    engine::Vec2 scale{1};
    float depth = 0, shown = 1;

    bool operator==(const Joint&) const = default;
  };
  struct Part {
    int holder = -1;        // what it hangs on, an earlier part
    engine::Vec2 at{0};     // where, and of the first ones from the middle of the picture
    float depth = 0;        // who has more lies on top
    engine::Rect sheet{};   // its place there, in design pixels; empty when it only holds others
    engine::Vec2 joint{0};  // in that place
  };
  using Pose = std::vector<Joint>;
  struct Body {
    std::vector<Part> parts;
    std::map<std::string, Pose, std::less<>> poses;
  };
  struct Step {
    float seconds = 0;
    std::string pose;
    engine::Ease ease = engine::Ease::Linear;
  };
  struct Movement {
    std::string name;
    bool loops = false;
    std::vector<Step> steps;
  };

  /// Whom the asset `joints` tells of, cut from the picture `sheet`, where all parts lie side by side. Nobody
  /// when one of them is missing.
  void Become(const std::string& joints, const std::string& sheet);
  void BecomeNobody();
  /// Has the body and the pose of another one, and goes on from there.
  void TakeOver(const Limbs& other);
  /// From the pose it has now. False when it knows no such movement.
  bool Play(std::string_view movement);
  const Body* body() const { return body_.get(); }
  const engine::SpritePtr& sheet() const { return sheet_; }
  const Pose& pose() const { return now_; }

  bool IsMoving() const { return playing_; }
  /// Moves on by so many seconds.
  void Advance(float delta);
  bool HasPose() const { return body_ && !now_.empty(); }
  /// `middle` is that of the pictures from which the parts were cut, `scale` leads from their pixels to the
  /// units there.
  void DrawParts(engine::DrawList& out, engine::Vec2 middle, engine::Vec2 scale, engine::Color color,
                 const engine::MaterialPtr& material) const;

  std::vector<Movement> Movements;
  float PassTime = 0;  // seconds since the present step began

 private:
  void EnterStep(size_t step);

  std::shared_ptr<const Body> body_;
  engine::SpritePtr sheet_;
  Pose from_, now_;
  const Movement* playing_ = nullptr;
  size_t step_ = 0;
  const Pose* to_ = nullptr;    // where the present step leads
  std::vector<size_t> moving_;  // the parts that lie otherwise there
};

bool Parse(std::string_view text, std::vector<Limbs::Movement>& out);

}  // namespace Game
