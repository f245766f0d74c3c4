/*
 * Times TextLayout::Set on one paragraph, with the layout emptied after each round or with the
 * same text set in a changing width. Both compare with FindLineBreaks on the same characters.
 */
#include <benchmark/benchmark.h>

#include <functional>
#include <vector>

#include "bench/reference.h"
#include "engine/text/line_breaks.h"
#include "engine/text/text_layout.h"
#include "engine/text/utf8.h"

// A Chinese paragraph of 1,000 characters. Reference: only finding where ICU lets its lines end.

namespace {

using namespace engine;

std::string Paragraph() {
  const std::u32string sentence =
      U"每回合可以使用法力打出「技能牌」或者「道具牌」；当一方的四名英雄全部倒下，对战结束！";
  std::u32string text;
  while (text.size() < 1000) text += sentence;
  // Whole sentences overshoot the length, so the last one is cut.
  text.resize(1000);
  return ToUtf8(text);
}

std::function<void()> BreakItsLines() {
  // The text is decoded once, when the closure is made; mutable lets each call write into the
  // vector that the closure keeps.
  return [text = ToCharacters(Paragraph()), breaks = std::vector<bool>()]() mutable {
    FindLineBreaks(text, breaks);
  };
}

void ParagraphLayout(benchmark::State& state) {
  const std::string text = Paragraph();
  TextLayout layout;
  const Reference reference(state, BreakItsLines());
  for (auto _ : state) {
    layout.Set(text, {.size = 20}, {{0, 0}, {600, 1000}});
    // Without this the next round would set the same text in the same box again.
    layout.Set("", {}, {});
  }
}
BENCHMARK(ParagraphLayout)->Unit(benchmark::kMicrosecond);

void ParagraphInANewWidth(benchmark::State& state) {
  const std::string text = Paragraph();
  TextLayout layout;
  float width = 600;
  const Reference reference(state, BreakItsLines());
  for (auto _ : state) {
    layout.Set(text, {.size = 20}, {{0, 0}, {width, 1000}});
    // Swaps between 600 and 500, so no round repeats the width before it.
    width = width == 600 ? 500 : 600;
  }
}
BENCHMARK(ParagraphInANewWidth)->Unit(benchmark::kMicrosecond);

}  // namespace
