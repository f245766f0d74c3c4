#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"

namespace Game {

/// What the player has set about picture and sound: `Singleton<SettingsController>`.
class SettingsController {
 public:
  static constexpr engine::Event<> ResetResolutionEvent{"SettingsController.ResetResolutionEvent"};

  /// Frames a second: Constant::FRAME_RATE_60 or _30.
  int GetFps() const;
  void SetFps(int fps);
  float GetMusic() const;
  void SetMusic(float musicVolume);
  float GetSound() const;
  void SetSound(float effectVolmue);
  // The places of the chosen languages among those that LanguageMgr offers; -1: of none.
  int GetLang() const;
  int GetVocalLang() const;
  /// By the language's English name. The server learns of the texts' one.
  void SetLang(const std::string& lang);
  void SetVocalLang(const std::string& lang);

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
