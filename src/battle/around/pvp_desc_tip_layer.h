#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A bubble whose arrow points at a place of the screen.
class PVPDescTipLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> DescKey{"Desc"};
  static constexpr Extra<int> StyleKey{"Style"};                         // a Style
  static constexpr Extra<engine::Vec3> BasePositionKey{"BasePosition"};  // engine::Vec3, in the world
  /// Where the place lies, seen from the bubble.
  enum class Style { BaseTop, BaseLeft, BaseRight, BaseBottom };

  void OnEnter(const IntentPtr& intent) override;
  void Refresh();

 private:
  engine::Ref<engine::Object> TransformArrowTop, TransformArrowLeft, TransformArrowRight,
      TransformArrowBottom;
  engine::Ref<engine::Image> ImageBg;
  engine::Ref<engine::Text> TextDesc;
  Style TipStyle = Style::BaseTop;
  float ArrowOffset = 19;
  engine::Vec3 basePosition{0};

  DESCRIBE(PVPDescTipLayer, BaseDialogLayer,
           FIELDS(TransformArrowTop, TransformArrowLeft, TransformArrowRight, TransformArrowBottom, ImageBg,
                  TextDesc, ArrowOffset))
};

}  // namespace Game
