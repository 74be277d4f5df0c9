#pragma once

#include "core/Platform.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// The overlay "event_pop_up", which says that an event ends soon or has ended.
class EventPopUp : public Component {
    REFLECTED
public:
    enum class PopUpType : int32_t { HurryUp = 0, TimesUp = 1 };
    // Chooses the message before the overlay is opened.
    static void ShowNext(PopUpType message) { platform::Engine::State<State>().m_showNext = message; }

    // Shows the chosen message. The layout calls this when the overlay opens.
    void Setup();

private:
    struct State {
        PopUpType m_showNext = PopUpType::HurryUp;
    };

    PropertyReference m_hurryUp; // whether each message is shown
    PropertyReference m_timesUp;
};

} // namespace Zephrun
