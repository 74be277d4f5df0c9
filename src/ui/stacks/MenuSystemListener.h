#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Lets a scene react when the first menu page opens and when the last one has closed.
class MenuSystemListener : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void MenuSystemOpenedHandler() { m_onMenuSystemOpened.Raise(); }
    void MenuSystemClosedHandler() { m_onMenuSystemClosed.Raise(); }

    EventList m_onMenuSystemOpened;
    EventList m_onMenuSystemClosed;
};

} // namespace Zephrun
