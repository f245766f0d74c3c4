/*
 * Edits text by keyboard, input method and pointer. The event system gives and takes the focus
 * through OnSelect and OnDeselect, and OnInput listens only in between. Edits end in Change, which
 * filters, stores and shows the text. The caret and the anchor count characters, not bytes, and
 * the selection lies between them. What is still being composed waits in composing_, outside the
 * text, until it is committed or the focus goes.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/services/device.h"
#include "engine/text/utf8.h"
#include "engine/ui/event_system.h"
#include "engine/ui/names.h"

namespace engine {

DESCRIBED(InputField)
DESCRIBED(InputMarks)
namespace {

constexpr char32_t kHidden = U'•';
constexpr double kBlink = 0.53;  // seconds on, seconds off

/// A rectangle of an object's own units, in screen pixels.
Rect OnScreen(const Object& object, Rect local) {
  const auto* canvas = object.GetAbove<Canvas>();
  // Without a canvas or a camera, world units are taken for screen pixels.
  const Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  const auto place = [&](Vec2 point) {
    const Vec3 world = object.LocalToWorld(Vec3(point, 0));
    return Vec2(camera ? camera->WorldToScreen(world) : world);
  };
  const Vec2 from = place(local.min), to = place(local.Max());
  // The mapping may turn an axis over, so the corners are put in order again.
  return {glm::min(from, to), glm::abs(to - from)};
}

}  // namespace

bool Parse(std::string_view text, InputKind& out) {
  return ParseName(text, {"any", "number", "alphanumeric", "password"}, out);
}

// ---------------------------------------------------------------- the text

bool InputField::Takes(char32_t character) const {
  if (character == '\n') return multiline;
  if (character < 0x20 || character == 0x7f) return false;
  const bool digit = character >= '0' && character <= '9';
  // The bit 0x20 turns ASCII capitals into small letters: 'A' is 0x41 and becomes 0x61.
  const bool letter = (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
  // Signs and points pass at any place, so "1-2." can be entered: who reads the text must still
  // check that it is a number.
  if (kind == InputKind::Number) return digit || character == '-' || character == '.';
  if (kind == InputKind::Alphanumeric) return digit || letter;
  return true;
}

void InputField::Change(std::u32string now, int caret, bool raise) {
  // Filtered before it is cut, so characters that are dropped do not count towards the limit. A
  // limit of 0 or less means none.
  std::erase_if(now, [this](char32_t character) { return !Takes(character); });
  if (limit > 0 && static_cast<int>(now.size()) > limit) now.resize(static_cast<size_t>(limit));
  caret_ = anchor_ = std::clamp(caret, 0, static_cast<int>(now.size()));
  // The blinking starts over, so the caret is lit right after each edit.
  blink_ = World::Get().Time.real_now;
  std::string bytes = ToUtf8(now);
  const bool changed = bytes != text;
  text = std::move(bytes);
  Show();
  // Told last, when text, caret and looks agree, and with a copy, so a listener may set the text
  // itself.
  if (changed && raise) OnChange(std::string(text));
}

void InputField::SetText(std::string_view now) {
  composing_.clear();
  // The caret goes to the end: Change clamps the large number to the length.
  Change(ToCharacters(now), 1 << 30, true);
}

void InputField::SetTextSilently(std::string_view now) {
  composing_.clear();
  Change(ToCharacters(now), 1 << 30, false);
}

// Replaces the selection, so an empty string deletes it.
void InputField::Insert(std::string_view typed) {
  std::u32string now = ToCharacters(text), more = ToCharacters(typed);
  std::erase_if(more, [this](char32_t character) { return !Takes(character); });
  const auto size = static_cast<int>(now.size());
  const int from = std::clamp(std::min(caret_, anchor_), 0, size),
            to = std::clamp(std::max(caret_, anchor_), 0, size);
  // What is typed gives way, not the text behind the caret, which Change would cut. With a limit
  // of 10 and 3 of 8 characters selected there is room for 10 - (8 - 3) = 5.
  if (limit > 0)
    more.resize(
        static_cast<size_t>(std::clamp(limit - (size - (to - from)), 0, static_cast<int>(more.size()))));
  now.replace(static_cast<size_t>(from), static_cast<size_t>(to - from), more);
  Change(std::move(now), from + static_cast<int>(more.size()), true);
}

std::string InputField::Selection() const {
  const std::u32string all = ToCharacters(text);
  const auto from = static_cast<size_t>(std::min(caret_, anchor_)),
             to = static_cast<size_t>(std::max(caret_, anchor_));
  // The check keeps substr from throwing when the selection begins beyond the text.
  return from < all.size() ? ToUtf8(std::u32string_view(all).substr(from, to - from)) : std::string();
}

void InputField::SetCaret(int place, bool selecting) {
  caret_ = std::clamp(place, 0, static_cast<int>(ToCharacters(text).size()));
  // While selecting, the anchor stays, and the selection spans from it to the caret.
  if (!selecting) anchor_ = caret_;
  blink_ = World::Get().Time.real_now;
}

void InputField::SelectAll() {
  SetCaret(0);
  SetCaret(1 << 30, true);
}

// ---------------------------------------------------------------- keyboard

void InputField::Focus() {
  // Goes by way of the event system, so the widget selected before hears OnDeselect.
  if (interactable) EventSystem::Get().Select(&Object());
}

void InputField::Leave() {
  // OnDeselect, called through this, does the actual work of leaving.
  if (focused_) EventSystem::Get().Select(nullptr);
}

void InputField::OnSelect() {
  // A read-only field can be selected but never gets the focus, so it takes no keys.
  if (read_only) return;
  focused_ = true;
  blink_ = World::Get().Time.real_now;
  Input::Get().StartText(OnScreen(Object(), Object().LocalRect()));
  Show();
}

void InputField::OnDeselect() {
  if (!focused_) return;
  // Cleared before any listener is called, so a Leave from within one does nothing.
  focused_ = false;
  // composing_ is emptied before Insert shows the text, or its characters would appear twice.
  if (!composing_.empty()) Insert(std::exchange(composing_, {}));  // nothing typed is lost
  anchor_ = caret_;
  Input::Get().StopText();
  Show();
  OnEndEdit(std::string(text));
}

void InputField::OnDisable() {
  Selectable::OnDisable();
  Leave();
}

void InputField::OnInput(const InputEvent& event) {
  if (!focused_) return;
  switch (event.kind) {
    case InputEvent::Kind::Text:
      // The committed text takes the place of what was being composed.
      composing_.clear();
      Insert(event.text);
      break;
    case InputEvent::Kind::Composition:
      // The start of a composition deletes the selection, as typing would.
      if (composing_.empty() && !event.text.empty() && caret_ != anchor_) Insert("");
      composing_ = event.text;
      composing_caret_ = event.caret;
      Show();
      break;
    case InputEvent::Kind::KeyDown:
      if (composing_.empty()) OnKey(event);  // otherwise the input method's business
      break;
    default:
      break;
  }
}

void InputField::OnKey(const InputEvent& event) {
  const bool selected = caret_ != anchor_;
  const auto erase = [&](int step) {
    // With nothing selected, the neighbouring character is selected and then deleted. At either
    // end the caret cannot move, so nothing happens.
    if (!selected) SetCaret(caret_ + step, true);
    if (caret_ != anchor_) Insert("");
  };
  switch (event.key) {
    case Key::Enter:
    case Key::KeypadEnter:
      if (multiline) return Insert("\n");
      {
        // The listener may destroy the field, so it is touched again only if it still exists.
        const Ref<InputField> self = this;
        OnEnter(std::string(text));
        if (self) Leave();
      }
      break;
    case Key::Back:
      return Leave();
    case Key::Backspace:
      return erase(-1);
    case Key::Delete:
      return erase(1);
    case Key::Left:
      // Without shift, a selection collapses to its near end: with the caret at 5 and the anchor
      // at 2, Left goes to 2 and not to 4.
      return SetCaret(selected && !event.shift ? std::min(caret_, anchor_) : caret_ - 1, event.shift);
    case Key::Right:
      return SetCaret(selected && !event.shift ? std::max(caret_, anchor_) : caret_ + 1, event.shift);
    case Key::Up:
      return SetCaret(LineAbove(1), event.shift);
    case Key::Down:
      return SetCaret(LineAbove(-1), event.shift);
    case Key::Home:
      return SetCaret(0, event.shift);
    case Key::End:
      return SetCaret(1 << 30, event.shift);
    case Key::SelectAll:
      return SelectAll();
    case Key::Copy:
    case Key::Cut:
      // A password must not reach the clipboard, neither by copy nor by cut.
      if (!selected || kind == InputKind::Password) return;
      Device::SetClipboard(Selection());
      if (event.key == Key::Cut) Insert("");
      break;
    case Key::Paste:
      return Insert(Device::Clipboard());
    default:
      break;
  }
}

int InputField::LineAbove(int lines) const {
  if (!Words) return caret_;
  const TextLayout& layout = Words->Layout();
  const Rect at = layout.CharacterRect(caret_);
  // Goes up or down by the height of the caret's character at the same x and takes the place
  // nearest to that point.
  return layout.CaretAt(Vec2(at.min.x, at.Center().y + at.size.y * static_cast<float>(lines)));
}

// ---------------------------------------------------------------- pointer

int InputField::PlaceAt(const PointerEvent& event) const {
  return Words ? Words->Layout().CaretAt(event.In(Words->Object())) : 1 << 30;
}

void InputField::OnPointerDown(const PointerEvent& event) {
  Selectable::OnPointerDown(event);
  // The event system selects before it tells of the press, so the first tap already sets the
  // caret. While something is composed, the caret stays.
  if (focused_ && composing_.empty()) SetCaret(PlaceAt(event));
}

void InputField::OnDrag(const PointerEvent& event) {
  // The press has set the anchor, so dragging selects from there.
  if (focused_ && composing_.empty()) SetCaret(PlaceAt(event), true);
}

// ---------------------------------------------------------------- looks

void InputField::Show() {
  if (Placeholder) Placeholder->Object().SetActive(text.empty() && composing_.empty());
  if (!Words) return;
  Words->tags = false;
  Words->wrap = multiline;
  std::u32string shown = ToCharacters(text);
  // One mark for each character, so caret positions fit the hidden text too.
  if (kind == InputKind::Password) std::ranges::fill(shown, kHidden);
  const auto caret = std::clamp<size_t>(static_cast<size_t>(caret_), 0, shown.size());
  // Goes into the shown copy alone; the text itself does not have it yet.
  if (!composing_.empty()) shown.insert(caret, ToCharacters(composing_));
  Words->SetText(ToUtf8(shown));
  if (!Words->Object().Get<InputMarks>())
    Words->Object().Add<InputMarks>([this](InputMarks& marks) { marks.field = this; });
}

void InputField::KeepCaretInSight() {
  engine::Object& words = Words->Object();
  if (!words.Parent()) return;
  const Rect window = words.Parent()->LocalRect();
  // While composing, the caret stands within the composed characters, which Show has put in at
  // caret_.
  const Rect caret = Words->Layout().CharacterRect(caret_ + composing_caret_);
  const Vec2 place = Vec2(words.LocalPosition()), scale = Vec2(words.LocalScale());
  // Into the units of the parent, where the window is measured.
  const Vec2 from = place + caret.min * scale, to = place + caret.Max() * scale;
  Vec2 moved(0);
  if (multiline) {
    const float above = to.y - window.Max().y, below = window.min.y - from.y;
    moved.y = above > 0 ? -above : std::max(below, 0.f);
  } else {
    // The 2 leaves room for the caret's width. With the window ending at 200 and the caret at 230,
    // the text moves by -32.
    const float right = from.x + 2 - window.Max().x, left = window.min.x - from.x;
    moved.x = right > 0 ? -right : std::max(left, 0.f);
  }
  Slide(moved);
}

/// Moves the text below its window.
void InputField::Slide(Vec2 moved) {
  if (moved == Vec2(0)) return;
  Words->Object().SetAnchoredPosition(Words->Object().AnchoredPosition() + moved);
  // The sum of all moves, by which LateUpdate takes the text back once the focus is gone.
  slid_ += moved;
}

void InputField::LateUpdate() {
  Selectable::LateUpdate();
  if (!Words) return;
  if (focused_) {
    KeepCaretInSight();
    // Told anew in each frame, and after the text has been moved, so the place given is the
    // caret's current one.
    Input::Get().StartText(OnScreen(Words->Object(), Words->Layout().CharacterRect(caret_)));
  } else {
    Slide(-slid_);  // back to the start of the text
  }
}

void InputMarks::Draw(DrawList& out) {
  if (!field || !field->focused_ || !field->Words) return;
  const TextLayout& layout = field->Words->Layout();
  const Color ink = field->Words->color;
  const int from = std::min(field->caret_, field->anchor_), to = std::max(field->caret_, field->anchor_);
  // One sheet per character, so a selection over several lines needs no special case.
  for (int i = from; i < to; ++i)
    out.Quad(layout.CharacterRect(i), {}, nullptr, Color(1, 0.776f, 0.31f, 0.4f));
  // Counted in characters, as composing_ holds bytes.
  const auto composed = static_cast<int>(ToCharacters(field->composing_).size());
  for (int i = 0; i < composed; ++i) {
    const Rect letter = layout.CharacterRect(field->caret_ + i);
    out.Quad({letter.min, {letter.size.x, 2}}, {}, nullptr, ink);
  }
  const double since = World::Get().Time.real_now - field->blink_;
  // Lit for the first half of each period: 0.6 s after the last edit it is dark, at 1.1 s it is
  // lit again.
  if (std::fmod(since, kBlink * 2) >= kBlink) return;
  const Rect at = layout.CharacterRect(field->caret_ + (composed > 0 ? field->composing_caret_ : 0));
  out.Quad({{at.min.x - 1, at.min.y}, {2, at.size.y}}, {}, nullptr, ink);
}

}  // namespace engine
