#include "platform/device/AdaptiveMsaa.h"

#include <algorithm>

namespace platform {
namespace {

constexpr double tolerance = 1.15;   // a display or a timer may be this much slower than it says
constexpr double longestFrame = 0.1; // in seconds; what takes longer was loading or has stopped the game
// The delay that turns anti-aliasing off, in seconds. One second of other work stays below it.
constexpr double limit = 1;
constexpr int waitGrowth = 4; // the player of a slow machine should not see many retries

} // namespace

void AdaptiveMsaa::StartRun() {
    if (IsOn()) // the last run kept its frame rate
        m_nextWait = std::max(m_nextWait / waitGrowth, 1);
    else
        --m_runsUntilRetry;
}

void AdaptiveMsaa::AddFrame(double seconds, double expectedSeconds) {
    if (!IsOn()) return;
    // Frames in time make up for a delay.
    m_lostSeconds =
        std::max(m_lostSeconds + std::min(seconds, longestFrame) - expectedSeconds * tolerance, 0.0);
    if (m_lostSeconds < limit) return;
    m_lostSeconds = 0;
    m_runsUntilRetry = m_nextWait;
    m_nextWait *= waitGrowth;
}

} // namespace platform
