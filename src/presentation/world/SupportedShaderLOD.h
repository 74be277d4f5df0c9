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

    std::vector<int32_t>
        m_shaderLods; // indexed by SupportedDevices::Type; a tier beyond the end has no limit
};

} // namespace Zephrun
