#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/core/template.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"

namespace engine {

/// One of several words; a tap opens the list of them.
class Dropdown : public Selectable {
 public:
  std::vector<std::string> options;  // in a template: joined by '|'
  int value = 0;                     // -1: none is chosen; change it by SetValue
  Signal<int> OnValueChanged;
  Ref<Text> Caption;         // shows the choice; its text may be set freely until the next one
  Ref<engine::Object> List;  // shown while open, over everything else
  Ref<engine::Object>
      Item;  // in the list's content: one row, copied for each option; its text gets the words

  void SetOptions(std::vector<std::string> now);  // chooses the first one, without an event
  void SetValue(int now);                         // raises the event when this changes it
  void SetValueSilently(int now);
  bool Opened() const { return opened_; }
  void Open();
  void Close();

  void Awake() override;
  void OnDisable() override;
  void LateUpdate() override;
  void OnPointerClick(const PointerEvent& event) override;

  DESCRIBE(Dropdown, Selectable, FIELDS(options, value, OnValueChanged), OPTIONAL(Caption, List, Item))

 private:
  void ShowCaption();
  void KeepListInSight();
  bool opened_ = false;
  TemplatePtr row_;
  std::optional<Vec2> list_place_;  // below, as the template has it
  std::vector<Ref<engine::Object>> rows_;
};

}  // namespace engine
