#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() { m_target->SetActive(Dashing::IsCharged()); }

} // namespace Zephrun
