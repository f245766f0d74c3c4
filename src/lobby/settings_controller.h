#pragma once

#include <vector>

namespace Game {

/// What the player has set about picture and sound: `Singleton<SettingsController>`.
class SettingsController {
 public:
  static constexpr const char* ResetResolutionEvent = "SettingsController.ResetResolutionEvent";

  /// Share of the full picture size that is drawn, 0.5 to 1.
  float GetResolutionValue() const;
  void SetResolutionValue(float value);
  /// Draws at the size that fits this screen and the player's choice. At start-up and after every pause.
  void ResetResolution();

  /// The chapters of the rules; one is open.
  struct SettingRules {
    int id = 0;
    bool isSelected = false;
  };
  std::vector<SettingRules> rules;
  /// So many, the first one open.
  void SetSettingRulesData(int num);
  void RefreshSettingRulesStatus(int id);

 private:
  int scaleWidth = 0;  // 0 until first asked
  int scaleHeight = 0;
};

}  // namespace Game
