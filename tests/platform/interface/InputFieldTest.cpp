/*
 * Checks how an InputField gains and loses focus, edits at its caret and reports its text.
 * Keystrokes go through Typing and reach the field in the next frame. While the field is focused,
 * keys are kept from the game. Ending the edit calls onEndEdit, which the listener in the markup
 * records; a composed text is shown but stays out of the value until it is accepted.
 */
#include "platform/interface/InputField.h"
#include "platform/input/Typing.h"
#include "platform/interface/CanvasGroup.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class InputFieldListener : public Component {
    REFLECTED
public:
    // The bar after each text shows how often the field has reported, even if a text is empty.
    void Hear(const std::string& text) { s_heard += text + "|"; }
    static inline std::string s_heard;
};
DESCRIBE(InputFieldListener, Component, Hear)

class InputFieldTest : public InterfaceTest {
protected:
    InputFieldTest() {
        Show(
            R"xml(<input name="field" rect="top 0 0 400 80" hint="hint" maxLength="5" onEndEdit="this.Hear()">
                     <InputFieldListener/><text/><text name="hint" text="名字"/>
                   </input>
                   <button name="other" rect="bottom 0 0 99 99"/>)xml");
        // The record is static and would otherwise still hold the texts of the previous test.
        InputFieldListener::s_heard.clear();
    }
    static InputField& Field() { return *Scenes::FindObject("field")->Get<InputField>(); }
    void Press(Keystroke::Action action, std::string text = "") {
        Typing::Press({action, std::move(text)});
        RunFrames(1);
    }
    // The first visible text is the content or, in an empty field, the hint. If no text is
    // visible, at throws.
    static std::string Shown() { return VisibleTexts().at(0); }
};

TEST_F(InputFieldTest, ATapStartsAndEnterEndsTheEditing) {
    EXPECT_EQ(Shown(), "名字");
    Tap("field");
    // The limit of 5 counts characters, not bytes. Three of the four letters fit after 小雀, the
    // backspace removes one, and the exclamation mark takes its place.
    TypeText("小雀aaaa\b!"); // the fifth letter is the last that fits
    EXPECT_EQ(Shown(), "小雀aa!");
    Input::PressKey(Key::Left);
    RunFrames(1);
    EXPECT_FALSE(Input::CurrentKey()) << "the game must not react to typing";
    TypeText("\n");
    EXPECT_EQ(InputFieldListener::s_heard, "小雀aa!|");
    Input::PressKey(Key::Left);
    RunFrames(1);
    EXPECT_EQ(Input::CurrentKey(), Key::Left);
}

TEST_F(InputFieldTest, TypingNeedsNoTapOnAFieldThatCanBeUsed) {
    auto& group = Field().Owner().Parent()->Add<CanvasGroup>();
    group.interactable = false;
    // The field cannot be used now, so the letter is dropped. It does not turn up later, as the
    // text below is just b.
    Press(Keystroke::Action::Insert, "a");
    EXPECT_EQ(Shown(), "名字");
    group.interactable = true;
    EXPECT_FALSE(Typing::CaretPosition()) << "the back key still closes the page";
    // The keystroke that gives the field its focus is also inserted.
    Press(Keystroke::Action::Insert, "b");
    EXPECT_TRUE(Field().IsFocused());
    EXPECT_EQ(Shown(), "b");
}

TEST_F(InputFieldTest, ATouchElsewhereKeepsTheTextAndTheBackKeyRestoresIt) {
    Tap("field");
    TypeText("one");
    Tap("other");
    EXPECT_FALSE(Field().IsFocused());
    EXPECT_FALSE(Field().WasCancelled());
    Tap("field");
    // At most two of these letters fit beside the three already there, but the cancel discards
    // them all.
    TypeText("two");
    Press(Keystroke::Action::Cancel);
    EXPECT_TRUE(Field().WasCancelled());
    EXPECT_EQ(Shown(), "one");
    // Cancelling also ends the editing, so the listener hears the restored text as a second
    // report.
    EXPECT_EQ(InputFieldListener::s_heard, "one|one|");
}

TEST_F(InputFieldTest, EditsAtTheCaret) {
    using enum Keystroke::Action;
    // Returning 0 rejects the character, so the typed a-风c becomes a风c.
    Field().characterFilter = [](char32_t typed) { return typed == '-' ? 0 : typed; };
    Field().Focus();
    TypeText("a-风c");
    Press(MoveLeft);
    Press(Compose, "fen");
    EXPECT_EQ(Shown(), "a风fenc");
    // The composed letters appear before the c, where the caret is, but are not yet part of the
    // value.
    EXPECT_EQ(Field().value(), "a风c");
    // The inserted character replaces the composed letters, and the caret stands behind it, so the
    // next delete removes the c.
    Press(Insert, "筝");
    EXPECT_EQ(Shown(), "a风筝c");
    Press(DeleteAfter);
    Press(MoveToStart);
    // At the start there is nothing before the caret, so this changes nothing; the next delete
    // removes the a.
    Press(DeleteBefore);
    Press(DeleteAfter);
    EXPECT_EQ(Field().value(), "风筝");
    // A tap puts the caret at the nearest gap between two characters.
    Drag("field", {0, 0});
    TypeText("x");
    EXPECT_EQ(Field().value(), "风x筝");
}

TEST_F(InputFieldTest, ATouchElsewhereAcceptsTheComposedText) {
    Tap("field");
    Press(Keystroke::Action::Compose, "wren");
    Engine::Get().SetSuspended(true); // the input method drops its text
    Engine::Get().SetSuspended(false);
    // The field is still focused, which is why not even the hint is visible.
    EXPECT_TRUE(VisibleTexts().empty());
    Press(Keystroke::Action::Compose, "feng");
    Tap("other");
    EXPECT_EQ(Shown(), "feng");
    EXPECT_EQ(InputFieldListener::s_heard, "feng|");
}

TEST_F(InputFieldTest, AHiddenFieldReturnsTheKeysToTheGame) {
    Tap("field");
    Field().Owner().SetActive(false);
    RunFrames(1);
    EXPECT_FALSE(Typing::CaretPosition());
    // Hiding the field ends the editing without a report.
    EXPECT_EQ(InputFieldListener::s_heard, "");
}

} // namespace
