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
    const Mesh* CurrentMesh() const { return m_mesh ? m_mesh.get() : model ? &model->Geometry() : nullptr; }
    // In place of the model; none gives it back.
    void SetMesh(std::shared_ptr<const Mesh> mesh) { m_mesh = std::move(mesh); }
    // Shows the model in the palette's colours, as will every copy. Null uses the model's own colours.
    const std::shared_ptr<Palette>& palette() const { return m_palette; }
    void SetPalette(std::shared_ptr<Palette> palette);

    const Material& CurrentMaterial() const;
    // A material of its own from now on, to be changed at will.
    Material& UniqueMaterial();

    DrawItem MakeItem() const;

    std::shared_ptr<Model> model;
    Material::Shader shader = Material::Shader::Lit;
    Color tint;
    bool isTransparent = false;
    bool isTwoSided = false;
    int sortingOrder = 0;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class World;

    std::shared_ptr<Palette> m_palette;
    std::shared_ptr<const Mesh> m_mesh;
    std::shared_ptr<Material> m_uniqueMaterial;
    std::size_t m_place = 0; // among the world's renderers
};

} // namespace platform
