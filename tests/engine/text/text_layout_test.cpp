/*
 * Checks how text is broken into lines, measured, placed in its box and drawn. A test passes text,
 * style and box to TextLayout::Set and reads the result from its lines, letters, sizes and
 * character places; two tables of cases cover line breaks and tags. Many expected numbers rest on
 * one fact: a Chinese letter is as wide as the font size, so four of them at size 20 take 80. The
 * y axis points up, so the first line has the largest y.
 */
#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/text/utf8.h"

namespace {

using namespace engine;

/// The lines as they read, blanks at their ends cut, tags left out of the picture by the caller.
std::vector<std::string> LinesOf(const TextLayout& layout, std::string_view text) {
  // Lines give their start and length in characters, not bytes, so the text is decoded before it
  // is cut: a Chinese letter takes three bytes in UTF-8 but counts as one here.
  const std::u32string characters = ToCharacters(text);
  std::vector<std::string> lines;
  for (const TextLayout::Line& line : layout.Lines()) {
    std::u32string part = characters.substr(line.first, line.count);
    while (!part.empty() && (part.back() == U' ' || part.back() == U'\n')) part.pop_back();
    lines.push_back(ToUtf8(part));
  }
  return lines;
}

struct BreakCase {
  const char* name;
  std::string text;
  float width;  // in letters of a size-20 Chinese text
  std::vector<std::string> lines;
};

class LineBreaks : public testing::TestWithParam<BreakCase> {};

TEST_P(LineBreaks, ComeWhereReadersExpectThem) {
  TextLayout layout;
  // The width in letters becomes units: 4 gives a box 80 wide and 3.6 one of 72. A height of 500
  // leaves room for all lines of these cases.
  layout.Set(GetParam().text, {.size = 20}, {{0, 0}, {GetParam().width * 20, 500}});
  EXPECT_EQ(LinesOf(layout, GetParam().text), GetParam().lines);
}

// Where plain filling would break badly, a letter moves down. At width 4 the stop 。 would begin
// the second line, so 始 goes with it; 牌。 would be left alone, so 洗 joins it; in the Japanese text
// the small ッ may not begin a line and takes ラ along. 18点 counts as one word, and so do two words
// around a no-break space. A line end at the very end of the text opens one more, empty line.
INSTANTIATE_TEST_SUITE_P(
    Texts, LineBreaks,
    testing::Values(BreakCase{"Empty", "", 5, {""}}, BreakCase{"Fits", "one line", 9, {"one line"}},
                    BreakCase{"AtBlanks", "deal damage to all", 6, {"deal damage", "to all"}},
                    BreakCase{"OwnEnds", "a\n\nb\n", 5, {"a", "", "b", ""}},
                    BreakCase{"TornWord", "Donaudampfschiff", 4, {"Donaud", "ampfsch", "iff"}},
                    BreakCase{"Chinese", "对战开始双方抽牌", 4, {"对战开始", "双方抽牌"}},
                    BreakCase{
                        "NoLineBeginsWithAStop", "对战开始。双方抽牌", 4, {"对战开", "始。双方", "抽牌"}},
                    BreakCase{"NoLineEndsWithABracket", "使用一张「技能」", 5, {"使用一张", "「技能」"}},
                    BreakCase{"NumberWithItsCounter", "造成18点伤害", 3.6f, {"造成", "18点", "伤害"}},
                    BreakCase{"NobodyEndsAlone", "抽空才洗牌。", 4, {"抽空才", "洗牌。"}},
                    BreakCase{"Japanese", "カードをドラッグする", 6, {"カードをド", "ラッグする"}},
                    BreakCase{"BlankThatBinds", "deal 12\u00a0damage", 6, {"deal", "12\u00a0damage"}}),
    [](const auto& row) { return std::string(row.param.name); });

struct TagCase {
  const char* name;
  const char* text;
  int letters;
  float height;  // of the first line against that of a plain one
};

class Tags : public testing::TestWithParam<TagCase> {};

TEST_P(Tags, AreReadOrStayText) {
  TextLayout plain, layout;
  // A plain letter at the same size is the measure, so the expected heights are ratios and do not
  // depend on the line height of the font.
  plain.Set("x", {.size = 20}, {});
  layout.Set(GetParam().text, {.size = 20}, {});
  EXPECT_EQ(layout.Letters(), GetParam().letters);
  EXPECT_NEAR(layout.Lines()[0].rect.size.y / plain.Lines()[0].rect.size.y, GetParam().height, 0.01f);
}

// Tags that are understood do not count as letters; whatever is unknown, malformed or cut off
// stays text with all its characters, such as 11 for the bad colour. A tag that is never closed
// still works. The tallest letter sets the height of a line: size 40 doubles it, while size 10
// beside a letter of 20 changes nothing.
INSTANTIATE_TEST_SUITE_P(
    Texts, Tags,
    testing::Values(TagCase{"Colour", "<color=#FFaa00>ab</color>c", 3, 1},
                    TagCase{"ColourWithAlpha", "<color=#ffaa0000>ab</color>", 2, 1},
                    TagCase{"Quoted", "<color=\"red\">ab</color>", 2, 1},
                    TagCase{"Size", "a<size=40>b</size>c", 3, 2},
                    TagCase{"Nested", "<b><i>a<size=10>b</size></i></b>", 2, 1},
                    TagCase{"NeverClosed", "<color=#112233>ab", 2, 1}, TagCase{"Unknown", "<quad>", 6, 1},
                    TagCase{"BadColour", "<color=#12>", 11, 1}, TagCase{"BadSize", "<size=-3>", 9, 1},
                    TagCase{"Comparison", "1 < 2 > 0", 9, 1}, TagCase{"Cut", "ab<colo", 7, 1}),
    [](const auto& row) { return std::string(row.param.name); });

TEST(TextLayout, DrawsPlayersTextAsItStands) {
  TextLayout layout;
  // With tags off the markup counts too: 3 + 1 + 4 characters.
  layout.Set("<b>x</b>", {.tags = false}, {});
  EXPECT_EQ(layout.Letters(), 8);
}

TEST(TextLayout, StandsWhereItsAnchorSays) {
  const Rect box{{-50, -20}, {100, 40}};
  // Anchors run row by row from the upper left: the remainder by 3 is the column, the quotient the
  // row. Anchor 5 is column 2 in row 1, so all the free width lies to the left of the line and
  // half of the free height below it.
  for (int anchor = 0; anchor < 9; ++anchor) {
    TextLayout layout;
    layout.Set("Hi", {.size = 20, .anchor = static_cast<TextAnchor>(anchor)}, box);
    const Rect line = layout.Lines()[0].rect;
    const Vec2 free = box.size - line.size;
    EXPECT_NEAR(line.min.x, box.min.x + free.x * static_cast<float>(anchor % 3) / 2, 0.01f) << anchor;
    EXPECT_NEAR(line.min.y, box.min.y + free.y * (1 - static_cast<float>(anchor / 3) / 2), 0.01f) << anchor;
  }
}

TEST(TextLayout, ShrinksToFitAndNoFurther) {
  const std::string text = "Shield your whole row for three turns";
  const Rect box{{0, 0}, {200, 60}};
  TextLayout layout;
  layout.Set(text, {.size = 40, .best_fit_min = 10}, box);
  EXPECT_LT(layout.FontSize(), 40);
  EXPECT_LE(layout.Size().y, 60.1f);
  // One size more would no longer fit, so the size found is within one of the largest possible.
  EXPECT_GT(PreferredHeight(text, {.size = layout.FontSize() + 1}, 200), 60);
  // Four times the text does not fit even at 25, and there the shrinking ends: the minimum goes
  // before the box.
  layout.Set(text + text + text + text, {.size = 40, .best_fit_min = 25}, box);
  EXPECT_NEAR(layout.FontSize(), 25, 0.3f);
  // The style's size is the upper limit; a short text does not grow to fill the box.
  layout.Set("Hit", {.size = 40, .best_fit_min = 10}, box);
  EXPECT_EQ(layout.FontSize(), 40);
}

TEST(TextLayout, ATermInBoldStaysInOneLine) {
  TextLayout layout;
  // The box has room for five letters, which would tear 追光 apart. The pair moves down whole and
  // makes a second line of 2 * 20 = 40.
  layout.Set("点护盾和<b>追光</b>", {.size = 20}, {{0, 0}, {105, 100}});
  ASSERT_EQ(layout.Lines().size(), 2u);
  EXPECT_NEAR(layout.Lines()[1].rect.size.x, 40, 0.5f);
  // Ten bold letters cannot fit in a line of five, so keeping them together is given up and the
  // first line fills to 100.
  layout.Set("<b>点护盾和追光点护盾和</b>", {.size = 20}, {{0, 0}, {105, 100}});
  EXPECT_NEAR(layout.Lines()[0].rect.size.x, 100, 0.5f);  // a whole sentence breaks as usual
}

TEST(TextLayout, AnEllipsisStaysInsideTheBox) {
  TextLayout layout;
  layout.Set("One line that is much too long", {.size = 20, .wrap = false, .ellipsis = true},
             {{0, 0}, {120, 30}});
  EXPECT_LE(layout.Lines()[0].rect.size.x, 120.1f);
  layout.Set("Many words that need more than the two lines of room", {.size = 20, .ellipsis = true},
             {{0, 0}, {120, 50}});
  EXPECT_LE(layout.Size().y, 50);

  // The box holds a single line, so the second one is dropped and the dots follow the first. A
  // full stop before them has to give way, or the first text would be one dot wider.
  const auto width = [&](const char* text) {
    layout.Set(text, {.size = 20, .ellipsis = true}, {{0, 0}, {120, 30}});
    return layout.Lines()[0].rect.size.x;
  };
  EXPECT_NEAR(width("To an end.\nAnd on"), width("To an end\nAnd on"), 0.1f) << "three dots, not four";
}

TEST(TextLayout, MeasuresWithoutABox) {
  const TextStyle style{.size = 20};
  EXPECT_NEAR(PreferredWidth("对战开始", style), 80, 0.1f);
  // The widest line counts: three letters at 20.
  EXPECT_NEAR(PreferredWidth("对战\n开始了", style), 60, 0.1f);
  EXPECT_NEAR(PreferredWidth("对<color=#ffffff>战</color>", style), 40, 0.1f);
  const float one = PreferredHeight("对战", style, 100);
  // A width of 40 holds two letters, so four need a second line.
  EXPECT_GT(PreferredHeight("对战开始", style, 40), 1.9f * one);
  EXPECT_NEAR(PreferredHeight("对战", {.size = 40}, 100), 2 * one, 0.1f);
}

TEST(TextLayout, KnowsThePlaceOfEachCharacter) {
  TextLayout layout;
  const Rect box{{10, 0}, {60, 100}};
  // Places are counted in characters of the text with its tags: 对 is 0, <b> takes 1 to 3, 战 is 4,
  // 始 is 10 and the end is 12. The second line holds 始了, so the end lies at 10 + 2 * 20 = 50.
  layout.Set("对<b>战</b>开始了", {.size = 20}, box);  // two lines: three letters, two letters
  ASSERT_EQ(layout.Lines().size(), 2u);
  EXPECT_NEAR(layout.CharacterRect(0).min.x, 10, 0.01f);
  EXPECT_NEAR(layout.CharacterRect(1).size.x, 0, 0.01f) << "a tag has no width";
  EXPECT_NEAR(layout.CharacterRect(4).min.x, 30, 0.01f) << "the letter behind it";
  EXPECT_LT(layout.CharacterRect(10).min.y, layout.CharacterRect(0).min.y);
  EXPECT_NEAR(layout.CharacterRect(12).min.x, 50, 0.01f) << "the end";

  layout.Set("对战开始了", {.size = 20}, box);
  struct {
    Vec2 point;
    int caret;
  } const rows[] = {{{0, 90}, 0}, {{18, 90}, 0}, {{22, 90}, 1}, {{500, 99}, 3}, {{12, 60}, 3}, {{500, 0}, 5}};
  for (const auto& row : rows)
    EXPECT_EQ(layout.CaretAt(row.point), row.caret) << row.point.x << " " << row.point.y;
}

TEST(TextLayout, SaysWhetherItHasChanged) {
  TextLayout layout;
  const Rect box{{0, 0}, {100, 30}};
  EXPECT_TRUE(layout.Set("12", {}, box));
  EXPECT_FALSE(layout.Set("12", {}, box));
  EXPECT_TRUE(layout.Set("13", {}, box));
  // A new style counts as a change just as new text does.
  EXPECT_TRUE(layout.Set("13", {.size = 21}, box));
}

TEST(TextLayout, DrawsOnlyTheFirstLetters) {
  TextLayout layout;
  layout.Set("<b>a b</b>c", {}, {{0, 0}, {100, 30}});
  // Each letter drawn takes four vertices. The blank uses up one of the letters allowed but draws
  // nothing, so 2 letters give one quad; -1 stands for no limit and gives three.
  const auto quads = [&](int letters) {
    DrawList list;
    list.SetView(Mat4(1), {{0, 0}, {100, 100}});
    layout.Draw(list, {.letters = letters});
    return list.vertices.size() / 4;
  };
  EXPECT_EQ(quads(0), 0u);
  EXPECT_EQ(quads(2), 1u) << "a and the blank behind it";
  EXPECT_EQ(quads(3), 2u);
  EXPECT_EQ(quads(-1), 3u);
}

TEST(Fonts, AMissingOneIsLoggedOnceAndTheUsualOneTakesItsPlace) {
  LogRecorder log;
  static int runs = 0;  // each needs a font of which the program has not complained yet
  const std::string name = fmt::format("NoSuchFont{}", ++runs);
  const TextStyle style{.font = name, .size = 20};
  // The width is that of two letters at 20, as with the usual font: the text is still laid out.
  EXPECT_NEAR(PreferredWidth("对战", style), 40, 0.1f);
  PreferredWidth("对战开始", style);
  EXPECT_EQ(log.Count(LogLevel::Warning), 1);
  EXPECT_TRUE(log.Has(name));
  EXPECT_FALSE(AddFont("Torn", "these bytes are no font"));
  EXPECT_TRUE(log.Has("Torn"));
}

TEST(TextLayout, BrokenBytesAreDrawnAsMarks) {
  TextLayout layout;
  // The byte ff never occurs in UTF-8, and e5 af begins a letter of three bytes that z cuts short.
  // With a, z and at least one mark for each of the two faults that makes four characters or more.
  layout.Set("a\xff\xe5\xafz", {}, {});
  EXPECT_GE(layout.Characters(), 4);
  EXPECT_GT(layout.Size().x, 0);
}

}  // namespace
