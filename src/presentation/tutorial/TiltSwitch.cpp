#include "presentation/tutorial/TiltSwitch.h"

#include "platform/input/Input.h"

namespace Zephrun {

DESCRIBE(TiltSwitch, Component, m_ifTiltable, m_otherwise)

void TiltSwitch::OnCreate() {
    Component::OnCreate();
    m_ifTiltable->SetActive(Input::HasAccelerometer());
    m_otherwise->SetActive(!Input::HasAccelerometer());
}

} // namespace Zephrun
