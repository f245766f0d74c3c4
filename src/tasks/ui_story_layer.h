#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "net/connection_events.h"
#include "tasks/story_controller.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One who takes part in a story. Whoever is silent stands in the shade, behind the speaker.
class UIStoryPortraitItem : public engine::Component {
 public:
  void Show(const StoryModel::StoryPortraitNode& node);

 private:
  engine::Ref<engine::Image> Portrait, Emoji;

  DESCRIBE(UIStoryPortraitItem, engine::Component, FIELDS(Portrait, Emoji))
};

/// A conversation on the stage. A tap ends the line that is being said, the next one goes on.
class UIStoryLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> CallbackKey{"Callback"};
  static constexpr engine::Event<> OptionViewAppearedEvent{"UIStoryLayer.OptionViewAppearedEvent"};
  static constexpr engine::Event<> OptionClickedEvent{"UIStoryLayer.OptionClickedEvent"};
  static constexpr engine::Event<> ViewWillDismiss{"UIStoryLayer.ViewWillDismiss"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnDialogClicked();
  void OnOptionClicked(int option);
  void OnJumpClicked();

 private:
  using Node = StoryModel::StoryNode;
  void Draw(const Node* node);
  void Say(const StoryModel::StoryDialogNode& line);
  void SaidAll();
  void OnTriggerNextEvent(int node);
  void Close();

  Node node_;  // a copy: another story may be loaded
  Action callback_;
  std::string bgMusic_, line_;
  size_t said_ = 0;  // bytes of the line
  engine::Ref<engine::Image> Background;
  engine::Ref<UIStoryPortraitItem> Left, Middle, Right;
  engine::Ref<engine::Object> DialogObj, OptionLayout, NextEffect, NameLeft, NameRight;
  engine::Ref<engine::Text> VocalWords, HeroNameLeft, HeroNameRight;
  engine::Ref<engine::Button> JumpButton;
  std::vector<engine::Ref<engine::Button>> Options;

  DESCRIBE(UIStoryLayer, BaseDialogLayer,
           FIELDS(Background, Left, Middle, Right, DialogObj, OptionLayout, NextEffect, NameLeft, NameRight,
                  VocalWords, HeroNameLeft, HeroNameRight, JumpButton, Options),
           METHODS(OnDialogClicked, OnOptionClicked, OnJumpClicked),
           EVENTS(OnTriggerNextEvent, StoryController::TriggerNextEvent))
};

/// The poster: its name is the field in which he types his own.
class UITutorialChangeNameLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> kCallback{"Callback"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnRandomClicked();
  void OnConfirmClicked();
  void OnInputFieldEndEdit();

 private:
  void Refuse(const char* text, bool sound);
  void OnReconnectEvent();

  Action callback_;
  engine::Ref<engine::InputField> NameInputField;
  engine::Ref<engine::Button> ConfirmButton;

  DESCRIBE(UITutorialChangeNameLayer, BaseDialogLayer, FIELDS(NameInputField, ConfirmButton),
           METHODS(OnRandomClicked, OnConfirmClicked, OnInputFieldEndEdit),
           EVENTS(OnReconnectEvent, kReconnected))
};

}  // namespace Game
