#pragma once

#include <deque>

#include "ui/dialogs/toast_manage.h"

namespace Game {

/// Plays the toasts of one parent object, on a panel that lives and dies with it.
class ToastPlayer : public engine::Component {
 public:
  enum PlayMode {
    MinPlayTick,  // starts a short while after the last one, which may still play
    LastPlayEnd   // the next one ends the last one
  };
  static constexpr float kMinPlayTick = 0.2f;  // seconds between two starts
  static constexpr std::string_view TOASTPANEL_PATH = "UI_Common_Toast_ToastPanel_Prefab";

  /// None when the panel's template is missing.
  static ToastPlayer* Create(PlayMode mode);

  void SetParent(engine::Object& parent, ToastManage::Kind kind);
  void Play(Toast& toast);
  void BeginPlayingToast(Toast* toast);
  void RunToast();
  void OnPlayEndListener();

  void Update() override { RunToast(); }

 private:
  void SetCanvas(engine::Object& parent);
  void SetPos(engine::Object& parent);
  Toast* TakeNext();

  PlayMode mode_ = LastPlayEnd;
  ToastManage::Kind kind_ = ToastManage::World;
  engine::Ref<ToastPanel> panel_;
  std::deque<engine::Ref<Toast>> waiting_;
  engine::Ref<Toast> playing_;  // on the screen's own panel
  int running_ = 0;             // toasts whose animation has not ended
  double started_ = 0;          // the last one, by the world's time

  DESCRIBE(ToastPlayer, engine::Component)
};

}  // namespace Game
