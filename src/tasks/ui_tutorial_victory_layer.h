#pragma once

#include <string>
#include <vector>

#include "tasks/interludes.h"

namespace Game {

class UITutorialEmotionFieldItem;

/// The owl is moved by a won act. Only he himself takes touches: the bow stays in reach.
class UITutorialVictoryLayer : public UITutorialInterlude {
 public:
  static constexpr float DELAY_ALLOW_TOUCH_TIME = 0.5f;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  /// His next line; after the last one he leaves.
  void OnNext();

 private:
  void ShowField(size_t index);

  const struct Cfg_Tutorial_JsonData* config_ = nullptr;
  std::vector<std::string> _tips, _emotionIcons;
  std::vector<int> _emotionAlignments, _moveDirections;
  size_t index_ = 0;
  bool allow_touch_ = false;
  engine::Ref<engine::Object> EmotionFieldTrans;
  engine::Ref<UITutorialEmotionFieldItem> owl_;

  DESCRIBE(UITutorialVictoryLayer, UITutorialInterlude, FIELDS(EmotionFieldTrans), METHODS(OnNext))
};

}  // namespace Game
