/*
 * Turns tutorial records into objects on the screen: words on a sheet, arrows, the owl,
 * decorations and effects. CreateTutorialField loads an item's template, puts the record in a
 * bundle under the item's FieldKey and calls OnEnter, where FieldOf takes it out again. Text items
 * write and place themselves through Draw and ShowTutorialText, while composed ones use
 * CreateTutorialField again for parts below their own object. What has to be undone later is kept
 * in speaks_ and effect_, which OnDestroy reads.
 */
#include "tasks/tutorial_field_items.h"

#include <algorithm>
#include <vector>

#include "foundation/audio_mgr.h"
#include "tasks/ui_tutorial_layer.h"

namespace Game {

DESCRIBED(UITutorialTextFieldItem)
DESCRIBED(UITutorialColoredTextFieldItem)
DESCRIBED(UITutorialArrowStyle1TextFieldItem)
DESCRIBED(UITutorialArrowStyle2TextFieldItem)
DESCRIBED(UITutorialMultiTextCompositeFieldItem)
DESCRIBED(UI2DDecoratedTextCompositeFieldItem)
DESCRIBED(UI2DDecoratedEmotionCompositeFieldItem)
DESCRIBED(UI3DDecoratedEmotionCompositeFieldItem)
DESCRIBED(UI2DDecoratedEmotionArrowTextCompositeFieldItem)
DESCRIBED(UI3DDecoratedEmotionArrowTextCompositeFieldItem)
DESCRIBED(UIMixedDecoratedEmotionTextCompositeFieldItem)

namespace {

template <class Item>
auto FieldOf(const BundlePtr& bundle) {
  // Without a bundle the record is a value-initialised one, so OnEnter goes on with defaults. The
  // decltype names the type and does not touch the null bundle.
  return bundle ? bundle->Get(Item::FieldKey) : decltype(bundle->Get(Item::FieldKey))();
}

/// A template by its key, below this object; none when either is missing.
engine::Object* Place(const std::string& key, engine::Object* parent) {
  if (key.empty() || !parent) return nullptr;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  return assets.LoadPrefabNotPool(assets.FindPath(key), parent);
}
void PlaceDecoration(const Tutorial2DDecoratedField& field, engine::Object& parent) {
  engine::Object* made = Place(field.Path, &parent);
  // An object without a rectangle has no anchors to set; it stays as its template made it.
  if (!made || !made->IsRect()) return;
  made->SetAnchors({field.Anchors[0], field.Anchors[1]}, {field.Anchors[2], field.Anchors[3]});
  made->SetPivot(field.Pivot);
  made->SetAnchoredPosition(field.Position);
}

void CreateArrowedText(const TutorialArrowedTextField& field, TutorialArrowType type,
                       engine::Object& parent) {
  if (field.TextField.Content.empty()) return;
  if (type == TutorialArrowType::Style1)
    CreateTutorialField<UITutorialArrowStyle1TextFieldItem>(field, parent);
  // Style2 inherits FieldKey and OnEnter from Style1, so the same record reaches both under the
  // same key. A type other than these two makes nothing.
  if (type == TutorialArrowType::Style2)
    CreateTutorialField<UITutorialArrowStyle2TextFieldItem>(field, parent);
}

}  // namespace

// ---------------------------------------------------------------- words

bool ShowTutorialText(const TutorialTextField& field, engine::Text& content, engine::Object& sheet) {
  content.SetText(field.Content);
  sheet.SetAnchors({field.Anchors[0], field.Anchors[1]}, {field.Anchors[2], field.Anchors[3]});
  sheet.SetPivot(field.Pivot);
  sheet.SetAnchoredPosition(field.Position);
  if (field.VocalPath.empty()) return false;
  AudioMgr::PlayVocal(field.VocalPath);
  return true;
}

void UITutorialTextFieldItem::Draw(const TutorialTextField& field) {
  constexpr float kWidest = 360, kMargins = 44;
  speaks_ = ShowTutorialText(field, *Content, Object());
  // Content must hold its words by now, as the width follows from them: 200 wide gives a sheet of
  // 244, while 330 would give 374 and is held at 360.
  Object().SetWidth(std::min(kWidest, Content->PreferredWidth() + kMargins));
}

void UITutorialTextFieldItem::OnDestroy() {
  // FadeVocal takes no path, so a sheet that started no voice must not call it: it could silence
  // another one's.
  if (speaks_) AudioMgr::FadeVocal();
}

void UITutorialColoredTextFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UITutorialColoredTextFieldItem>(bundle);
  Draw(field.TextField);
  if (field.BackgroundColor) BackgroundImg->color = *field.BackgroundColor;
  if (field.FontColor) Content->color = *field.FontColor;
}

void UITutorialArrowStyle1TextFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UITutorialArrowStyle1TextFieldItem>(bundle);
  Draw(field.TextField);
  SetArrowLayout(field.ArrowAlignment);
  // Read after Draw, which sets the width that the right side needs.
  const engine::Vec2 size = Object().Size();
  const auto place = [&]() -> engine::Vec2 {
    switch (field.ArrowAlignment) {
      case ArrowAlignment::Left:
        return {-Offset.x, 0};
      case ArrowAlignment::Bottom:
        // Measured down from the top edge, where SetArrowLayout anchors the arrow: with a height
        // of 80 and an Offset.y of 6 this is -86.
        return {0, -size.y - Offset.y};
      case ArrowAlignment::Right:
        return {size.x + Offset.x, 0};
      case ArrowAlignment::Top:
        return {0, Offset.y};
    }
    return engine::Vec2(0);
  };
  ArrowTrans->SetAnchoredPosition(place());
  ArrowTrans->SetLocalEuler({0, 0, GetArrowAngle(field.ArrowDirection)});
}

