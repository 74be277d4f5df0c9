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
};

} // namespace Zephrun
