#pragma once

#include <cstdint>
#include <limits>

namespace Zephrun {

// Converts experience points into levels and their rewards.
// PENDING: ProgressLadderManager. Placeholder: there is one endless level without rewards.
class ProgressLadderManager {
public:
    static constexpr int32_t m_xpTotal = std::numeric_limits<int32_t>::max();

    static int32_t GetLevelForXp(int32_t /*xp*/) { return 0; }
    // Returns the XP at which the level ends.
    static int32_t GetXpForLevel(int32_t /*level*/) { return m_xpTotal; }
    static float GetGlobalMultiplierForLevel(int32_t /*level*/) { return 1; }
};

} // namespace Zephrun
