/*
 * Edits one line of text. Type() turns keystrokes into changes of the value, the caret or the
 * composed text; Insert() and Delete() edit a copy of the value and hand it to SetValue(), which
 * raises the event. Refresh() then carries the state over to the label, the hint and the caret
 * mark. The focus is kept in engine state, so at most one field has it. Caret positions count
 * characters and are converted to bytes only where the string is cut.
 */
#include "platform/interface/InputField.h"

#include "platform/input/Typing.h"
#include "platform/interface/Button.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Text.h"
#include "platform/objects/Engine.h"
#include "platform/text/Unicode.h"

#include <cmath>

namespace platform {

DESCRIBE(Caret, Image)
DESCRIBE(InputField, Component, label, maxLength, submitButton, value, SetValue, m_value, hint,
         onValueChanged, onEndEdit, Focus, EndEdit, OnPointerClick)

namespace {

constexpr double blinkPeriod = 1;
constexpr float caretWidth = 3;

struct InputFocus {
    Ref<InputField> Field;
    Ref<InputField> Latest; // the last one that was enabled
};

// Counts code points rather than bytes, so "é" in its two-byte form counts as one.
std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t position = 0; position < text.size(); ++count) NextCodePoint(text, position);
    return count;
}

// Returns the position in bytes.
std::size_t FindCharacter(std::string_view text, std::size_t character) {
    // A character beyond the end yields the size of the text, which is still a valid place to
    // insert.
    std::size_t position = 0;
    for (; character > 0 && position < text.size(); --character) NextCodePoint(text, position);
    return position;
}

} // namespace

Color Caret::Tint() const {
    // With a period of 1, the caret shows at 2.3 seconds (remainder 0.3) and is hidden at 2.7
    // (remainder 0.7).
    const bool isHidden = isBlinking && std::fmod(Time::Real() - blinksSince, blinkPeriod) > blinkPeriod / 2;
    return color.WithAlpha(isHidden ? 0 : 1);
}

// --- The value ---

void InputField::OnCreate() {
    Component::OnCreate();
    // The label must be found before Refresh(), which does nothing without one.
    if (!label) label = Owner().GetInSubtree<Text>(Object::Include::Inactive);
    Refresh();
}

void InputField::SetValue(const std::string& value) {
    if (value == m_value) return;
    m_value = value;
    // The caret goes to the end. Insert() and Delete() put it back at their own place afterwards.
    m_caret = CountCharacters(value);
    Refresh();
    onValueChanged.Raise(std::string(value)); // a listener may change the value again
}

// --- The focus ---

InputField* InputField::Focused() { return Engine::State<InputFocus>().Field.Get(); }

InputField* InputField::ForTyping() {
    InputField* const focused = Focused();
    return focused ? focused : Engine::State<InputFocus>().Latest.Get();
}

void InputField::Focus() {
    if (IsFocused()) return;
    // The other field must end first, because StopTyping() clears the shared focus and would take
    // it from this field.
    if (InputField* other = Focused()) other->EndEdit();
    Engine::State<InputFocus>().Field = this;
    // Kept for End(), which restores it if the player cancels.
    m_oldValue = m_value;
    m_wasCancelled = false;
    m_caret = CountCharacters(m_value);
    Refresh();
}

void InputField::End(bool isCancelled) {
    if (!IsFocused()) return;
    // The player sees the composed text in the field, so a touch elsewhere must not lose it.
    if (!isCancelled) Insert(std::exchange(m_composedText, {}));
    // The focus is released before the events below are raised, so their listeners find the field
    // without it.
    StopTyping();
    m_wasCancelled = isCancelled;
    // If the text was edited, this raises onValueChanged before onEndEdit.
    if (isCancelled) SetValue(m_oldValue);
    onEndEdit.Raise(std::string(m_value));
}

void InputField::StopTyping() {
    Engine::State<InputFocus>().Field = nullptr;
    Typing::SetCaretPosition(std::nullopt);
    m_composedText.clear();
    // This comes after the focus is cleared, so that it hides the caret mark and may show the
    // hint.
    Refresh();
}

void InputField::OnEnable() {
    Component::OnEnable();
    Engine::State<InputFocus>().Latest = this;
}

// A hidden field loses the focus without an event, because its page is closing.
void InputField::OnDisable() {
    if (IsFocused()) StopTyping();
    // A field clears only its own entry, so disabling an older field leaves a newer one in place.
    if (Ref<InputField>& latest = Engine::State<InputFocus>().Latest; latest == this) latest = nullptr;
    Component::OnDisable();
}

// A suspended game does not hear that the input method has dropped its text.
void InputField::OnSuspend(bool suspended) {
    Component::OnSuspend(suspended);
    m_composedText.clear();
    Refresh();
}

void InputField::OnPointerClick(const PointerEvent& event) {
    if (!CanvasModifier::TakesInput(Owner())) return;
    // The first tap only takes the focus, which puts the caret at the end.
    if (!IsFocused()) return Focus();
    if (!m_composedText.empty()) return; // the input method would continue at the new place
    const Canvas* canvas = Canvas::Of(Owner());
    if (!label || !canvas) return;
    // Measured from the label's left edge, like the caret positions it is compared with.
    const float x =
        canvas->FromPixels(event.Position, label->Owner()).x - label->Get<Rectangle>()->LocalArea().Min.x;
    const auto distance = [&](std::size_t position) { return std::abs(label->CaretPosition(position) - x); };
    const std::size_t end = CountCharacters(m_value);
    m_caret = 0;
    for (std::size_t position = 1; position <= end; ++position) {
        // Picks the nearest gap between characters. With carets at 0, 10 and 24, a tap at 15 is
        // 15, 5 and 9 away and selects position 1. A tie keeps the earlier position.
        if (distance(position) < distance(m_caret)) m_caret = position;
    }
    Refresh();
}

