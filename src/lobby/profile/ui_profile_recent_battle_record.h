#pragma once

#include <array>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The last battles of a profile as three lines: damage, shield and healing. A tap on a point tells its
/// number.
class UIProfileRecentBattleRecord : public UIView<UIProfileRecentBattleRecord> {
 public:
  static constexpr std::string_view kViewPath = LayerType::ProfileRecentRecord;

  void OnEnter(const BundlePtr& bundle) override;

 private:
  using Points = std::vector<engine::Ref<engine::Button>>;
  using Lines = std::vector<engine::Ref<engine::Object>>;  // each from a point to the next one
  /// `high`: the value at the chart's upper edge.
  void DrawLine(const std::vector<int>& values, float unit, const Points& points, const Lines& lines);

  engine::Ref<engine::Text> TxtWinRate, TxtTitle;
  std::vector<engine::Ref<engine::Image>> Battle;  // won or lost
  std::vector<engine::Ref<engine::Text>> TxtWinState;
  engine::Ref<engine::Object> Chart, EmptyObj;
  Points DamagePoint, ShieldPoint, HealPoint;
  Lines DamageLine, ShieldLine, HealLine;
  std::vector<engine::Ref<engine::Text>> Average, Total;  // in the same order

  DESCRIBE(UIProfileRecentBattleRecord, IUIView,
           FIELDS(TxtWinRate, TxtTitle, Battle, TxtWinState, Chart, EmptyObj, DamagePoint, ShieldPoint,
                  HealPoint, DamageLine, ShieldLine, HealLine, Average, Total))
};

}  // namespace Game
