#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// Looks of the badge that tells of something to see or to take.
enum class RedPointType {
  Img,             // a dot
  RedImgAndNum,    // how many
  GreenImgAndNum,  // how many could be had
  RedImgAndNewFont,
  GreenImgAndFreeFont,
};

/// The badge itself: UxShareManager::RedPointUI. Screens get theirs from RedPointController.
class CommonRedPoint : public RecycleAsset {
 public:
  static constexpr int MAX_NUM = 99;  // above: "..."

  /// Shown and hidden with the badge from now on.
  void SetEffectObj(engine::Object* effect) { effectObj_ = effect; }
  /// 0 hides it.
  void ShowRedPoint(RedPointType type, int num);

  void OnRecycle() override;

 private:
  void Draw(std::string_view key, float scale, const std::string& words);

  engine::Ref<engine::Image> ImgBg;
  engine::Ref<engine::Text> TextNum;
  engine::Ref<engine::Object> effectObj_;

  DESCRIBE(CommonRedPoint, RecycleAsset, FIELDS(ImgBg, TextNum))
};

}  // namespace Game
