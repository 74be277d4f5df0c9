#pragma once

#include "core/motion/SpeedDescriptor.h"

namespace Zephrun {

// A developer tool that writes a SpeedDescriptor's speeds to "SpeedGraphLog.csv" in the data folder.
class SpeedGraphExaminer : public Component {
    REFLECTED
public:
    void LogOutGraph();

private:
    Ref<SpeedDescriptor> m_speedDescriptor;
};

} // namespace Zephrun
