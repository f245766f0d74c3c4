#pragma once

#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/offers/task_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// A line of the career page: one figure from each of its three columns.
class CareerLine : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Text>> Label, Value;
  std::vector<engine::Ref<engine::Object>> Sheet;  // under every other line

  DESCRIBE(CareerLine, engine::Component, FIELDS(Label, Value, Sheet))
};

/// The career page of a profile: every number there is, for holders of the season pass.
class UIProfileCareerDataView : public UIView<UIProfileCareerDataView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::ProfileCareerDataLayer;

  void OnEnter(const BundlePtr& bundle) override;
  void OnActiveClick();

 private:
  void ShowLock();

  engine::Ref<engine::Object> LockObj;
  std::vector<engine::Ref<engine::Text>> Headline, HeadlineLabel;  // the figure on the poster of each column
  engine::Ref<engine::ListView> Figures;

  DESCRIBE(UIProfileCareerDataView, IUIView, FIELDS(LockObj, Headline, HeadlineLabel, Figures),
           METHODS(OnActiveClick), EVENTS(ShowLock, kWarOrderPaid))
};

}  // namespace Game
