#include "screens/events/EventPopUp.h"

namespace Zephrun {

DESCRIBE(EventPopUp, Component, Setup, m_hurryUp, m_timesUp)

void EventPopUp::Setup() {
    const PopUpType shown = platform::Engine::State<State>().m_showNext;
    m_hurryUp.Set(shown == PopUpType::HurryUp);
    m_timesUp.Set(shown == PopUpType::TimesUp);
}

} // namespace Zephrun
