#pragma once

#include "ui/pages/OverlayPage.h"

namespace Zephrun {

// The overlay "ingame_ringsbanked", which shows the rings that are banked at a junction and the multiplier of
// the stage. Show it after the held rings are multiplied and before they are banked.
class RingsBanked : public OverlayPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    // The page's animation calls these.
    void UpdateMultiplierLabelIfNeeded();
    void ShowMaxedMultiplierIfNeeded();

private:
    EventList m_onMultiplierIncreased;
    EventList m_onMultiplierCapped;

    // The layout binds to these.
    int32_t m_ringsBanked = 0;
    int32_t m_ringsbeforeMultiplier = 0;
    std::string m_multiplierUsed = "x0";
    std::string m_multiplierPrevious = "x0";

    int32_t m_maxMultiplier = 5;
    int32_t m_multiplierValue = 0;
    int32_t m_previousMultiplierValue = 0;
};

} // namespace Zephrun
