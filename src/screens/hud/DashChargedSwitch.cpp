#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() {
    const Dashing* dashing = Dashing::Instance();
    m_target->SetActive(dashing && dashing->GetChargeProgress() == 1 && !Dashing::IsDashing());
}

} // namespace Zephrun
