#include "presentation/world/RenderHelpers.h"

#include "platform/world/MeshRenderer.h"

namespace Zephrun {

DESCRIBE(SpriteDebugRender, Component, SetMaterialColour)
DESCRIBE(HiResMaterialLoader, Component)
DESCRIBE(facecamera, Component)

void SpriteDebugRender::OnCreate() { m_debugMaterial.Kind = Material::Shader::Unlit; }

void SpriteDebugRender::SetMaterialColour(Color colour) {
    m_debugMaterial.Tint = colour;
    if (MeshRenderer* renderer = Get<MeshRenderer>()) renderer->UniqueMaterial() = m_debugMaterial;
}

} // namespace Zephrun
