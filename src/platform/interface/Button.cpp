/*
 * Raises onClick for a click only while CanBePressed() allows it.
 */
#include "platform/interface/Button.h"

namespace platform {

DESCRIBE(Button, Pressable, onClick)

void Button::OnPointerClick(const PointerEvent&) {
    if (CanBePressed()) onClick.Raise();
}

} // namespace platform
