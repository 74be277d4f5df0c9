#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/objects/Component.h"
#include "platform/world/Model.h"
#include "platform/world/Palette.h"

namespace platform {

// Draws a model at its object's pose while it is enabled.
class MeshRenderer : public Component {
    REFLECTED
public:
    const Mesh* CurrentMesh() const { return m_mesh ? m_mesh.get() : model ? &model->Geometry() : nullptr; }
    // Overrides the model's mesh. Null restores it.
    void SetMesh(std::shared_ptr<const Mesh> mesh) { m_mesh = std::move(mesh); }
    // The palette recolours the model, also in copies of the object. Null uses the model's own colours.
    const std::shared_ptr<Palette>& palette() const { return m_palette; }
    void SetPalette(std::shared_ptr<Palette> palette);

    const Material& CurrentMaterial() const;
    // Gives this renderer its own material, which the caller may modify.
    Material& UniqueMaterial();

    DrawItem MakeItem() const;

    std::shared_ptr<Model> model;
    Material::Shader shader = Material::Shader::Lit;
    Color tint;
    bool isTransparent = false;
    bool isTwoSided = false;
    int sortingOrder = 0;

protected:
    void OnPrepare() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class World;

    std::shared_ptr<Palette> m_palette;
    std::shared_ptr<const Mesh> m_mesh;
    std::shared_ptr<Material> m_uniqueMaterial;
    std::size_t m_index = 0; // in the world's list of renderers
};

} // namespace platform
