#pragma once

#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A text that fades in at a place, drifts upwards and closes itself. Opened by UITools::ShowToast.
class CommonToast : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> kFontSize{"fontSize"};
  static constexpr Extra<std::string> kFontColor{"fontColor"};

  void OnEnter(const IntentPtr& intent) override;
  void Start() override;

 private:
  engine::Ref<engine::Object> Place;
  engine::Ref<engine::Text> MessageText;

  DESCRIBE(CommonToast, BaseDialogLayer, FIELDS(Place, MessageText))
};

}  // namespace Game
