#pragma once

#include "platform/interface/PointerEvent.h"
#include "platform/objects/Object.h"
#include "platform/window/Touches.h"

namespace platform {

// Turns touches into what they mean for the elements under them; see PointerEvent.
class PointerDispatcher {
public:
    void Dispatch(std::span<const Touch> touches);

private:
    // A finger that went down on something.
    struct Press {
        PointerEvent Event;
        Ref<Object> Held;
        Ref<Object> Clicked;
        Ref<Object> Dragged;
        bool IsDragging = false;
        bool IsOver = true; // what it would click
    };

    void Begin(const Touch& touch);
    static void Move(Press& press);
    static void Drag(Press& press);
    static void End(Press& press, bool isCancelled);

    std::vector<Press> m_presses;
};

} // namespace platform
