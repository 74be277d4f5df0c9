#pragma once

#include <cstdint>
#include <limits>

namespace Zephrun {

// Will turn experience points into levels and their rewards. So far there is one level without an end.
class ProgressLadderManager {
public:
    static constexpr int32_t m_xpTotal = std::numeric_limits<int32_t>::max();

    static int32_t GetLevelForXp(int32_t /*xp*/) { return 0; }
};

} // namespace Zephrun
