#pragma once

#include "platform/reflection/Describe.h"

namespace Zephrun {

// How far a run has brought one of its missions.
struct MissionProgress {
    REFLECTED_RECORD
    std::string m_mission; // its name
    int64_t m_progress = 0;
};

} // namespace Zephrun
