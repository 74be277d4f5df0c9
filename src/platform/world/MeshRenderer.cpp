#include "platform/world/MeshRenderer.h"

#include "platform/data/SceneReader.h"
#include "platform/world/World.h"

DESCRIBE_ENUM(platform::Material::Shader, Lit, Unlit, Glow, Backdrop, Sky, Interface, Greyscale, Chevrons)

namespace platform {

DESCRIBE(MeshRenderer, Component, m_model, m_palette, m_shader, m_tint, m_isTransparent, m_isTwoSided,
         m_sortingOrder)

namespace {

[[maybe_unused]] const bool isKind = SceneReader::AddKind({"model", {&MeshRenderer::s_class}});

// Renderers without a look of their own share one for each combination, so that their meshes are drawn
// together.
const Material& SharedLook(Material::Shader shader, bool isTransparent, bool isTwoSided) {
    static const auto looks = [] {
        std::array<Material, 32> all;
        for (std::size_t i = 0; i < all.size(); ++i) {
            all[i].Kind = static_cast<Material::Shader>(i / 4);
            all[i].IsTransparent = i & 1;
            all[i].IsTwoSided = i & 2;
        }
        return all;
    }();
    return looks[static_cast<std::size_t>(shader) * 4 + isTransparent + 2 * isTwoSided];
}

} // namespace

void MeshRenderer::OnCreate() {
    if (m_palette) SetPalette(m_palette);
}

void MeshRenderer::SetPalette(std::shared_ptr<Palette> palette) {
    m_palette = std::move(palette);
    const std::shared_ptr<Model> painted = m_palette && m_model ? m_palette->Paint(*m_model) : nullptr;
    m_mesh = painted ? std::shared_ptr<const Mesh>(painted, &painted->Shape()) : nullptr;
}

void MeshRenderer::OnEnable() { World::Add(*this); }
void MeshRenderer::OnDisable() { World::Remove(*this); }

const Material& MeshRenderer::Look() const {
    return m_look ? *m_look : SharedLook(m_shader, m_isTransparent, m_isTwoSided);
}

Material& MeshRenderer::OwnLook() {
    if (!m_look) m_look = std::make_shared<Material>(Look());
    return *m_look;
}

DrawItem MeshRenderer::MakeItem() const {
    return {.Mesh = ShownMesh(),
            .Material = &Look(),
            .Matrix = Owner().ToWorld(),
            .Tint = m_tint,
            .Layer = Owner().Layer(),
            .SortingOrder = m_sortingOrder};
}

} // namespace platform
