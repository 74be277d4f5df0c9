#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Limits the shader level of detail according to the device tier.
class SupportedShaderLOD : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    Routine StartUp();

    // Indexed by SupportedDevices::Type. A tier beyond the end has no limit.
    std::vector<int32_t> m_shaderLods;
};

} // namespace Zephrun
