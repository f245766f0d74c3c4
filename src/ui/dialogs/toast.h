#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/parts/animator_tools.h"

namespace Game {

/// A short message that appears and vanishes by itself: the component on the root of a toast's template.
class Toast : public engine::Component {
 public:
  engine::Ref<engine::Object> ParentNode;  // what it belongs to; none: the screen
  engine::Ref<AnimatorTools> ToastAnim;    // plays it and returns it to its pool

  DESCRIBE(Toast, engine::Component)
};

class ToastText : public Toast {
 public:
  engine::Ref<engine::Text> text;
  DESCRIBE(ToastText, Toast, FIELDS(text))
};

/// The tip after an action or an error.
class GameManaTips : public Toast {
 public:
  engine::Ref<engine::Text> text;
  DESCRIBE(GameManaTips, Toast, FIELDS(text))
};

class ToastImage : public Toast {
 public:
  void Init(const std::string& path);

 private:
  engine::Ref<engine::Image> image;
  DESCRIBE(ToastImage, Toast, OPTIONAL(image))
};

/// A state's icon with its name and description; the texts fade with the icon.
class ToastState : public Toast {
 public:
  void Init(const std::string& spritePath, const std::string& name, const std::string& desc);
  void Update() override;

 private:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Text> nameText, descText;
  DESCRIBE(ToastState, Toast, FIELDS(icon, nameText, descText))
};

/// Marks the place at which toasts stand.
class PosControl : public engine::Component {
 public:
  engine::Ref<engine::Object> parentNode;
  bool isUpdate_ = false;
  DESCRIBE(PosControl, engine::Component)
};

/// The canvas of its own on which toasts are played.
class ToastPanel : public engine::Component {
 public:
  engine::Ref<engine::Canvas> canvas;
  engine::Ref<PosControl> posControl;
  DESCRIBE(ToastPanel, engine::Component, FIELDS(canvas, posControl))
};

}  // namespace Game
