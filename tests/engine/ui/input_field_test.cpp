/*
 * Drives a text field the way a player does, with clicks, keys, typed text and the composition of
 * an input method. Each test builds a screen from markup with a field and a button, posts input
 * and steps the stage, since posted events take effect in a step. Results are read from the
 * field's text, from Words, which shows it, and from the callbacks. Text and shown words may
 * differ: while composing, and for passwords.
 */
#include "engine/ui/input_field.h"

#include "engine/services/device.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

class FieldTest : public Stage {
 protected:
  InputField& MakeField(std::string_view attributes = "") {
    // The attributes are put behind limit="0", which means no limit, so a limit given by a test
    // comes later and takes its place.
    Object& screen =
        Make(R"(<Image name="Field" rect="0 0 300 40" InputField.limit="0" )" + std::string(attributes) +
             R"(><Text name="Words" stretch="10 0 10 0"/><Text name="Placeholder" text="Name"/></Image>
                             <Image name="Send" rect="400 0 100 40" Button.interactable="1"/>)");
    Step();
    return *screen.Find("Field")->Get<InputField>();
  }
  // This method hides the type Key inside the class, hence engine::Key for the parameter.
  // Key::Left still works in the tests, because a name before :: is looked up among types and
  // namespaces, not functions.
  void Key(engine::Key key, bool shift = false) {
    input.Post({.kind = InputEvent::Kind::KeyDown, .key = key, .shift = shift});
    Step();
  }
  // The caret is counted within the composed text, not within the field.
  void Compose(std::string text, int caret) {
    input.Post({.kind = InputEvent::Kind::Composition, .text = std::move(text), .caret = caret});
    Step();
  }
  void Type(std::string text) {
    input.Type(std::move(text));
    Step();
  }
};

TEST_F(FieldTest, EditsChineseTextByCharacters) {
  InputField& field = MakeField();
  input.Click({20, 20});
  Step();
  ASSERT_TRUE(field.Focused());
  EXPECT_TRUE(input.TakesText());
  Type("卡牌对战");
  EXPECT_EQ(field.Caret(), 4);
  // The caret goes from 4 to 2, and a moves it to 3. The two Backspaces then take a and 牌, the
  // letters before the caret, and Delete takes 对, the one behind it.
  Key(Key::Left);
  Key(Key::Left);
  Type("a");
  EXPECT_EQ(field.text, "卡牌a对战");
  Key(Key::Backspace);
  Key(Key::Backspace);
  EXPECT_EQ(field.text, "卡对战");
  Key(Key::Delete);
  EXPECT_EQ(field.text, "卡战");
  Key(Key::End);
  // Left with shift selects the letter it passes, and what is typed next replaces the selection.
  Key(Key::Left, true);
  EXPECT_EQ(field.Selection(), "战");
  Type("组");
  EXPECT_EQ(field.text, "卡组");
}

TEST_F(FieldTest, LongTextsSlideBelowTheirWindow) {
  InputField& field = MakeField();
  Object& words = field.Words->Object();
  words.SetLocalScale(Vec3(0.5f));  // as texts are that are drawn at double size
  // The added size doubles the box, so at half scale it covers the same part of the field as
  // before.
  words.SetSizeDelta(words.SizeDelta() + words.Size());
  const Vec2 home = words.AnchoredPosition();
  field.Focus();
  Type("short");
  EXPECT_EQ(words.AnchoredPosition(), home);
  // With the caret at the end of a text too long for the field, the words slide to the left;
  // leaving the field brings them back in the next step.
  Type(std::string(200, 'x'));
  EXPECT_LT(words.AnchoredPosition().x, home.x);
  field.Leave();
  Step();
  EXPECT_EQ(words.AnchoredPosition(), home);
}

