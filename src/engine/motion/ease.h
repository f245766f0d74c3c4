#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

/// How a change is spread over its time.
enum class Ease : uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,  // what a tween without an ease uses
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce,
};

/// Share of the change reached at share `t` of the time; both from 0 to 1, some eases overshoot between.
float ApplyEase(Ease ease, float t);

/// By its name, "OutQuad".
bool Parse(std::string_view text, Ease& out);

}  // namespace engine
