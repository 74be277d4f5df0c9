#include "platform/world/SkyLook.h"

namespace platform {

DESCRIBE_ASSET(SkyLook, Asset, m_top, m_middle, m_horizon, m_heights, m_sunDirection, m_sunSize, m_sunCore,
               m_sunGlow, m_clouds, m_cloudTint, m_cloudCopies, m_cloudFoot, m_cloudHeight)

Material SkyLook::MakeMaterial() const {
    constexpr int cloudWidth = 1600; // pixels, for a quarter of the sky or less
    Material material;
    material.Kind = Material::Shader::Sky;
    if (m_clouds) material.Picture = m_clouds->MakeTexture(cloudWidth);
    ShaderValues& values = material.Values;
    values.Set(ShaderName("_SkyTop"), m_top);
    values.Set(ShaderName("_SkyMiddle"), m_middle);
    values.Set(ShaderName("_SkyHorizon"), m_horizon);
    values.Set(ShaderName("_SkyHeights"), glm::vec4(m_heights, 0));
    values.Set(ShaderName("_SunDirection"), glm::vec4(m_sunDirection, 0));
    values.Set(ShaderName("_SunCore"), m_sunCore);
    values.Set(ShaderName("_SunGlow"), m_sunGlow);
    values.Set(ShaderName("_SunSize"), m_sunSize);
    values.Set(ShaderName("_CloudColor"), m_cloudTint);
    values.Set(ShaderName("_Clouds"),
               glm::vec4(0, static_cast<float>(m_cloudCopies), m_cloudFoot, m_cloudHeight));
    return material;
}

} // namespace platform
