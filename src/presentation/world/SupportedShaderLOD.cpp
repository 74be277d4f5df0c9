#include "presentation/world/SupportedShaderLOD.h"

#include "platform/world/World.h"
#include "shell/device/SupportedDevices.h"

namespace Zephrun {

DESCRIBE(SupportedShaderLOD, Component, m_shaderLods)

void SupportedShaderLOD::OnCreate() { StartRoutine(StartUp()); }

Routine SupportedShaderLOD::StartUp() {
    Routine devices = SupportedDevices::WaitOnInstance();
    co_await devices;
    const auto tier = static_cast<std::size_t>(SupportedDevices::getCurrentDeviceType());
    if (tier < m_shaderLods.size()) World::SetMaxShaderLod(m_shaderLods[tier]);
}

} // namespace Zephrun
