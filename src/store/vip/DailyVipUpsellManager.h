#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Offers the membership once a day to players who have finished some runs.
class DailyVipUpsellManager : public MonoSingleton<DailyVipUpsellManager> {
    REFLECTED
public:
    // Returns whether the dialog was opened.
    bool TryShowVipUpsell() const;

private:
    int32_t m_firstVipUpsellCount = 0; // the try of the day that opens the dialog, from 0
    int32_t m_numberRunsBeforeVIPUpsell = 7;
};

} // namespace Zephrun
