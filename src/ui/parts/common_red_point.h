#pragma once

#include <string>
#include <string_view>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_tree.h"

namespace Game {

/// The badge itself: UxShareManager::RedPointUI. Screens get theirs from RedPointController.
class CommonRedPoint : public RecycleAsset {
 public:
  static constexpr int MAX_NUM = 99;  // above: "..."

  /// Shown and hidden with the badge from now on.
  void SetEffectObj(engine::Object* effect) { effectObj_ = effect; }
  /// 0 hides it.
  void ShowRedPoint(RedPointType type, int num);

  /// Shows this place of the red-point tree, and its changes unless another badge does so already.
  void SetRedPointNodeName(std::string path);
  const std::string& RedPointNodeName() const { return redPointNodeName_; }
  /// What its place says now.
  void ShowRedPoint();

  void OnRecycle() override;
  void OnDestroy() override;

 private:
  void LetGo();
  void Draw(std::string_view key, float scale, const std::string& words);

  engine::Ref<engine::Image> ImgBg;
  engine::Ref<engine::Text> TextNum;
  engine::Ref<engine::Object> effectObj_;
  std::string redPointNodeName_;  // empty: it is told what to show
  bool attached_ = false;         // the tree calls it

  DESCRIBE(CommonRedPoint, RecycleAsset, FIELDS(ImgBg, TextNum))
};

/// The name of a place in the red-point tree; `wendmark --check` refuses others.
struct RedPointPlace {
  std::string path;
};
bool Parse(std::string_view text, RedPointPlace& out);

/// In a template: a badge on the upper right corner of a button or tab, for what waits behind it.
///
///   <Button ... ShowsRedPoint.Of="Lobby.Setting.Mail"/>
class ShowsRedPoint : public engine::Component {
 public:
  RedPointPlace Of;

  void Start() override;

 private:
  void Refresh();

  engine::Ref<engine::Object> corner_;  // which holds the badge

  DESCRIBE(ShowsRedPoint, engine::Component, FIELDS(Of), EVENTS(Refresh, kRedPointsCounted))
};

}  // namespace Game
