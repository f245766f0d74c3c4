#pragma once

#include <optional>
#include <vector>

#include "engine/ui/pointer.h"
#include "foundation/message_center.h"

namespace Game {

/// Clicks and long presses for any widget, hung on it at run time. Handlers get the object, and the parameter
/// list of their kind when there is one. Reached through UITools.
class PointerClickListener : public engine::PointerTarget {
 public:
  using Params = std::vector<engine::Value>;

  /// The object's listener, made when it has none.
  static PointerClickListener& Get(engine::Object& go) { return go.GetOrAdd<PointerClickListener>(); }

  MessageHandler onClick, onClick2;  // the second of each pair is called when there is a parameter list
  MessageHandler onLongClickBegin, onLongClickBegin2;
  MessageHandler onLongClickEnd, onLongClickEnd2;

  void SetParam(Params param) { parameter_ = std::move(param); }
  void SetParamBeginLongClick(Params param) { parameterBeginLongClick_ = std::move(param); }
  void SetParamEndLongClick(Params param) { parameterEndLongClick_ = std::move(param); }
  /// Drops a click that follows the last one within a second.
  void EnableClickIntervalCheck(bool enable) { clickIntervalCheck_ = enable; }
  void EnableLongClick(bool enable);
  /// Only taps on the object itself count, none on what lies upon it.
  void SetOnlyItself(bool only) { onlyItself_ = only; }

  uint8_t TakenEvents() const override { return kPress | kClick | kHover; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnDisable() override { isPointerDown_ = longPressTriggered_ = false; }
  void Update() override;

 private:
  static constexpr double longClickInterval_ = 0.36;  // seconds
  static constexpr double clickInterval_ = 1;

  void Call(const MessageHandler& plain, const MessageHandler& with_params,
            const std::optional<Params>& params);

  std::optional<Params> parameter_, parameterBeginLongClick_, parameterEndLongClick_;
  bool clickIntervalCheck_ = false;
  bool needLongClick_ = false;
  bool onlyItself_ = false;
  bool isPointerDown_ = false;
  bool longPressTriggered_ = false;
  double longClickTime_ = 0;
  double lastClickTime_ = -1e9;

  DESCRIBE(PointerClickListener, engine::PointerTarget)
};

}  // namespace Game
