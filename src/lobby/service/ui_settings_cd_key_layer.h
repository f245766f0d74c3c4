#pragma once

#include <string>

#include "engine/ui/input_field.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Takes a gift code. What it brings comes by mail.
class UISettingsCdKeyLayer : public BaseDialogLayer {
 public:
  void OnClickCdKeyReceive();
  void OnClickClose() { CloseSelf(); }

 private:
  void OnAnswer(const std::string& code, const std::string& reply);

  engine::Ref<engine::InputField> CdKeyInputField;

  DESCRIBE(UISettingsCdKeyLayer, BaseDialogLayer, FIELDS(CdKeyInputField),
           METHODS(OnClickCdKeyReceive, OnClickClose))
};

}  // namespace Game
