#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/objects/Component.h"
#include "platform/world/Model.h"
#include "platform/world/Palette.h"

namespace platform {

// Shows a model at its object's place while it is on.
class MeshRenderer : public Component {
    REFLECTED
public:
    const Mesh* ShownMesh() const { return m_mesh ? m_mesh.get() : m_model ? &m_model->Shape() : nullptr; }
    // In place of the model; none gives it back.
    void SetMesh(std::shared_ptr<const Mesh> mesh) { m_mesh = std::move(mesh); }
    // Shows the model in the palette's colours, as will every copy.
    void SetPalette(std::shared_ptr<Palette> palette);

    const Material& Look() const;
    // A material of its own from now on, to be changed at will.
    Material& OwnLook();

    DrawItem MakeItem() const;

    std::shared_ptr<Model> m_model;
    std::shared_ptr<Palette> m_palette; // none: the colours that the model's file gives
    Material::Shader m_shader = Material::Shader::Lit;
    Colour m_tint;
    bool m_isTransparent = false;
    bool m_isTwoSided = false;
    int m_sortingOrder = 0;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class World;

    std::shared_ptr<const Mesh> m_mesh;
    std::shared_ptr<Material> m_look;
    std::size_t m_place = 0; // among the world's renderers
};

} // namespace platform
