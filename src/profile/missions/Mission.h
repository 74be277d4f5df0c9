#pragma once

#include "core/Platform.h"

namespace Zephrun {

// One goal that the player works on during runs. Its prizes are the Reward components on its object.
// PENDING: Mission, MissionCriteria. Placeholder: nothing creates missions or raises their progress.
class Mission : public Component {
    REFLECTED
public:
    int64_t CalculateProgress() const { return m_Complete ? m_NumericalTarget : m_progress; }
    // 1 when the target is reached.
    float CalculateProgressFactor() const {
        return m_NumericalTarget > 0 ? static_cast<float>(CalculateProgress()) / m_NumericalTarget : 0;
    }

    int32_t m_NumericalTarget = 0;
    bool m_Complete = false;
    bool m_InOneRun = true; // otherwise the progress adds up over several runs
    int64_t m_progress = 0;
    std::string m_description; // localised, with the target filled in
};

} // namespace Zephrun