void UITutorialArrowStyle1TextFieldItem::SetArrowLayout(ArrowAlignment alignment) {
  const bool beside = alignment == ArrowAlignment::Left || alignment == ArrowAlignment::Right;
  // Left and Right share the middle of the left edge, Top and Bottom that of the upper edge.
  // OnEnter adds the size for Right and Bottom to reach the opposite edge, so the two methods must
  // change together.
  const engine::Vec2 anchor = beside ? engine::Vec2(0, 0.5f) : engine::Vec2(0.5f, 1);
  ArrowTrans->SetAnchors(anchor, anchor);
  ArrowTrans->SetPivot({0.5f, 1});
}

float UITutorialArrowStyle1TextFieldItem::GetArrowAngle(ArrowDirection direction) const {
  switch (direction) {
    case ArrowDirection::Left:
      return -90;
    case ArrowDirection::Right:
      return 90;
    case ArrowDirection::Up:
      return 180;
    case ArrowDirection::Down:
      break;
  }
  // The arrow as drawn points down; the other directions turn it around z, counterclockwise when
  // positive.
  return 0;
}

void UITutorialArrowStyle2TextFieldItem::SetArrowLayout(ArrowAlignment alignment) {
  // Sets the anchors for all sides and the pivot that Bottom keeps. It has to run first, or it
  // would undo the pivots below.
  UITutorialArrowStyle1TextFieldItem::SetArrowLayout(alignment);
  if (alignment == ArrowAlignment::Left) ArrowTrans->SetPivot({1, 0.5f});
  if (alignment == ArrowAlignment::Right) ArrowTrans->SetPivot({0, 0.5f});
  if (alignment == ArrowAlignment::Top) ArrowTrans->SetPivot({0.5f, 0});
}

float UITutorialArrowStyle2TextFieldItem::GetArrowAngle(ArrowDirection direction) const {
  switch (direction) {
    case ArrowDirection::Left:
      return 90;
    case ArrowDirection::Right:
      return 270;
    case ArrowDirection::Up:
      return 360;
    case ArrowDirection::Down:
      break;
  }
  // Half a turn more than the base gives: -90 becomes 90, 90 becomes 270, 180 becomes 360 and 0
  // becomes 180.
  return 180;
}

// ---------------------------------------------------------------- composed

void UITutorialMultiTextCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  // FieldOf returns by value, and the loop keeps that list alive until it ends. An empty list
  // makes nothing.
  for (const auto& field : FieldOf<UITutorialMultiTextCompositeFieldItem>(bundle))
    CreateTutorialField<UITutorialColoredTextFieldItem>(field, Object());
}

void UI2DDecoratedTextCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UI2DDecoratedTextCompositeFieldItem>(bundle);
  CreateTutorialField<UITutorialColoredTextFieldItem>(field.ColoredTextField, Object());
  PlaceDecoration(field.Decorated2DField, Object());
}

void UI2DDecoratedEmotionCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UI2DDecoratedEmotionCompositeFieldItem>(bundle);
  CreateTutorialField<UITutorialEmotionFieldItem>(field.EmotionField, Object());
  PlaceDecoration(field.Decorated2DField, Object());
}

void UI3DDecoratedEmotionCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UI3DDecoratedEmotionCompositeFieldItem>(bundle);
  CreateTutorialField<UITutorialEmotionFieldItem>(field.EmotionField, Object());
  // The effect hangs below an object given by the record, not below this item, so OnDestroy has to
  // remove it. An empty path or a missing parent leaves effect_ null.
  effect_ = Place(field.EffectPath, field.EffectParent.Get());
  if (effect_ && field.AsFirstSibling) effect_->SetAsFirstSibling();
}
void UI3DDecoratedEmotionCompositeFieldItem::OnDestroy() {
  if (effect_) effect_->Destroy();
}

void UI2DDecoratedEmotionArrowTextCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UI2DDecoratedEmotionArrowTextCompositeFieldItem>(bundle);
  CreateTutorialField<UI2DDecoratedEmotionCompositeFieldItem>(field.Decorated2DEmotionCompositeField,
                                                              Object());
  CreateArrowedText(field.ArrowedTextField, field.ArrowType, Object());
}

void UI3DDecoratedEmotionArrowTextCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UI3DDecoratedEmotionArrowTextCompositeFieldItem>(bundle);
  // The nested item holds the effect and removes it in its own OnDestroy, so there is nothing to
  // undo here.
  CreateTutorialField<UI3DDecoratedEmotionCompositeFieldItem>(field.Decorated3DEmotionCompositeField,
                                                              Object());
  CreateArrowedText(field.ArrowedTextField, field.ArrowType, Object());
}

void UIMixedDecoratedEmotionTextCompositeFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = FieldOf<UIMixedDecoratedEmotionTextCompositeFieldItem>(bundle);
  CreateTutorialField<UI3DDecoratedEmotionCompositeFieldItem>(field.Decorated3DEmotionCompositeField,
                                                              Object());
  CreateTutorialField<UI2DDecoratedTextCompositeFieldItem>(field.Decorated2DTextField, Object());
}

}  // namespace Game
