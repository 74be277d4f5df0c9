#include "platform/world/SkySettings.h"

#include "platform/world/World.h"

namespace platform {

DESCRIBE_ASSET(SkySettings, Asset, top, middle, horizon, heights, sunDirection, sunSize, sunCore, sunGlow,
               clouds, cloudTint, cloudCopies, cloudFoot, cloudHeight)

Material SkySettings::MakeMaterial() const {
    constexpr int cloudWidth = 1600; // in pixels; enough for up to a quarter of the sky
    Material material;
    material.Kind = Material::Shader::Sky;
    if (clouds && World::MaxShaderLod() >= CloudsShaderLod)
        material.Texture = clouds->MakeTexture(cloudWidth);
    ShaderValues& values = material.Values;
    values.Set(ShaderName("_SkyTop"), top);
    values.Set(ShaderName("_SkyMiddle"), middle);
    values.Set(ShaderName("_SkyHorizon"), horizon);
    values.Set(ShaderName("_SkyHeights"), glm::vec4(heights, 0));
    values.Set(ShaderName("_SunDirection"), glm::vec4(sunDirection, 0));
    values.Set(ShaderName("_SunCore"), sunCore);
    values.Set(ShaderName("_SunGlow"), sunGlow);
    values.Set(ShaderName("_SunSize"), sunSize);
    values.Set(ShaderName("_CloudColor"), cloudTint);
    values.Set(ShaderName("_Clouds"), glm::vec4(0, static_cast<float>(cloudCopies), cloudFoot, cloudHeight));
    return material;
}

} // namespace platform
