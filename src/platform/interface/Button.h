#pragma once

#include "platform/interface/Pressable.h"
#include "platform/objects/EventList.h"

namespace platform {

// Raises `onClick` when the player taps it.
class Button : public Pressable {
    REFLECTED
public:
    EventList onClick = EventList::Of<>();

    void OnPointerClick(const PointerEvent& event) override;
};

} // namespace platform
