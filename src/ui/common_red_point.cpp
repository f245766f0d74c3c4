/*
 * Draws a badge whose type picks the picture and whose text is nothing, a number or a translated
 * word. A number of 0 hides it together with its effect, whatever the type.
 */
#include "ui/common_red_point.h"

#include "foundation/language_mgr.h"

namespace Game {

void CommonRedPoint::ShowRedPoint(RedPointType type, int num) {
  Object().SetActive(num != 0);
  if (_effectObj) _effectObj->SetActive(num != 0);
  if (num == 0) return;
  // MAX_NUM itself is still printed; dots begin one above it.
  const std::string number = num > MAX_NUM ? "..." : std::to_string(num);
  switch (type) {
    case RedPointType::Img:
      SetRedPointImg("UI_Common_RedDot", 1);
      TextNum->SetText("");
      break;
    case RedPointType::RedImgAndNum:
      SetRedPointImg("UI_Common_BadgeNum", 1);
      TextNum->SetText(number);
      break;
    case RedPointType::GreenImgAndNum:
      SetRedPointImg("UI_Common_BadgeNum_Green", 1);
      TextNum->SetText(number);
      break;
    case RedPointType::RedImgAndNewFont:
      SetRedPointImg("UI_Common_Card_NewLabel", 0.7f);
      TextNum->SetText(LanguageMgr::LanguageUI("UI_NewMainUI_NewRedPoint"));
      break;
    case RedPointType::GreenImgAndFreeFont:
      SetRedPointImg("UI_Common_BadgeNum_Green", 1);
      TextNum->SetText(LanguageMgr::LanguageUI("UI_NewMainUI_FreeRedPoint"));
      break;
  }
}

void CommonRedPoint::SetRedPointImg(std::string_view key, float scale) {
  const engine::SpritePtr sprite = engine::FindSprite(key);
  if (!sprite) return;
  ImgBg->sprite = sprite;
  // The badge takes its size from the sprite: 40 by 20 at a scale of 0.7 becomes 28 by 14.
  ImgBg->Object().SetSize(sprite->VisibleSize() * scale);
}

void CommonRedPoint::OnRecycle() {
  RecycleAsset::OnRecycle();
  // Let go here, so that the next use doesn't switch the effect of the last one.
  _effectObj = nullptr;
}

}  // namespace Game
