#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/extra.h"
#include "model/player/tutorial_fields.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

// The parts of a hint beside the owl: words on a sheet or with an arrow, and what is composed of them.

namespace Game {

/// A part made from its record; none without template.
template <class Item, class Field>
Item* CreateTutorialField(const Field& field, engine::Object& parent) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  engine::Object* made = assets.LoadPrefabNotPool(assets.FindPath(Item::kViewPath), &parent);
  Item* item = made ? made->Get<Item>() : nullptr;
  if (item) item->OnEnter(std::make_shared<Bundle>(Bundle().Put(Item::FieldKey, field)));
  return item;
}

/// Writes the words and puts their sheet where the field says. True when a voice reads them aloud.
bool ShowTutorialText(const TutorialTextField& field, engine::Text& content, engine::Object& sheet);

/// Base of what is said without the owl. Its sheet is as wide as its words.
class UITutorialTextFieldItem : public IUIView {
 public:
  void OnDestroy() override;

 protected:
  void Draw(const TutorialTextField& field);

  engine::Ref<engine::Text> Content;

 private:
  bool speaks_ = false;

  DESCRIBE(UITutorialTextFieldItem, IUIView, FIELDS(Content))
};

class UITutorialColoredTextFieldItem : public UITutorialTextFieldItem {
 public:
  static constexpr std::string_view kViewPath = LayerType::TutorialTextFieldItem;
  static constexpr Extra<TutorialColoredTextField> FieldKey{"ColoredTextField"};
  void OnEnter(const BundlePtr& bundle) override;

 private:
  engine::Ref<engine::Image> BackgroundImg;

  DESCRIBE(UITutorialColoredTextFieldItem, UITutorialTextFieldItem, FIELDS(BackgroundImg))
};

/// Words with an arrow that points away from them.
class UITutorialArrowStyle1TextFieldItem : public UITutorialTextFieldItem {
 public:
  static constexpr std::string_view kViewPath = LayerType::TutorialArrowStyle1TextFieldItem;
  static constexpr Extra<TutorialArrowedTextField> FieldKey{"ArrowStyle1TextField"};
  void OnEnter(const BundlePtr& bundle) override;

 protected:
  /// Where the arrow hangs on the sheet.
  virtual void SetArrowLayout(ArrowAlignment alignment);
  virtual float GetArrowAngle(ArrowDirection direction) const;  // degrees

  engine::Ref<engine::Object> ArrowTrans;
  engine::Vec2 Offset{0};

 private:
  DESCRIBE(UITutorialArrowStyle1TextFieldItem, UITutorialTextFieldItem, FIELDS(ArrowTrans, Offset))
};
/// Its arrow is drawn the other way round.
class UITutorialArrowStyle2TextFieldItem : public UITutorialArrowStyle1TextFieldItem {
 public:
  static constexpr std::string_view kViewPath = LayerType::TutorialArrowStyle2TextFieldItem;

 protected:
  void SetArrowLayout(ArrowAlignment alignment) override;
  float GetArrowAngle(ArrowDirection direction) const override;

 private:
  DESCRIBE(UITutorialArrowStyle2TextFieldItem, UITutorialArrowStyle1TextFieldItem)
};

/// The same words in several places.
class UITutorialMultiTextCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::TutorialMultiTextCompositeFieldItem;
  static constexpr Extra<std::vector<TutorialColoredTextField>> FieldKey{"MultiTextCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UITutorialMultiTextCompositeFieldItem, IUIView)
};
class UI2DDecoratedTextCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::Tutorial2DDecoratedTextCompositeFieldItem;
  static constexpr Extra<Tutorial2DDecoratedTextField> FieldKey{"2DDecoratedTextCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UI2DDecoratedTextCompositeFieldItem, IUIView)
};
class UI2DDecoratedEmotionCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::Tutorial2DDecoratedEmotionCompositeFieldItem;
  static constexpr Extra<Tutorial2DDecoratedEmotionCompositeField> FieldKey{
      "2DDecoratedEmotionCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UI2DDecoratedEmotionCompositeFieldItem, IUIView)
};
/// The owl, and an effect in the scene that goes with him.
class UI3DDecoratedEmotionCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::Tutorial3DDecoratedEmotionCompositeFieldItem;
  static constexpr Extra<Tutorial3DDecoratedEmotionCompositeField> FieldKey{
      "3DDecoratedEmotionCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;
  void OnDestroy() override;

 private:
  engine::Ref<engine::Object> effect_;

  DESCRIBE(UI3DDecoratedEmotionCompositeFieldItem, IUIView)
};
class UI2DDecoratedEmotionArrowTextCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::Tutorial2DDecoratedEmotionArrowTextCompositeField;
  static constexpr Extra<Tutorial2DDecoratedEmotionArrowTextCompositeField> FieldKey{
      "2DDecoratedArrowTextCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UI2DDecoratedEmotionArrowTextCompositeFieldItem, IUIView)
};
class UI3DDecoratedEmotionArrowTextCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath = LayerType::Tutorial3DDecoratedEmotionArrowTextCompositeField;
  static constexpr Extra<Tutorial3DDecoratedEmotionArrowTextCompositeField> FieldKey{
      "3DDecoratedEmotionArrowTextCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UI3DDecoratedEmotionArrowTextCompositeFieldItem, IUIView)
};
class UIMixedDecoratedEmotionTextCompositeFieldItem : public IUIView {
 public:
  static constexpr std::string_view kViewPath =
      LayerType::TutorialMixedDecoratedEmotionTextCompositeFieldItem;
  static constexpr Extra<TutorialMixedDecoratedEmotionTextCompositeField> FieldKey{
      "MixedDecoratedEmotionTextCompositeField"};
  void OnEnter(const BundlePtr& bundle) override;

  DESCRIBE(UIMixedDecoratedEmotionTextCompositeFieldItem, IUIView)
};

}  // namespace Game
