#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/text/text_layout.h"
#include "engine/ui/text.h"

// Layouts place the children of their object before the frame is drawn, whenever something that counts has
// changed; between changes the children may be moved freely. Who needs the places earlier calls `LayoutNow`.

namespace engine {

/// What its object wants from the layout around it. Below 0: what its content wants.
class LayoutElement : public Component {
 public:
  float preferred_width = -1, preferred_height = -1;
  float min_width = -1, min_height = -1;
  float flexible_width = -1, flexible_height = -1;  // its share of the room that is left over
  bool ignore_layout = false;

  DESCRIBE(LayoutElement, Component,
           FIELDS(preferred_width, preferred_height, min_width, min_height, flexible_width, flexible_height,
                  ignore_layout))
};

/// Base of what the layout pass calls: first for all widths, then for all heights, parents first.
class LayoutWorker : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
  /// `force`: also when nothing has changed.
  virtual void Work(int axis, bool force) = 0;

  DESCRIBE(LayoutWorker, Component)
};

/// Base of the layouts.
class LayoutGroup : public LayoutWorker {
 public:
  Vec4 padding{0};  // left, top, right, bottom
  TextAnchor align_children = TextAnchor::UpperLeft;

  /// What it needs for its children, 0: width, 1: height.
  virtual float Preferred(int axis) const = 0;
  void Work(int axis, bool force) override;

  DESCRIBE(LayoutGroup, LayoutWorker, FIELDS(padding, align_children))

 protected:
  virtual void Arrange(int axis, const std::vector<engine::Object*>& children) = 0;
  /// Changes when the children have to be placed anew.
  virtual uint64_t Signature(int axis, const std::vector<engine::Object*>& children) const = 0;
  /// Active ones that take part. Good until the next call.
  const std::vector<engine::Object*>& Children() const;
  float Padding(int axis) const { return axis == 0 ? padding[0] + padding[2] : padding[1] + padding[3]; }
  /// 0 at the left or top, 0.5 in the middle, 1 at the right or bottom.
  float Alignment(int axis) const;

 private:
  uint64_t seen_[2] = {};
  mutable std::vector<engine::Object*> children_;  // keeps its room from frame to frame
};

/// Children in a row or a column, in sibling order.
class LineLayout : public LayoutGroup {
 public:
  float spacing = 0;
  bool control_width = false, control_height = false;  // gives the children the size that they want
  bool expand_width = false, expand_height = false;    // and all the room there is
  bool reversed = false;

  float Preferred(int axis) const override;

  DESCRIBE(LineLayout, LayoutGroup,
           FIELDS(spacing, control_width, control_height, expand_width, expand_height, reversed))

 protected:
  virtual int Along() const = 0;  // 0: a row, 1: a column
  void Arrange(int axis, const std::vector<engine::Object*>& children) override;
  uint64_t Signature(int axis, const std::vector<engine::Object*>& children) const override;

 private:
  bool Controls(int axis) const { return axis == 0 ? control_width : control_height; }
  bool Expands(int axis) const { return axis == 0 ? expand_width : expand_height; }
};
class HorizontalLayout : public LineLayout {
 protected:
  int Along() const override { return 0; }
  DESCRIBE(HorizontalLayout, LineLayout)
};
class VerticalLayout : public LineLayout {
 protected:
  int Along() const override { return 1; }
  DESCRIBE(VerticalLayout, LineLayout)
};

/// Children in cells of one size, row by row, or column by column.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cell{100};
  Vec2 gap{0};
  int columns = 0, rows = 0;     // one of them may be fixed; both 0: as many columns as fit
  bool by_column = false;        // fills the first column first
  bool aligns_last_row = false;  // a short one stands in the middle of the one above

  float Preferred(int axis) const override;

  DESCRIBE(GridLayout, LayoutGroup, FIELDS(cell, gap, columns, rows, by_column, aligns_last_row))

 protected:
  void Arrange(int axis, const std::vector<engine::Object*>& children) override;
  uint64_t Signature(int axis, const std::vector<engine::Object*>& children) const override;

 private:
  void Shape(int count, int& across, int& down) const;
};

/// Makes its rectangle as large as its text, picture or layout wants to be.
class ContentSizeFitter : public LayoutWorker {
 public:
  bool fit_width = false, fit_height = true;

  void Work(int axis, bool force) override;

  DESCRIBE(ContentSizeFitter, LayoutWorker, FIELDS(fit_width, fit_height))
};

/// What an object wants to be, by its LayoutElement, text, picture or layout; 0: width, 1: height.
float PreferredSize(const Object& object, int axis);
/// Lays out everything at and below this object at once: all places and sizes are right when it returns.
void LayoutNow(Object& object);

}  // namespace engine
