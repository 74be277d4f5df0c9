#pragma once

#include "platform/input/Input.h"
#include "platform/interface/PointerEvent.h"
#include "platform/objects/Object.h"

namespace platform {

// Turns touches into pointer events and sends them to the elements under them. See PointerEvent.
class PointerDispatcher {
public:
    void Dispatch(std::span<const Touch> touches);
    void TurnWheel(const WheelTurn& turn);

    // False while the button at this place has only just appeared there; see ScreenMemory.
    static bool TakesTapAt(const glm::vec2& position);

private:
    // A touch that began on a graphic.
    struct Press {
        PointerEvent Event;
        Ref<Object> Held;
        Ref<Object> Clicked;
        Ref<Object> Dragged;
        bool IsDragging = false;
        bool IsOver = true; // whether the finger is over `Clicked`
    };

    void Begin(const Touch& touch);
    static void Move(Press& press);
    static void Drag(Press& press);
    static void End(Press& press, bool isCancelled);

    std::vector<Press> m_presses;
};

} // namespace platform
