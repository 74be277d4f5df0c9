#include "profile/missions/Mission.h"

namespace Zephrun {

DESCRIBE(Mission, Component, m_NumericalTarget, m_Complete, m_InOneRun, m_progress, m_description)

} // namespace Zephrun
