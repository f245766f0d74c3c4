/*
 * Shades pixels in place with grain, a rim along edges and, for some kinds, light that fades with
 * distance. GivePaper goes row by row: it first works out a factor for each byte, in whole numbers
 * where kWhole stands for 1, and then multiplies the row by them. The grain is made once, at the
 * first call that needs it, and repeats every kSide pixels. Fading is worked out for columns and
 * rows apart, as a squared distance is the sum of both.
 */
#include "engine/assets/paper.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <random>

namespace engine {
namespace {

constexpr int kSide = 256;     // of the piece of paper that repeats
constexpr int kWhole = 1024;   // a light of 1
constexpr size_t kRim = 2;     // pixels that the edge is thick
constexpr int kRimShare = 80;  // how much light it catches

/// Soft clouds, fine specks and short fibres, as differences of light.
std::array<std::int16_t, kSide * kSide> MakeGrain() {
  std::array<float, kSide * kSide> sum{};
  std::minstd_rand dice(7);
  // From -1 to 1 in steps of 0.001. The fixed seed gives the same sequence in every run.
  const auto random = [&dice] { return static_cast<float>(dice() % 2001) / 1000 - 1; };
  // kSide is a power of two, so the mask wraps on both sides: 256 becomes 0 and -1 becomes 255. A
  // fibre that leaves at one edge comes in at the other.
  const auto at = [](int x, int y) {
    return static_cast<size_t>((y & (kSide - 1)) * kSide + (x & (kSide - 1)));
  };
  // Each layer has random points `cell` pixels apart and blends between them: 32 gives broad
  // clouds, 1 a value of its own for each pixel. The points wrap too, after 8 for a cell of 32, so
  // the tiles join without a seam.
  for (const auto& [cell, strength] : {std::pair(32, 9.0f), {8, 7.0f}, {2, 8.0f}, {1, 9.0f}}) {
    const int count = kSide / cell;
    std::vector<float> points(static_cast<size_t>(count * count));
    for (float& point : points) point = random();
    const auto point = [&](int x, int y) {
      return points[static_cast<size_t>(y % count * count + x % count)];
    };
    for (int y = 0; y < kSide; ++y)
      for (int x = 0; x < kSide; ++x) {
        const int left = x / cell, top = y / cell;
        // With a cell of 32, x = 40 lies a quarter of the way from point 1 to point 2.
        const float across = static_cast<float>(x % cell) / static_cast<float>(cell);
        const float down = static_cast<float>(y % cell) / static_cast<float>(cell);
        const float upper = std::lerp(point(left, top), point(left + 1, top), across);
        const float lower = std::lerp(point(left, top + 1), point(left + 1, top + 1), across);
        sum[at(x, y)] += strength * std::lerp(upper, lower, down);
      }
  }
  for (int fibre = 0; fibre < 420; ++fibre) {
    float x = random() * kSide, y = random() * kSide, turn = random() * 3.1f;
    const float tone = random() > 0 ? 16 : -16;
    for (int step = 0; step < 14; ++step, turn += random() * 0.25f) {
      sum[at(static_cast<int>(x), static_cast<int>(y))] += tone;
      x += std::cos(turn);
      y += std::sin(turn);
    }
  }
  std::array<std::int16_t, kSide * kSide> grain;
  for (size_t i = 0; i < grain.size(); ++i) grain[i] = static_cast<std::int16_t>(sum[i] * 1.3f);
  return grain;
}

/// Light fades with the square of the distance from here, as shares of the picture.
struct Lit {
  float x, y, most, fades_x, fades_y;
};
// In the order of Paper, whose value is the index. Grain fades nowhere and so has an even light of
// 1.
constexpr Lit kLit[] = {
    {}, {0, 0, 1, 0, 0}, {0.3f, 0.2f, 1.07f, 0.2f, 0.26f}, {0.5f, 0.45f, 1.06f, 0.75f, 0.6f}};

std::vector<int> Fading(int length, float from, float fades) {
  std::vector<int> light(static_cast<size_t>(length));
  for (int i = 0; i < length; ++i) {
    const float away = static_cast<float>(i) / static_cast<float>(length) - from;
    // With `from` at 0.3 and `fades` at 0.2, place 80 of 100 is half a length away and loses 1024
    // * 0.2 * 0.25, or 51.
    light[static_cast<size_t>(i)] = static_cast<int>(kWhole * fades * away * away);
  }
  return light;
}

}  // namespace

void GivePaper(std::vector<std::uint8_t>& pixels, int width, int height, Paper paper) {
  // UnpackPixels takes the value from a byte of the picture, so one beyond the enum has to stop
  // here, before it indexes kLit.
  if (paper == Paper::None || paper >= Paper::Count) return;
  static const auto grain = MakeGrain();
  const Lit& lit = kLit[static_cast<size_t>(paper)];
  const std::vector<int> across = Fading(width, lit.x, lit.fades_x),
                         down = Fading(height, lit.y, lit.fades_y);
  const size_t wide = static_cast<size_t>(width), stride = 4 * wide;
  std::vector<std::uint16_t> light(stride, kWhole);  // of each byte of a row; alpha stays
  for (size_t y = 0; y < static_cast<size_t>(height); ++y) {
    std::uint8_t* row = pixels.data() + y * stride;
    const std::int16_t* fibres = &grain[y % kSide * kSide];
    const int here = static_cast<int>(kWhole * lit.most) - down[y];
    const std::uint8_t* alphas = row + 3;
    // The alpha two rows up and two pixels to the left. The first two rows are compared with
    // themselves, which gives no rim.
    const std::uint8_t* above = y < kRim ? alphas : alphas - kRim * (stride + 4);
    for (size_t x = 0; x < wide; ++x) {
      // Positive where the shape begins on its upper left, negative just past its lower right. An
      // alpha of 255 against 0 adds 255 * 80 >> 8, or 79 of 1024.
      const int bare = x < kRim ? 0 : alphas[4 * x] - above[4 * x];
      const auto share =
          static_cast<std::uint16_t>(here - across[x] + fibres[x % kSide] + (bare * kRimShare >> 8));
      light[4 * x] = light[4 * x + 1] = light[4 * x + 2] = share;
    }
    for (size_t i = 0; i < stride; ++i) {  // 16 bits at a time, so that the compiler takes many together
      // The shift by 6 and a light of 1024 make 65536 together, which the shift by 16 takes away
      // again, so alpha comes out unchanged. A colour of 200 under a light of 1095 becomes 213.
      const auto colour = static_cast<std::uint16_t>(row[i] << 6);
      const auto lit_colour = static_cast<std::uint16_t>(std::uint32_t{colour} * light[i] >> 16);
      row[i] = static_cast<std::uint8_t>(std::min<std::uint16_t>(lit_colour, 255));
    }
  }
}

}  // namespace engine
