/*
 * Lets the owl say a won act's lines one by one, all taken from a single config row. OnEnter
 * unpacks the row into lists with one entry per line, ShowField gathers the entries of one index
 * into a field for the owl, and OnNext goes on to the next index or closes the layer. The optional
 * timer calls OnNext too, so both ways forward pass the same touch lock.
 */
#include "tasks/ui_tutorial_victory_layer.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/split.h"
#include "tasks/ui_tutorial_layer.h"

namespace Game {

DESCRIBED(UITutorialVictoryLayer)

namespace {

template <class List>
typename List::value_type At(const List& list, size_t index) {
  // Lists of a row may differ in length: a missing entry becomes an empty string or 0 instead of a
  // read past the end.
  return index < list.size() ? list[index] : typename List::value_type{};
}

std::vector<std::string> Parts(const std::string& text) {
  // Split gives views into the text, so they are copied into strings that can outlive it.
  const std::vector<std::string_view> parts = Split(text, ';');
  return {parts.begin(), parts.end()};
}

/// 12 stands for 1 and then 2.
std::vector<int> Digits(int number) {
  std::vector<int> digits;
  // A negative number counts as 0 and gives the single digit 0.
  for (const char digit : std::to_string(std::max(number, 0))) digits.push_back(digit - '0');
  return digits;
}

}  // namespace

void UITutorialVictoryLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  using Type = TutorialController::TutorialType;
  const Type type = level_ == 1 ? Type::Victory_Level1 : Type::Victory_Level2;
  config_ = Cfg_Tutorial_JsonReader::GetConfig(static_cast<int>(type));
  if (!config_) return CloseSelf();
  _tips = Parts(config_->tips());
  _emotionIcons = Parts(config_->emotionIcon);
  _emotionAlignments = Digits(config_->emotionAlignment);
  _moveDirections = Digits(config_->moveDirection);
  ShowField(0);
}

void UITutorialVictoryLayer::OnExit() {
  CancelInvoke("touch");
  CancelInvoke("next");
  UITutorialInterlude::OnExit();
}

void UITutorialVictoryLayer::ShowField(size_t index) {
  index_ = index;
  // Positions and pivots lie flat in pairs and anchors in fours: index 1 reads position 2 and 3,
  // and its anchors begin at 4.
  TutorialEmotionField field{
      .TextField = {.Content = At(_tips, index),
                    .Position = {At(config_->position, 2 * index), At(config_->position, 2 * index + 1)},
                    .Pivot = {At(config_->pivot, 2 * index), At(config_->pivot, 2 * index + 1)}},
      .EmotionIconPath = At(_emotionIcons, index),
      .EmotionAlignment = static_cast<EmotionAlignment>(At(_emotionAlignments, index)),
      .MoveDirection = static_cast<MoveDirection>(At(_moveDirections, index))};
  for (size_t i = 0; i < field.TextField.Anchors.size(); ++i)
    field.TextField.Anchors[i] = At(config_->anchors, 4 * index + i);
  // One owl serves for all lines; after the first he is entered again with a new field.
  if (owl_)
    owl_->OnEnter(std::make_shared<Bundle>(Bundle().Put(UITutorialEmotionFieldItem::FieldKey, field)));
  else
    owl_ = UITutorialEmotionFieldItem::Create(field, *EmotionFieldTrans);
  if (owl_) owl_->SpeakLow();
  allow_touch_ = false;
  Invoke("touch", DELAY_ALLOW_TOUCH_TIME, 0, [this] { allow_touch_ = true; });
  if (config_->time > 0) Invoke("next", config_->time, 0, [this] { OnNext(); });
}

void UITutorialVictoryLayer::OnNext() {
  if (!allow_touch_) return;
  // The icons decide how many lines there are, not the tips.
  if (index_ + 1 >= _emotionIcons.size()) return CloseSelf();
  // After an early touch the old timer would still run and cut the following line short.
  CancelInvoke("next");
  ShowField(index_ + 1);
}

}  // namespace Game
