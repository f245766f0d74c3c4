/*
 * Places a text bubble beside a point of the world, with one of four arrows turned to that point.
 * OnEnter reads text, style and point from the intent, and Refresh does all the layout from those
 * fields, so it can be run again after they change.
 */
#include "battle/around/pvp_desc_tip_layer.h"

#include "engine/graphics/canvas.h"

namespace Game {

DESCRIBED(PVPDescTipLayer)

void PVPDescTipLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Without extras the layer stays as the prefab laid it out.
  if (!intent->GetExtras()) return;
  const Bundle& extras = intent->Extras();
  TextDesc->SetText(extras.Get(DescKey));
  TipStyle = static_cast<Style>(extras.Get(StyleKey));
  basePosition = extras.Get(BasePositionKey);
  Refresh();
}

void PVPDescTipLayer::Refresh() {
  const engine::Vec2 text{TextDesc->PreferredWidth(), TextDesc->PreferredHeight()};
  const engine::Vec4 border = ImageBg->sprite ? ImageBg->sprite->border : engine::Vec4(0);
  // The border's two sides are added on each axis so that the text fits inside the frame.
  const engine::Vec2 size = text + engine::Vec2(border.x + border.z, border.y + border.w);
  TextDesc->Object().SetSize(text);
  ImageBg->Object().SetSize(size);

  struct Side {
    Style style;
    const engine::Ref<engine::Object>& arrow;
    engine::Vec2 towards;  // from the place to the bubble
  };
  const Side sides[] = {{Style::BaseTop, TransformArrowTop, {0, -1}},
                        {Style::BaseLeft, TransformArrowLeft, {1, 0}},
                        {Style::BaseRight, TransformArrowRight, {-1, 0}},
                        {Style::BaseBottom, TransformArrowBottom, {0, 1}}};
  const engine::Vec2 place(Object().WorldToLocal(basePosition));
  for (const Side& side : sides) {
    side.arrow->SetActive(side.style == TipStyle);
    if (side.style != TipStyle) continue;
    // For BaseTop, an offset of 19 and a bubble 60 high, the arrow sits at y -9.5 from the place
    // and the bubble at -49, which is 30 + 19.
    side.arrow->SetLocalPosition({place + side.towards * (ArrowOffset / 2), 0});
    ImageBg->Object().SetLocalPosition({place + side.towards * (size / 2.f + ArrowOffset), 0});
  }
}

}  // namespace Game
