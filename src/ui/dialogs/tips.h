#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A message in a box that grows with it.
class CommonTips : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 private:
  engine::Vec2 MaxSize{450, 550}, InitSize{450, 150};
  engine::Ref<engine::Text> TextMsg;
  engine::Ref<engine::Object> TipsBg, ScrollView;

  DESCRIBE(CommonTips, BaseDialogLayer, FIELDS(MaxSize, InitSize, TextMsg, TipsBg, ScrollView))
};

/// Name and description of an item, beside the finger.
class ItemTips : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> kName{"name"};
  static constexpr Extra<engine::TextAnchor> kChangeAlignment{"changeAlignment"};

  void OnEnter(const IntentPtr& intent) override;
  void Start() override;

 private:
  float descTextHeight_ = 0;  // of the template's own text
  engine::Ref<engine::Object> TipsBg;
  engine::Ref<engine::Text> TextName, TextDesc;

  DESCRIBE(ItemTips, BaseDialogLayer, FIELDS(TipsBg, TextName, TextDesc))
};

/// A description that points at an award.
class AwardTips : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void Start() override;

 private:
  float descTextHeight_ = 0;
  engine::Ref<engine::Object> TipsBg;
  engine::Ref<engine::Text> TextDesc;
  engine::Ref<engine::Object> ImgRowRight, ImgRowLeft;  // the arrows

  DESCRIBE(AwardTips, BaseDialogLayer, FIELDS(TipsBg, TextDesc, ImgRowRight, ImgRowLeft))
};

/// Hangs from a point of the scene: right of and below its creator.
class TextDescLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<engine::Ref<engine::Object>> CreatorKey{"Creator"};
  static constexpr Extra<std::string> DescKey{"Desc"};
  static constexpr Extra<float> OffsetX{"OffsetX"};
  static constexpr Extra<float> OffsetY{"OffsetY"};

  void OnEnter(const IntentPtr& intent) override;
  void Update() override;
  void Close();

 private:
  void Fit(engine::Vec2 pivot);

  engine::Vec2 descBeginOffset{0};
  engine::Ref<engine::Text> TextDesc;
  engine::Ref<engine::Object> ImageDescBg;

  DESCRIBE(TextDescLayer, BaseDialogLayer, FIELDS(TextDesc, ImageDescBg), METHODS(Close))
};

/// Where the player touches, in the units of the layers' canvas; none when that cannot be told.
std::optional<engine::Vec2> TouchOnCanvas();
/// On a phone without a finger on it there is no touch to stand beside: the box goes to the middle.
bool CentreWithoutTouch(engine::Object& box);
/// Places a box left of the touch when there is room, else right of it; its x counts from the canvas's
/// middle.
float BesideTouch(float touch_x, float width, float canvas_width);

}  // namespace Game
