#include "screens/hud/DashChargedSwitch.h"

#include "content/scoring/Dashing.h"

namespace Zephrun {

DESCRIBE(DashChargedSwitch, Component, m_target)

void DashChargedSwitch::OnFrame() {
    const Dashing* dashing = Dashing::Instance();
    m_target->SetActive(dashing && dashing->CurrentState() == Dashing::State::Charged);
}

} // namespace Zephrun
