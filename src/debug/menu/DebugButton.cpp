/*
 * Hooks each handler to the Button beside it at creation; a switch also writes its label then, so
 * that text shows before the first press.
 */
#include "debug/menu/DebugButton.h"

#include "platform/interface/Button.h"

namespace Zephrun {

DESCRIBE(DebugButton, Component, Click)
DESCRIBE(DebugToggle, Component, ButtonText, SetButtonText, Toggle, UpdateButtonText, RedoButtonText)

void DebugButton::OnCreate() {
    Component::OnCreate();
    if (Button* button = Get<Button>()) button->onClick.Add(this, &DebugButton::Click);
}

void DebugToggle::OnCreate() {
    Component::OnCreate();
    if (Button* button = Get<Button>()) button->onClick.Add(this, &DebugToggle::Toggle);
    RedoButtonText();
}

void DebugToggle::Toggle() {
    // The state changes first, because the text is built from the new state.
    ChangeState();
    UpdateButtonText();
}

void DebugToggle::RedoButtonText() { SetButtonText(TextForState()); }

} // namespace Zephrun
