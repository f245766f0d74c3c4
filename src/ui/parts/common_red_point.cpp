/*
 * Draws a badge as a dot, a number or a word, either on direct request or from a place in the
 * red-point tree. Naming a place releases the former one, tries to attach a callback and draws the
 * present count; later changes come through that callback. Recycling and destruction both release
 * it. The template component makes a corner object and asks the controller for a badge there.
 */
#include "ui/parts/common_red_point.h"

#include <algorithm>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(CommonRedPoint)
DESCRIBED(ShowsRedPoint)

namespace {

constexpr float kMargin = 18;  // around words

}  // namespace

void CommonRedPoint::ShowRedPoint(RedPointType type, int num) {
  Object().SetActive(num != 0);
  if (effectObj_) effectObj_->SetActive(num != 0);
  if (num == 0) return;
  // 99 is still written out, 100 becomes "...".
  const std::string number = num > MAX_NUM ? "..." : std::to_string(num);
  switch (type) {
    case RedPointType::Img:
      return Draw("UI_Common_RedDot", 1, "");
    case RedPointType::RedImgAndNum:
      return Draw("UI_Common_BadgeNum", 1, number);
    case RedPointType::GreenImgAndNum:
      return Draw("UI_Common_BadgeNum_Green", 1, number);
    case RedPointType::RedImgAndNewFont:
      return Draw("UI_Common_Card_NewLabel", 0.7f, LanguageMgr::LanguageUI("UI_NewMainUI_NewRedPoint"));
    case RedPointType::GreenImgAndFreeFont:
      return Draw("UI_Common_BadgeNum_Green", 1, LanguageMgr::LanguageUI("UI_NewMainUI_FreeRedPoint"));
  }
}

void CommonRedPoint::Draw(std::string_view key, float scale, const std::string& words) {
  TextNum->SetText(words);
  const engine::SpritePtr sprite = engine::FindSprite(key);
  if (!sprite) return;
  ImgBg->sprite = sprite;
  const engine::Vec2 size = sprite->VisibleSize() * scale;
  // Words 30 wide need 48 with the margin, so a sprite 40 wide is stretched to 48; its height
  // stays.
  ImgBg->Object().SetSize(
      {std::max(size.x, words.empty() ? 0 : TextNum->PreferredWidth() + kMargin), size.y});
}

void CommonRedPoint::SetRedPointNodeName(std::string path) {
  // Must come first, as it cancels under the old name. The effect object goes too, so set a new
  // one after this call.
  LetGo();
  effectObj_ = nullptr;
  redPointNodeName_ = std::move(path);
  ShowRedPoint();
}

void CommonRedPoint::ShowRedPoint() {
  if (redPointNodeName_.empty()) return;
  RedPointManager& tree = Singleton<RedPointManager>::Ref();
  const auto show = [badge = engine::Ref<CommonRedPoint>(this)](const RedPointNode& node) {
    if (badge) badge->ShowRedPoint(node.redPointType, node.pointNum);
  };
  // If the place was not granted, the next call tries again; the count is drawn either way.
  if (!attached_) attached_ = tree.SetRedPointNodeCallBack(redPointNodeName_, show);
  if (const RedPointNode* node = tree.GetLeafRedPointNode(redPointNodeName_)) show(*node);
}

void CommonRedPoint::LetGo() {
  // Only a badge that is attached cancels, or it would cut off another one showing the same place.
  if (attached_) Singleton<RedPointManager>::Ref().CancelRedPointNodeCallBack(redPointNodeName_);
  attached_ = false;
  redPointNodeName_.clear();
}

void CommonRedPoint::OnRecycle() {
  RecycleAsset::OnRecycle();
  LetGo();
  effectObj_ = nullptr;
}

void CommonRedPoint::OnDestroy() {
  LetGo();
  RecycleAsset::OnDestroy();
}

bool Parse(std::string_view text, RedPointPlace& out) {
  out.path = text;
  // Looks the name up in a fresh tree, leaving the shared one alone.
  return RedPointManager().GetLeafRedPointNode(text) != nullptr;
}

void ShowsRedPoint::Start() {
  constexpr engine::Vec2 kCorner{1, 1}, kInside{-9, -5};
  corner_ = engine::Object::Create("RedPoint", &Object());
  corner_->MakeRect();
  corner_->SetAnchors(kCorner, kCorner);
  corner_->SetAnchoredPosition(kInside);
  Refresh();
}

void ShowsRedPoint::Refresh() {
  // The event may arrive before Start has made the corner.
  if (corner_) RedPointController::CreateRedPoint(corner_.Get(), Of.path);
}

}  // namespace Game
