#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Lets a scene react when the first dialog opens and when the last one has closed. While the device is
// offline, it also keeps the "network" dialog open, except during a run, which needs no network.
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
