#include "ui/parts/even_rows.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/object.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"

namespace Game {

DESCRIBED(EvenRows)

namespace {

constexpr float kClosest = 3, kWidest = 30;     // between rows
constexpr float kCard = 150, kPicture = 0.66f;  // from this height on rows are cards, with their names below

/// How high the rows in sight are, or how wide the columns (axis 0); 0 when they differ.
float RowHeight(const engine::ListView& list, int axis) {
  float height = 0;
  for (int index = list.FirstShownIndex(), end = index + list.ShownCount(); index >= 0 && index < end;
       ++index) {
    const engine::Object* row = list.ShownItem(index);
    const float own = row ? row->Size()[axis] * row->LocalScale()[axis] : 0;
    if (own <= 0 || (height > 0 && std::abs(own - height) > 0.5f)) return 0;
    height = own;
  }
  return height;
}

/// The space between rows of this height that lets a view end with a whole one.
float EvenSpacing(float designed, float view, float height) {
  const float room = view / height;
  for (int rows = static_cast<int>(room); rows > 0; --rows) {
    const float spacing = (view - height * static_cast<float>(rows)) / static_cast<float>(rows);
    if (spacing > kWidest) break;
    if (spacing >= std::min(designed, kClosest)) return spacing;
  }
  // Cards may end in their pictures.
  const float rows = std::floor(view / (height + designed));
  const float apart = designed + (view - rows * (height + designed) - height * kPicture) / rows;
  return height > kCard && rows > 0 && apart > designed && apart <= kWidest ? apart : designed;
}

/// The same for rows of different heights, as they stand at the start of the list: its lower edge runs
/// between two lines of words.
float SpacingBetweenLines(const engine::ListView& list, float designed) {
  struct Line {
    float spaces, top, bottom;  // how many rows are above it; places without the spaces between them
  };
  std::vector<Line> lines;
  float above = list.lead, spaces = 0;
  for (int index = list.FirstShownIndex(), end = index + list.ShownCount(); index < end; ++index) {
    const engine::Object* row = list.ShownItem(index);
    if (!row || row->Size().y <= 0) continue;
    const engine::Mat4 to_row = glm::inverse(row->ToWorld());
    const float upper = above + row->LocalRect().Max().y;
    for (engine::Text* text : row->GetAllBelow<engine::Text>()) {
      const engine::Mat4 place = to_row * text->Object().ToWorld();
      const auto down = [&](float y) { return upper - (place * engine::Vec4(0, y, 0, 1)).y; };
      for (const auto& line : text->Layout().Lines())
        if (line.count > 0) lines.push_back({spaces, down(line.rect.Max().y), down(line.rect.min.y)});
    }
    above += row->Size().y;
    ++spaces;
  }
  const float view = list.ViewSize().y;
  const auto fits = [&](float spacing) {
    return spacing >= kClosest && spacing <= kWidest &&
           std::none_of(lines.begin(), lines.end(), [&](const Line& line) {
             const float moved = line.spaces * spacing;
             return line.top + moved < view && line.bottom + moved > view;
           });
  };
  for (float more = 0; more < kWidest; ++more) {
    if (fits(designed + more)) return designed + more;
    if (fits(designed - more)) return designed - more;
  }
  return designed;
}

}  // namespace

void EvenRows::Awake() {
  if (const auto* list = Get<engine::ListView>()) designed_ = list->spacing;
}

void EvenRows::LateUpdate() {
  auto* list = Get<engine::ListView>();
  // Rows without space between them belong together.
  if (!list || list->vertical == list->horizontal || list->snap || designed_ <= 0) return;
  const int axis = list->horizontal ? 0 : 1;
  const float height = RowHeight(*list, axis);
  if (height <= 0) {
    if (axis == 1 && std::abs(list->Offset().y) < 1) list->spacing = SpacingBetweenLines(*list, designed_);
    return;
  }
  const float view = list->ViewSize()[axis] - list->lead, count = static_cast<float>(list->Count());
  const bool all = count * (height + designed_) - designed_ + list->tail <= view;
  list->spacing = all ? designed_ : EvenSpacing(designed_, view - Edge, height);
}

}  // namespace Game
