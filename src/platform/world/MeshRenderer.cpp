#include "platform/world/MeshRenderer.h"

#include "platform/data/SceneReader.h"
#include "platform/world/SharedMaterial.h"
#include "platform/world/World.h"

DESCRIBE_ENUM(platform::Material::Shader, Lit, Unlit, Glow, Backdrop, Sky, Interface, Greyscale, Chevrons)

namespace platform {

DESCRIBE(MeshRenderer, Component, model, palette, SetPalette, m_palette, shader, tint, isTransparent,
         isTwoSided, sortingOrder)

namespace {

[[maybe_unused]] const bool isKind = SceneReader::AddKind({"model", {&MeshRenderer::s_class}});

} // namespace

void MeshRenderer::OnPrepare() {
    Component::OnPrepare();
    if (m_palette) SetPalette(m_palette);
    CurrentMesh(); // builds the model
}

void MeshRenderer::OnCreate() {
    Component::OnCreate();
    OnPrepare();
}

void MeshRenderer::SetPalette(std::shared_ptr<Palette> palette) {
    m_palette = std::move(palette);
    m_mesh = m_palette && model ? m_palette->Recolor(*model) : nullptr;
}

void MeshRenderer::OnEnable() { World::Add(*this); }
void MeshRenderer::OnDisable() { World::Remove(*this); }

const Material& MeshRenderer::CurrentMaterial() const {
    return m_uniqueMaterial ? *m_uniqueMaterial : SharedMaterial(shader, isTransparent, isTwoSided);
}

Material& MeshRenderer::UniqueMaterial() {
    if (!m_uniqueMaterial) m_uniqueMaterial = std::make_shared<Material>(CurrentMaterial());
    return *m_uniqueMaterial;
}

DrawItem MeshRenderer::MakeItem() const {
    return {.Mesh = CurrentMesh(),
            .Material = &CurrentMaterial(),
            .Matrix = Owner().ToWorld(),
            .Tint = tint,
            .Layer = Owner().Layer(),
            .SortingOrder = sortingOrder};
}

} // namespace platform
