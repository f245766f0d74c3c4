/*
 * Fills the small tip layers and fits their boxes to the text. OnEnter sets the texts from the
 * intent's extras; ItemTips and AwardTips then do their placing in Start, from a height that
 * OnEnter measured, while TextDescLayer places itself anew on each Update. The free helpers find
 * the touch on the root canvas and choose a side for the box, with x counted from the middle of
 * the canvas.
 */
#include "ui/dialogs/tips.h"

#include <algorithm>

#include "engine/graphics/camera.h"
#include "engine/services/device.h"
#include "engine/window/input.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(CommonTips)
DESCRIBED(ItemTips)
DESCRIBED(AwardTips)
DESCRIBED(TextDescLayer)

std::optional<engine::Vec2> TouchOnCanvas() {
  engine::Object* root = LayerManager::GetInstance().GetRootCanvas();
  const auto* canvas = root ? root->Get<engine::Canvas>() : nullptr;
  if (!canvas) return std::nullopt;
  return engine::ScreenToLocal(*root, engine::Input::Get().TouchPosition(), canvas->SeenBy());
}

bool CentreWithoutTouch(engine::Object& box) {
  // Only a phone with nothing held is centred. Elsewhere the caller goes on to the pointer's
  // position, pressed or not.
  if (!engine::Device::IsPhone() || engine::Input::Get().PointerHeld()) return false;
  box.SetPivot({0.5f, 0.5f});
  box.SetAnchoredPosition({0, 0});
  return true;
}

float BesideTouch(float touch_x, float width, float canvas_width) {
  // The result is the middle of the box, whose edge keeps 10 units from the touch. On a canvas
  // 1280 wide, a box of 300 touched at 100 goes left to -60; touched at -400 it would reach -700,
  // past the edge at -640, so it goes right to -240.
  return touch_x - width > -canvas_width / 2 ? touch_x - width / 2 - 10 : touch_x + width / 2 + 10;
}

// ---------------------------------------------------------------- message

void CommonTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  TextMsg->SetText(intent->Extras().Get(DialogExtra::kMsg));
  const engine::Vec2 text{TextMsg->Object().Size().x * TextMsg->unit, TextMsg->PreferredHeight()};
  // With the default sizes the width stays 450 and the height runs from 150 to 550: a text 90 high
  // gets 150, one 700 high gets 550 and has to scroll.
  const engine::Vec2 size = glm::clamp(text, InitSize, MaxSize);
  TipsBg->SetSize(size);
  ScrollView->SetSize(size - engine::Vec2(30, 40));
}

// ---------------------------------------------------------------- item

void ItemTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  // Measured before the new text is set, because Start needs the height of the template's own text
  // to know how much the box must grow.
  descTextHeight_ = TextDesc->PreferredHeight();
  TextName->SetText(extras.Get(kName));
  TextDesc->SetText(extras.Get(DialogExtra::kDesc));
  TextDesc->align = extras.Get(kChangeAlignment);
}

void ItemTips::Start() {
  // If the template's text is 40 high and the new one 100, the box grows by 65 and the text by 60.
  const float more = TextDesc->PreferredHeight() - descTextHeight_;
  if (more != 0) {
    TipsBg->SetHeight(TipsBg->Size().y + more + 5);
    AutoScaleText::SetHeight(*TextDesc, TextDesc->Object().Size().y * TextDesc->unit + more);
  }
  // Placing comes after the resizing, since both ways of placing depend on the final size.
  if (CentreWithoutTouch(*TipsBg)) return;
  const auto touch = TouchOnCanvas();
  if (!touch) return;
  const engine::Vec2 canvas = LayerManager::GetInstance().GetRootCanvas()->Size();
  const engine::Vec2 size = TipsBg->Size();
  // Treated as the top edge of the box. With a canvas 720 high, a box of 200 and a touch at -300,
  // the bottom would be at -510, below -360, so the top is raised to -160 and the box ends on the
  // canvas's edge.
  const float below = touch->y - 10;
  TipsBg->SetAnchoredPosition({BesideTouch(touch->x, size.x, canvas.x),
                               below - size.y > -canvas.y / 2 ? below : size.y - canvas.y / 2});
}

// ---------------------------------------------------------------- award

void AwardTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  TextDesc->SetText(intent->Extras().Get(DialogExtra::kDesc));
  descTextHeight_ = TextDesc->PreferredHeight();
}

void AwardTips::Start() {
  const Bundle& extras = GetIntent()->Extras();
  const engine::Vec2 fix = extras.Get(DialogExtra::kFixPos);
  TipsBg->SetSize({TipsBg->Size().x + 20, descTextHeight_ + 60});
  AutoScaleText::SetHeight(*TextDesc, descTextHeight_);
  // Set as a scene position and read back as an anchored one, which turns the point into canvas
  // units for the sums below.
  TipsBg->SetPosition(extras.Get(DialogExtra::kPos));
  const engine::Vec2 at = TipsBg->AnchoredPosition();
  const float half = TipsBg->Size().x / 2;
  // The box opens towards the middle. For a point at -200, a fix of 40 and a box 300 wide, its
  // middle lands at -10 and its left edge 40 from the point.
  const bool opens_right = at.x < 0;
  ImgRowLeft->SetActive(opens_right);
  ImgRowRight->SetActive(!opens_right);
  TipsBg->SetAnchoredPosition({opens_right ? at.x + fix.x + half : at.x - fix.x - half, at.y - fix.y});
}

// ---------------------------------------------------------------- text beside an object

void TextDescLayer::Fit(engine::Vec2 pivot) {
  const engine::Vec2 size{TextDesc->PreferredWidth(), TextDesc->PreferredHeight()};
  ImageDescBg->SetSize(size);
  // Adds to the present position, so each caller must reset that first or the offset would pile
  // up. A size of 200 by 40 with the pivot {0.5, -0.5} moves the box by 100 and -20.
  ImageDescBg->SetAnchoredPosition(ImageDescBg->AnchoredPosition() + descBeginOffset + pivot * size);
}

void TextDescLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  if (const auto creator = extras.Get(CreatorKey)) Object().SetPosition(creator->Position());
  descBeginOffset = {extras.Get(OffsetX), extras.Get(OffsetY)};
  if (extras.Has(DescKey)) TextDesc->SetText(extras.Get(DescKey));
  ImageDescBg->SetAnchoredPosition({0, 0});
  Fit({-0.5f, -0.5f});
}

void TextDescLayer::Update() {
  ImageDescBg->SetPosition(Object().Position());
  Fit({0.5f, -0.5f});
}

void TextDescLayer::Close() {
  AutoClose();
}

}  // namespace Game
