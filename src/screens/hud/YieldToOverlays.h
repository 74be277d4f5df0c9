#pragma once

#include "ui/pages/PageIdentifiersFwd.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

// Fades a part of the HUD out while one of these overlays is open, because they need its place on the screen.
class YieldToOverlays : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    bool MustYield() const;

    std::vector<OverlayPageIdentifier> m_overlays;
    Ref<CanvasGroup> m_group;
};

} // namespace Zephrun
