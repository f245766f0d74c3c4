#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/value.h"
#include "engine/motion/curve.h"
#include "engine/motion/ease.h"

namespace engine {

/// Keyframe clips and the rules by which one follows another. Parsed once, played by any number of Animators.
///
///   <animation>                                      begins with its first state
///     <state name="idle" length="2" loop="1">
///       <part name="Badge" scale="0 1; 1 1.1; 2 1"/>
///       <go to="show" when="show"/>                  a trigger or bool that is set
///       <go to="hide" when="status=2, !locked"/>     an int that has this value, and a bool that is not set
///     </state>
///     <state name="show" length="0.5" speed="1">     without a length: up to its last key or mark
///       <part name="Panel/Title" y="0 -200; 0.3 0" alpha="0 0; 0.2 1" ease="OutBack"/>
///       <part color="0 #ffffff; 0.3 lamp" sprite="0 icon.star; 0.2 icon.coin"/>
///       <mark at="0.3" call="PlayAnimFinish(3)"/>    a method of the nearest component above that has it
///       <go to="idle"/>                              without a condition: when it has played once
///     </state>
///     <go to="hide" when="hide"/>                    from every state
///   </animation>
///
/// A part names an object below the Animator's own (path or name; none: the own one). Its properties:
///   x y z                  local position; for rectangles x and y count from their anchors
///   scale scale-x scale-y  turn turn-x turn-y (degrees; turn is about z)   width height
///   alpha                  of the CanvasGroup, else of the Drawable
///   color sprite           of the Drawable
///   active                 0 or 1
///   Type.field             a described field of one more component
/// Keys are "time value" joined by ';'. Numbers pass smoothly through their keys, or from each to the next by
/// `ease`; texts and switches keep each value until the next key.
class Animation {
 public:
  struct Track {
    std::string part;
    std::string property;
    std::optional<Ease> ease;
    Curve numbers;                                     // when all its keys are numbers
    ColorRamp colors;                                  // of "color"
    std::vector<std::pair<float, std::string>> texts;  // otherwise
  };
  struct Mark {
    float at = 0;
    std::string method;
    std::vector<Value> arguments;
  };
  struct Condition {
    std::string parameter;
    int value = 1;
    bool exact = false;  // must have this value; otherwise any but 0 will do
    bool unless = false;
  };
  struct Way {
    std::string to;
    std::vector<Condition> when;
  };
  struct State {
    std::string name;
    float length = 0;
    float speed = 1;
    bool loop = false;
    std::vector<Track> tracks;
    std::vector<Mark> marks;  // by time
    std::vector<Way> ways;
  };

  /// None when `xml` cannot be read; every fault is logged with `name` and its line.
  static std::shared_ptr<const Animation> Parse(std::string_view xml, std::string name);

  const State* Find(std::string_view state) const;

  std::string name;
  std::vector<State> states;
  std::vector<Way> from_all;
};
using AnimationPtr = std::shared_ptr<const Animation>;

/// Finds an animation by resource key or asset path; none and one log line when it is missing.
void SetAnimationSource(std::function<AnimationPtr(std::string_view name)> source);
AnimationPtr FindAnimation(std::string_view name);

/// Template attribute `animation="UI_Battle_Turn_Anim"`.
bool Parse(std::string_view text, AnimationPtr& out);

}  // namespace engine
