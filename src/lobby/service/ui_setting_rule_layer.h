#pragma once

#include <string>
#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A page of the rules: a picture and its words.
class SettingRulePage : public engine::Component {
 public:
  engine::Ref<engine::Object> Image;
  engine::Ref<engine::Text> Words, Number;
  DESCRIBE(SettingRulePage, engine::Component, FIELDS(Image, Words, Number))
};

/// A chapter of the rules. The chosen one fills the pages beside the list.
class UISettingRuleItem : public engine::Component {
 public:
  void Init(int index, const std::string& tapName);
  void OnClickNotice();

  engine::Ref<engine::ListView> ScrollView, ContentScrollView;  // the chapters, the pages

 private:
  bool IsSelected() const;
  void RefreshButtonStatus();
  void ShowImage();

  engine::Ref<engine::Object> BtnOn, BtnOff;
  engine::Ref<engine::Text> TextTitleOn, TextTitleOff;
  int _tapIndex = 0;
  std::string _tapName;

  DESCRIBE(UISettingRuleItem, engine::Component, FIELDS(BtnOn, BtnOff, TextTitleOn, TextTitleOff),
           METHODS(OnClickNotice))
};

/// How the game is played, in pictures.
class UISettingRuleLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> CloseLayerKey{"CloseLayerKey"};  // what follows when it closes

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose() { CloseSelf(); }

 private:
  engine::Ref<engine::ListView> ScrollView, ContentScrollView;
  Action _closeLayerCallback;

  DESCRIBE(UISettingRuleLayer, BaseDialogLayer, FIELDS(ScrollView, ContentScrollView), METHODS(OnClickClose))
};

}  // namespace Game
