#pragma once

#include <string>
#include <vector>

#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Says what is wrong with the current lineup. The player mends it, or undoes what he has changed.
class TeamLineupALert : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> kOnCancelCallback{"onCancelCallback"};
  static constexpr Extra<Action> kOnContinueCallback{"onContinueCallback"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose();   // result 1
  void OnClickCancel();  // result 0

 private:
  Action onContinueCallback_, onCancelCallback_;
  engine::Ref<engine::Text> TextMsg;
  std::vector<engine::Ref<engine::Object>> Faces;  // the heroes in question

  DESCRIBE(TeamLineupALert, BaseDialogLayer, FIELDS(TextMsg, Faces), METHODS(OnClickClose, OnClickCancel))
};

/// A lineup gets another name; with it it is the one in use.
class TeamLineupReNameDialog : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kId{"id"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickConfirm();
  void OnClickClose() { CloseSelf(); }

 private:
  /// Why it can't be had.
  void Refuse(const char* text_key, bool with_sound);

  int teamLineupIndex_ = 0;
  std::string oldName_;
  engine::Ref<engine::InputField> NameInputField;
  std::vector<engine::Ref<engine::Object>> Faces;

  DESCRIBE(TeamLineupReNameDialog, BaseDialogLayer, FIELDS(NameInputField, Faces),
           METHODS(OnClickConfirm, OnClickClose))
};

}  // namespace Game
