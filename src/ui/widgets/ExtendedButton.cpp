/*
 * Runs the base button's handling first, then raises the extra event.
 */
#include "ui/widgets/ExtendedButton.h"

namespace Zephrun {

DESCRIBE(ExtendedButton, Button, OnPointerDown, m_pointerDown)

void ExtendedButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    m_pointerDown.Raise();
}

} // namespace Zephrun
