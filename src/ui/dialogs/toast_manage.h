#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "ui/dialogs/toast.h"

namespace Game {

class ToastPlayer;

/// Shows toasts: those of the whole screen one at a time, those over a scene object close behind each other.
class ToastManage : public engine::Component {
 public:
  enum ToastType : int { GameManaTips, HurtValueNormal, ToastImage, ToastText, Default };
  enum Kind { World, Top };

  static constexpr std::string_view CANVAS_PARENT_DEFAULT = "LayerUI";

  static ToastManage* Instance();
  static ToastManage& Create();

  /// None when there is no template.
  static Toast* Play(ToastType type, engine::Object* parentNode = nullptr);
  /// The text tip; the next one takes its place. Nothing for an empty text.
  static void MakeUIText(const std::string& text);
  static void MakeBattleUIText(const std::string& text, engine::Object* parentNode);
  static std::string GetTypeName(ToastType type);

  void Awake() override;

 private:
  void AddAndPlayToast(Toast& toast);

  struct Entry {
    engine::Ref<engine::Object> parent;
    engine::Ref<ToastPlayer> player;
  };
  std::vector<Entry> players_;

  DESCRIBE(ToastManage, engine::Component, METHODS(Create, Play, MakeUIText, MakeBattleUIText, GetTypeName))
};

}  // namespace Game
