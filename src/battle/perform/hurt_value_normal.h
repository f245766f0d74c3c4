#pragma once

#include <string>
#include <vector>

#include "ui/dialogs/toast.h"

namespace Game {

/// The number that jumps out of a hero: damage, healing or shield, each in letters of its own.
class HurtValueNormal : public Toast {
 public:
  /// Letters by what the server says of a blow: the first of "A" to "D" that it holds, else the last one.
  static constexpr const char* DamageFontPath[] = {"",
                                                   "UI_Battle_Font_Hurt",
                                                   "UI_Battle_Font_Heal",
                                                   "UI_Battle_Font_Hurt",
                                                   "UI_Battle_Font_Hurt",
                                                   "UI_Battle_Font_Shield"};
  static int GetStateFontIndex(std::string_view state);

  void Init(const std::string& toastText, const std::string& state, bool isCrit);
  void LateUpdate() override;  // a blow may throw its hero half out of the screen

  engine::Vec3 ShowOffset{0};
  bool IsCrit = false;
  std::string curState;

 private:
  void Refresh();

  engine::Ref<engine::Object> Root;
  engine::Ref<engine::Image> CritImage;
  std::vector<engine::Ref<engine::Text>> Letters;  // one text for each kind, named after it
  std::string words_;

  DESCRIBE(HurtValueNormal, Toast, FIELDS(ShowOffset, Root, Letters), OPTIONAL(CritImage))
};

/// On a text that belongs to a hero: whole, also where he stands at the screen's edge.
class WholeWords : public engine::Component {
 public:
  void LateUpdate() override;

  DESCRIBE(WholeWords, engine::Component)
};

}  // namespace Game
