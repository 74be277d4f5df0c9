#pragma once

#include "core/Platform.h"
#include "platform/interface/Button.h"

namespace Zephrun {

// A button that also reports the start of a touch: <button class="ExtendedButton" m_pointerDown="..."/>.
class ExtendedButton : public Button {
    REFLECTED
public:
    void OnPointerDown(const PointerEvent& event);

    EventList m_pointerDown = EventList::Of<>();
};

} // namespace Zephrun
