#pragma once

#include <array>

#include "engine/motion/animator.h"
#include "engine/ui/text.h"
#include "model/player/red_point_events.h"
#include "ui/parts/tab_group.h"

namespace Game {

/// A tab whose icon rises when it is selected. Its title glows while something below its badge anchor is lit.
class UILobbyTabEntry : public UITabEntry {
 public:
  void Awake() override;
  void Start() override;
  void SwapIn() override;
  void SwapOut() override;
  bool HaveRedPoint() const;

 private:
  void OnCheckRedPoint() { ShowHaveRedPointEvent(); }
  void ShowHaveRedPointEvent();
  void Play(std::string_view state);
  void Raise(float height);

  static constexpr float _iconYOffset = 10;
  static constexpr std::array colorStrs{"#F7D5A6", "#FFFAAD"};  // without and with a badge

  engine::Ref<engine::Object> ImgIcon, RedPoint;
  engine::Ref<engine::Text> Title;
  engine::Ref<engine::Animator> anim_;  // of the icon

  DESCRIBE(UILobbyTabEntry, UITabEntry, FIELDS(ImgIcon, RedPoint, Title),
           EVENTS(OnCheckRedPoint, kRedPointsCounted))
};

/// A tab that changes its title's colour and shows an effect.
class UIPVPTabEntry : public UITabEntry {
 public:
  void SwapIn() override { Show(true); }
  void SwapOut() override { Show(false); }

 private:
  void Show(bool selected);

  engine::Ref<engine::Object> SelectEffect;
  engine::Ref<engine::Text> Title;
  engine::Color DefaulColor, HighlightColor;

  DESCRIBE(UIPVPTabEntry, UITabEntry, FIELDS(DefaulColor, HighlightColor), OPTIONAL(SelectEffect, Title))
};

}  // namespace Game
