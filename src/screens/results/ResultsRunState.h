#pragma once

#include "core/Platform.h"

namespace Zephrun {

// What the results page remembers about the last run. The page itself is unloaded whenever another page
// covers it. The state is reset when the next run starts.
class ResultsRunState : public platform::Entity {
    REFLECTED
public:
    static ResultsRunState& Instance();
    ResultsRunState();

    bool m_refreshScores = true; // the counters count from their start at the next showing
    bool m_watchedAdvertToDoubleRings = false;
    int32_t m_ringDisplayTotalMultiplier = 1;

private:
    void Event_StartRunning();
};

} // namespace Zephrun
