#pragma once

namespace engine {

// One small program for each material; the common ones are effects of the first, so that they can share a
// draw call. Colours are premultiplied throughout.

inline constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec4 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 effect;  // grey, additive, tint
out highp vec2 at;
out mediump vec4 wash;
out mediump vec4 look;
void main() {
  gl_Position = place;
  at = uv;
  wash = colour;
  look = effect;
}
)";

inline constexpr const char* kFragmentStart = R"(#version 300 es
precision mediump float;
uniform sampler2D picture;
uniform highp vec4 region;  // of the picture in its texture: from, size
uniform highp vec4 params[4];
in highp vec2 at;
in vec4 wash;
in vec4 look;
out vec4 result;
)";

inline constexpr const char* kColourShader = R"(
void main() {
  result = wash;
}
)";

inline constexpr const char* kPlainShader = R"(
void main() {
  result = texture(picture, at) * wash;
}
)";

inline constexpr const char* kEffectsShader = R"(
void main() {
  vec4 seen = texture(picture, at);
  vec4 c = seen * wash;
  c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), look.r);
  c.rgb = mix(c.rgb, wash.rgb * seen.a, look.b);
  c.a *= 1.0 - look.g;
  result = c;
}
)";

// A slanted gleam that passes over the picture while params[0].x goes from 0 to 1.
inline constexpr const char* kShineShader = R"(
void main() {
  vec4 c = texture(picture, at) * wash;
  highp vec2 inside = (at - region.xy) / region.zw;
  highp float distance = inside.x + 0.35 * inside.y - (params[0].x * 1.75 - 0.2);
  float gleam = smoothstep(0.12, 0.0, abs(distance));
  result = vec4(c.rgb + vec3(1.0, 0.95, 0.84) * gleam * 0.6 * c.a, c.a);
}
)";

// The colour holds hue, saturation and brightness to change by.
inline constexpr const char* kHsvShader = R"(
void main() {
  vec4 seen = texture(picture, at);
  vec3 change = wash.rgb / max(wash.a, 0.004);
  float angle = change.r * 6.2831853;
  const vec3 axis = vec3(0.57735027);
  vec3 turned = seen.rgb * cos(angle) + cross(axis, seen.rgb) * sin(angle) +
                axis * dot(axis, seen.rgb) * (1.0 - cos(angle));
  vec3 grey = vec3(dot(turned, vec3(0.3, 0.59, 0.11)));
  result = vec4(clamp(mix(grey, turned, change.g) * change.b, 0.0, seen.a), seen.a) * wash.a;
}
)";

// A shadow is cast in two steps, so that it is no darker where the parts of a figure lie over each other:
// they leave their share in the alpha of what is below them, and then all of it is darkened once.
inline constexpr const char* kShadeShader = R"(
void main() {
  result = vec4(0.0, 0.0, 0.0, 1.0 - texture(picture, at).a * wash.a);
}
)";

inline constexpr const char* kDarkenShader = R"(
void main() {
  result = vec4(0.0, 0.0, 0.0, 1.0);
}
)";

// Nine samples in a row, weighed like a bell; a second pass across completes it.
inline constexpr const char* kBlurShader = R"(
void main() {
  vec4 sum = texture(picture, at) * 0.1964825501511404;
  sum += (texture(picture, at + params[0].zw * 1.411764705882353) +
          texture(picture, at - params[0].zw * 1.411764705882353)) * 0.2969069646728344;
  sum += (texture(picture, at + params[0].zw * 3.2941176470588234) +
          texture(picture, at - params[0].zw * 3.2941176470588234)) * 0.09447039785044732;
  sum += (texture(picture, at + params[0].zw * 5.176470588235294) +
          texture(picture, at - params[0].zw * 5.176470588235294)) * 0.010381362401148057;
  result = sum * wash;
}
)";

}  // namespace engine
