#pragma once

#include <string>
#include <string_view>

#include "engine/core/signal.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"

namespace engine {

/// What an input field takes.
enum class InputKind { Any, Number, Alphanumeric, Password };
bool Parse(std::string_view text, InputKind& out);  // "number"

class InputMarks;

/// A line, or several, that the player types. Input methods compose in it. Places and lengths count
/// characters, not bytes.
class InputField : public Selectable {
 public:
  std::string text;  // read it at any time, change it by SetText
  int limit = 0;     // characters; 0: none
  InputKind kind = InputKind::Any;
  bool multiline = false;
  bool read_only = false;
  Signal<std::string> OnChange;   // after every change, from code too
  Signal<std::string> OnEnter;    // the Enter key in a single line; OnEndEdit follows
  Signal<std::string> OnEndEdit;  // the keyboard leaves it: at the press that begins a click elsewhere
  Ref<Text> Words;                // shows the text, as it was typed: without tags
  Ref<Text> Placeholder;          // shown while it is empty

  void SetText(std::string_view now);
  void SetTextSilently(std::string_view now);

  void Focus();  // takes the keyboard
  void Leave();
  bool Focused() const { return focused_; }
  int Caret() const { return caret_; }
  void SetCaret(int place, bool selecting = false);
  void SelectAll();
  std::string Selection() const;

  uint8_t TakenEvents() const override { return kPress | kClick | kDrag | kHover; }
  void Awake() override { Show(); }
  void OnDisable() override;
  void OnSelect() override;
  void OnDeselect() override;
  void OnInput(const InputEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void LateUpdate() override;

  DESCRIBE(InputField, Selectable,
           FIELDS(text, limit, kind, multiline, read_only, OnChange, OnEnter, OnEndEdit),
           OPTIONAL(Words, Placeholder))

 private:
  friend class InputMarks;
  void OnKey(const InputEvent& event);
  void Insert(std::string_view typed);  // in place of the selection
  void Change(std::u32string now, int caret, bool raise);
  bool Takes(char32_t character) const;
  int PlaceAt(const PointerEvent& event) const;
  int LineAbove(int lines) const;
  void Show();
  void KeepCaretInSight();
  void Slide(Vec2 moved);

  std::string composing_;  // what the input method has not finished; shown at the caret
  int composing_caret_ = 0;
  int caret_ = 0, anchor_ = 0;  // the selection lies between them
  double blink_ = 0;            // real time since which the caret blinks
  bool focused_ = false;
  Vec2 slid_{0};  // how far the text has moved for its caret
};

/// Draws caret, selection and the line below what is being composed, over the field's text.
class InputMarks : public Graphic {
 public:
  InputMarks() { takes_touches = false; }
  Ref<InputField> field;
  void Draw(DrawList& out) override;
  DESCRIBE(InputMarks, Graphic)
};

}  // namespace engine
