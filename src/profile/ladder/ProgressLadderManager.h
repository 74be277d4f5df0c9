#pragma once

#include <cstdint>
#include <limits>

namespace Zephrun {

// Converts experience points into levels and their rewards.
// PENDING: ProgressLadderManager. Placeholder: there is one endless level without rewards.
class ProgressLadderManager {
public:
    static constexpr int32_t m_xpTotal = std::numeric_limits<int32_t>::max();
    // The XP for each evolution of a character.
    static constexpr int32_t m_characterFirstEvolveXP = 1000;
    static constexpr int32_t m_characterSecondEvolveXP = 2000;
    static constexpr int32_t m_characterFinalEvolveXP = 4000;

    static int32_t GetLevelForXp(int32_t /*xp*/) { return 0; }
    // Returns the XP at which the level ends.
    static int32_t GetXpForLevel(int32_t /*level*/) { return m_xpTotal; }
    static float GetGlobalMultiplierForLevel(int32_t /*level*/) { return 1; }
};

} // namespace Zephrun
