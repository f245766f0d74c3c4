#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "publisher/game_recorder_manager.h"

namespace Game {

/// The button that records: floats over every screen, goes where it is dragged, and counts the seconds of a
/// film. Shown and hidden by GameRecorderManager.
class ImageDrag : public engine::PointerTarget {
 public:
  void ShowDrapVidoWindow(bool isShow);
  void ResetTxt();
  void OnButtonClick();
  void SetTextData(const std::string& text);
  /// "09:05"
  static std::string SwitchTimeFormat(int seconds);

  void Awake() override;
  void Update() override;
  uint8_t TakenEvents() const override { return kClick | kDrag; }
  void OnPointerClick(const engine::PointerEvent&) override { OnButtonClick(); }
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

 private:
  void OnUpdateResetTxt();

  engine::Ref<engine::Text> StateTxt;
  engine::Ref<engine::Image> BgImg;
  engine::Ref<engine::Object> parentRectTransform;
  bool _canDrag = false;
  bool _startRecording = false;
  double _lastTime = 0;  // of the last second that was counted
  int _timeCount = 0;

  DESCRIBE(ImageDrag, engine::PointerTarget, FIELDS(StateTxt, BgImg), METHODS(OnButtonClick),
           EVENTS(OnUpdateResetTxt, GameRecorderManager::UpdateImageDragEvent))
};

}  // namespace Game