// --- Typing ---

void InputField::Type(const Keystroke& keystroke) {
    using enum Keystroke::Action;
    // A field that already has the focus keeps receiving keys even if a modifier disallows input
    // meanwhile.
    if (!IsFocused() && !CanvasModifier::TakesInput(Owner())) return;
    Focus();
    // Counted after Focus(), which can end another field and so run listeners that may change this
    // value.
    const std::size_t end = CountCharacters(m_value);
    switch (keystroke.What) {
    case Insert:
        // The final text replaces the composition, which would otherwise be shown next to it.
        m_composedText.clear();
        // `this->` is needed because `using enum` makes the plain name mean the enumerator.
        return this->Insert(keystroke.Text);
    case Compose:
        m_composedText = keystroke.Text;
        break;
    case DeleteBefore:
        // Delete() refreshes by itself, so this returns instead of breaking.
        return m_caret > 0 ? Delete(m_caret - 1) : void();
    case DeleteAfter:
        return m_caret < end ? Delete(m_caret) : void();
    case MoveLeft:
        // Subtracts 1, or 0 at the start, so the unsigned caret cannot wrap around.
        m_caret -= m_caret > 0;
        break;
    case MoveRight:
        m_caret += m_caret < end;
        break;
    case MoveToStart:
        m_caret = 0;
        break;
    case MoveToEnd:
        m_caret = end;
        break;
    case Submit:
        // Ending comes first, so that composed text is already in the value when the button's
        // listeners read it.
        End(false);
        if (submitButton && submitButton->CanBePressed()) submitButton->onClick.Raise();
        return;
    case Cancel:
        return End(true);
    }
    Refresh();
}

void InputField::Insert(std::string_view text) {
    std::string accepted;
    std::size_t count = 0;
    const std::size_t length = CountCharacters(m_value);
    for (std::size_t position = 0; position < text.size();) {
        char32_t character = NextCodePoint(text, position);
        if (character < ' ' || character == 0x7F) continue; // pasted line feeds and tabs
        // With a limit of 5 and 4 characters present, "xyz" adds only "x". Characters that the
        // filter drops do not use up the limit.
        if (maxLength > 0 && length + count >= static_cast<std::size_t>(maxLength)) break;
        if (characterFilter) character = characterFilter(character);
        if (character == 0) continue;
        AppendCodePoint(accepted, character);
        ++count;
    }
    std::string value = m_value;
    value.insert(FindCharacter(value, m_caret), accepted);
    // Computed before SetValue(), which moves the caret to the end.
    const std::size_t caret = m_caret + count;
    SetValue(value);
    // A listener may have shortened the value, so the caret is limited to its present length.
    m_caret = std::min(caret, CountCharacters(m_value));
    // Needed even if nothing was accepted: SetValue() then returns early, but the composed text
    // may have been cleared.
    Refresh();
}

void InputField::Delete(std::size_t position) {
    std::string value = m_value;
    // The erased range runs to the start of the next character, so a character of several bytes is
    // removed whole.
    const std::size_t first = FindCharacter(value, position);
    value.erase(first, FindCharacter(value, position + 1) - first);
    SetValue(value);
    m_caret = std::min(position, CountCharacters(m_value));
    Refresh();
}

// --- What is shown ---

void InputField::Refresh() {
    if (!label) return;
    if (hint) hint->SetActive(m_value.empty() && !IsFocused());
    std::string text = m_value;
    // The composed text is only displayed at the caret; `m_value` does not contain it until it is
    // inserted.
    if (!m_composedText.empty()) text.insert(FindCharacter(text, m_caret), m_composedText);
    // The label needs the new text before PlaceCaret() asks it for positions.
    label->text = text;
    if (IsFocused())
        PlaceCaret();
    else if (m_mark)
        m_mark->Owner().SetActive(false);
}

// A text under composition is underlined instead.
void InputField::PlaceCaret() {
    if (!m_mark) {
        Object& mark = Object::Make("caret", &label->Owner());
        mark.SetLayer(label->Owner().Layer());
        mark.Add<Rectangle>();
        m_mark = &mark.Add<Caret>();
        // Taps on the mark must reach what lies behind it.
        m_mark->takesTouches = false;
    }
    m_mark->color = label->color;
    // Restarting the blink keeps the caret visible right after each keystroke or move.
    m_mark->blinksSince = Time::Real();
    m_mark->isBlinking = m_composedText.empty();
    m_mark->Owner().SetActive(true);

    const float start = label->CaretPosition(m_caret);
    // The label already includes the composed text, so the underline spans from the caret to that
    // many characters further on.
    const float end = label->CaretPosition(m_caret + CountCharacters(m_composedText));
    Placement placement{.AnchorMin = {0, 0.5f}, .AnchorMax = {0, 0.5f}, .Pivot = {0, 0.5f}};
    if (m_composedText.empty()) {
        placement.Position = {start, 0};
        // At a label size of 40, the caret is 48 high around the middle, while the underline below
        // sits 26 under the middle.
        placement.SizeOffset = {caretWidth, label->size * 1.2f};
    } else {
        placement.Position = {start, -label->size * 0.65f};
        placement.SizeOffset = {end - start, caretWidth};
    }
    m_mark->Get<Rectangle>()->SetRect(placement);
    // This follows SetRect(), because the reported pixel position is taken from the mark's new
    // place.
    if (const Canvas* canvas = Canvas::Of(Owner()))
        Typing::SetCaretPosition(canvas->ToPixels(m_mark->Owner()) * glm::vec3(0, 0, 1));
    else
        Typing::SetCaretPosition(glm::vec2(0));
}

} // namespace platform
