#pragma once

#include "platform/input/Keystroke.h"
#include "platform/interface/Image.h"
#include "platform/interface/PointerEvent.h"
#include "platform/objects/EventList.h"

#include <functional>

namespace platform {

class Button;
class Text;

// Marks where the next character goes. It blinks, except under a text that is being composed.
class Caret : public Image {
    REFLECTED
public:
    Color Tint() const override;

    double blinksSince = 0; // in real time
    bool isBlinking = true;
};

// One line of text that the player can edit. A tap, Focus() or typing gives it the focus; the next tap moves
// the caret. Editing ends with Enter, with a touch elsewhere or with the back key, which restores the old
// text. Meanwhile no key reaches the game.
class InputField : public Component {
    REFLECTED
public:
    // Returns the character to insert instead of the typed one, or 0 to ignore it.
    using Filter = std::function<char32_t(char32_t typed)>;

    Ref<Text> label;          // shows the text; by default the first text below this object
    Ref<Object> hint;         // active while the field is empty and does not have the focus
    Ref<Button> submitButton; // Enter also presses this one
    int maxLength = 0;        // in characters; 0 for any length
    Filter characterFilter;
    EventList onValueChanged = EventList::Of<std::string>(); // after every change, also by code
    EventList onEndEdit = EventList::Of<std::string>();      // also raised if the player cancels

    const std::string& value() const { return m_value; }
    void SetValue(const std::string& value);
    // Whether the back key ended the last editing.
    bool WasCancelled() const { return m_wasCancelled; }

    // The field that has the focus, or null.
    static InputField* Focused();
    // The field that takes what the player types: the focused one, or else the latest on the screen.
    static InputField* ForTyping();
    bool IsFocused() const { return Focused() == this; }
    void Focus();
    void EndEdit() { End(false); }

    void Type(const Keystroke& keystroke);
    void OnPointerClick(const PointerEvent& event);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSuspend(bool suspended) override;

private:
    void End(bool isCancelled);
    void StopTyping();
    void Insert(std::string_view text);
    void Delete(std::size_t position);
    // Call this after every change of the text, the caret or the focus.
    void Refresh();
    void PlaceCaret();

    std::string m_value;
    std::string m_oldValue;     // before the current editing
    std::size_t m_caret = 0;    // in characters from the start
    std::string m_composedText; // not yet part of the value
    bool m_wasCancelled = false;
    Ref<Caret> m_mark; // created by the first focus
};

} // namespace platform
