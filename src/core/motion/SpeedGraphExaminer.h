#pragma once

#include "core/motion/SpeedDescriptor.h"

namespace Zephrun {

// For developers: writes the speeds of a ladder to "SpeedGraphLog.csv" in the data folder.
class SpeedGraphExaminer : public Component {
    REFLECTED
public:
    void LogOutGraph();

private:
    Ref<SpeedDescriptor> m_speedDescriptor;
};

} // namespace Zephrun