TEST_F(FieldTest, ComposesAtTheCaret) {
  InputField& field = MakeField();
  std::string changes;
  field.OnChange.Add(&field, [&](std::string now) { changes += now + "|"; });
  field.SetText("我的");
  field.Focus();
  field.SetCaret(1);
  Compose("ka", 2);
  EXPECT_EQ(field.text, "我的") << "nothing is typed yet";
  EXPECT_EQ(field.Words->text, "我ka的");
  // While something is being composed, Backspace must not delete 我 from the text of the field.
  Key(Key::Backspace);
  EXPECT_EQ(field.text, "我的") << "the key belongs to the input method";
  Type("卡");
  EXPECT_EQ(field.text, "我卡的");
  EXPECT_EQ(field.Words->text, "我卡的");
  Compose("zu", 2);
  field.Leave();
  EXPECT_EQ(field.text, "我卡zu的") << "what was composed is kept";
  // Neither composing nor the ignored key reports a change; SetText, typing and leaving in mid
  // composition report one each.
  EXPECT_EQ(changes, "我的|我卡的|我卡zu的|");
}

struct LimitCase {
  const char* name;
  const char* attributes;
  const char* typed;
  const char* text;
};
class FieldLimits : public FieldTest, public testing::WithParamInterface<LimitCase> {};
TEST_P(FieldLimits, Hold) {
  InputField& field = MakeField(GetParam().attributes);
  field.Focus();
  Type(GetParam().typed);
  EXPECT_EQ(field.text, GetParam().text);
}
// Letters that do not belong are dropped one by one and the rest is kept, so 1a2。3 becomes 123. A
// field of one line drops line ends and tabs in the same way.
INSTANTIATE_TEST_SUITE_P(Kinds, FieldLimits,
                         testing::Values(LimitCase{"length", R"(InputField.limit="3")", "一二三四", "一二三"},
                                         LimitCase{"number", R"(InputField.kind="number")", "1a2。3", "123"},
                                         LimitCase{"alphanumeric", R"(InputField.kind="alphanumeric")",
                                                   "ab_1中", "ab1"},
                                         LimitCase{"line", "", "a\nb\tc", "abc"},
                                         LimitCase{"lines", R"(InputField.multiline="1")", "a\nb", "a\nb"}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_F(FieldTest, EndsEditingBeforeTheClickThatCausedIt) {
  InputField& field = MakeField();
  std::string order;
  auto* send = field.Object().Parent()->Find("Send")->Get<Button>();
  // The button starts switched off and is switched on by the end of editing, so the click counts
  // only if editing ends first.
  send->interactable = false;
  field.OnEndEdit.Add(&field, [&](std::string text) {
    order += "end:" + text + " ";
    send->interactable = true;
    field.SetText("fixed");
  });
  send->OnClick.Add(send, [&] { order += "click:" + field.text; });
  field.Focus();
  // Typing and click wait for the same step. The x has to be in the text before the click takes
  // the focus away, and OnClick has to see the text that OnEndEdit has set.
  input.Type("x");
  input.Click({450, 20});
  Step();
  EXPECT_EQ(order, "end:x click:fixed");
  EXPECT_FALSE(input.TakesText());
}

TEST_F(FieldTest, CopiesCutsAndPastesButNeverPasswords) {
  InputField& field = MakeField();
  field.SetText("deck");
  field.Focus();
  Key(Key::SelectAll);
  Key(Key::Cut);
  EXPECT_EQ(field.text, "");
  Key(Key::Paste);
  Key(Key::Paste);
  EXPECT_EQ(field.text, "deckdeck");
  // A known clipboard shows that Copy leaves it alone in a password field; it would otherwise hold
  // deck from the Cut above.
  Device::SetClipboard("old");
  field.kind = InputKind::Password;
  field.SetText("secret");
  EXPECT_EQ(field.Words->text, "••••••");
  Key(Key::SelectAll);
  Key(Key::Copy);
  EXPECT_EQ(Device::Clipboard(), "old");
}

}  // namespace
