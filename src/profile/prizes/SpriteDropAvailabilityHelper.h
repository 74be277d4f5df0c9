#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Lets a page react to the timed sprite drop. It raises the event that applies when it is enabled, and again
// on every change.
class SpriteDropAvailabilityHelper : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    static bool IsReady();
    void Report(bool isReady);

    EventList m_onSpriteDropReady;
    EventList m_onSpriteDropNotReady;
    bool m_spriteDropReadyPreviously = false;
};

} // namespace Zephrun
