/*
 * Shows a short text that rises, fades and then closes its own layer. OnEnter sets font size,
 * colour and words; Start measures that finished text, places it and builds the motion, so it
 * relies on OnEnter having run.
 */
#include "ui/dialogs/common_toast.h"

#include "engine/motion/tween.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/parts/html_color.h"

namespace Game {

DESCRIBED(CommonToast)

void CommonToast::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  int64_t size = 0;
  // A size that is unreadable, zero or negative leaves the template's.
  if (engine::ParseText(extras.Get(kFontSize), size) && size > 0)
    MessageText->font_size = static_cast<float>(size);
  engine::Color color;
  if (ParseHtmlColor(extras.Get(kFontColor), color)) MessageText->color = color;
  MessageText->SetText(extras.Get(DialogExtra::kDesc));
}

void CommonToast::Start() {
  const Bundle& extras = GetIntent()->Extras();
  engine::Object& text = MessageText->Object();
  // One unit of slack beyond the measured width; the height is then measured at that same width.
  const float width = MessageText->PreferredWidth() + 1;
  AutoScaleText::SetSize(*MessageText, {width, MessageText->PreferredHeight(width)});
  Place->SetPosition(extras.Get(DialogExtra::kPos));
  // The offset is added to the anchored position that SetPosition has just produced, so it must
  // come second.
  Place->SetAnchoredPosition(Place->AnchoredPosition() + extras.Get(DialogExtra::kFixPos));
  const engine::Vec3 flat = Place->LocalPosition();
  Place->SetLocalPosition({flat.x, flat.y, 0});

  MessageText->color.a = 0;
  using engine::Axis;
  // Fades in while rising to 15 by 0.5 s, creeps to 18 by 0.9 s, then fades out while rising to 28
  // by 1.4 s.
  engine::Sequence drift;
  drift.Insert(0, engine::FadeTo(*MessageText, 1, 0.5f));
  drift.Insert(0, engine::MoveLocalTo(text, Axis::Y, 15, 0.5f));
  drift.Insert(0.5f, engine::MoveLocalTo(text, Axis::Y, 18, 0.4f));
  drift.Insert(0.9f, engine::FadeTo(*MessageText, 0, 0.5f));
  drift.Insert(0.9f, engine::MoveLocalTo(text, Axis::Y, 28, 0.5f));
  drift.OnComplete(this, [this] { CloseSelf(); });
}

}  // namespace Game
