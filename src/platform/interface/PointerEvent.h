#pragma once

#include <glm/vec2.hpp>

namespace platform {

// A touch on an element of the interface. The event starts at the topmost graphic under the finger and
// bubbles up through its ancestors. The first object with an enabled component that lists the matching method
// receives it:
//
//     OnPointerDown, OnPointerUp
//     OnPointerClick                    the finger was lifted over the element that it pressed
//     OnPointerExit, OnPointerEnter     the finger leaves that element, or returns to it, while it is down
//     OnDragPossible                    the finger went down on something that can be dragged; if it returns
//                                       true, the touch presses and clicks nothing
//     OnBeginDrag, OnDrag, OnEndDrag    a drag cancels the click
//     OnWheel                           `Movement` is the turn of the mouse wheel, in notches
struct PointerEvent {
    int Finger = 0;
    glm::vec2 Position{0}; // in pixels; 0, 0 is the bottom left corner
    glm::vec2 Movement{0}; // since the last event
    glm::vec2 Start{0};    // where the touch began
};

} // namespace platform
