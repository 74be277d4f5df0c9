#pragma once

#include <glm/vec2.hpp>

namespace platform {

// What a finger does to an element. The topmost graphic under it is asked first, then the objects above that
// one; the first with a component that is on and lists an operation of these names gets it, with this as its
// parameter:
//
//     OnPointerDown, OnPointerUp
//     OnPointerClick              it came up over the element that it went down on
//     OnPointerExit, OnPointerEnter     while it is down it leaves that element, and comes back to it
//     OnBeginDrag, OnDrag, OnEndDrag    a drag takes the click away from what is inside the dragged element
struct PointerEvent {
    int Finger = 0;
    glm::vec2 Position{0}; // pixels, the bottom left corner being 0, 0
    glm::vec2 Movement{0}; // since the last event
    glm::vec2 Start{0};    // where it came down
};

} // namespace platform
