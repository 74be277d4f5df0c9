#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The overlay "event_pop_up", which says that an event ends soon or has ended.
// PENDING: EventPopUp. Placeholder: it only knows which message to show.
class EventPopUp : public Component {
    REFLECTED
public:
    enum class PopUpType : int32_t { HurryUp = 0, TimesUp = 1 };
    // Chooses the message before the overlay is opened.
    static void ShowNext(PopUpType message) { platform::Engine::State<State>().m_showNext = message; }

private:
    struct State {
        PopUpType m_showNext = PopUpType::HurryUp;
    };
};

} // namespace Zephrun
