#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Lets a scene do something when the first dialog comes and when the last one has gone, and keeps the dialog
// "network" open while the device has no network.
class DialogSystemListener : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLate() override;

private:
    void DialogSystemOpenedHandler() { m_onDialogSystemOpened.Raise(); }
    void DialogSystemClosedHandler() { m_onDialogSystemClosed.Raise(); }

    EventList m_onDialogSystemOpened;
    EventList m_onDialogSystemClosed;
};

} // namespace Zephrun
