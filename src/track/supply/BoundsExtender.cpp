/*
 * Enlarges the bounds of the mesh behind a renderer, which is the palette's recoloured mesh if
 * there is a palette and the model's own geometry otherwise. Where scenery is batched, it also
 * adds an invisible line to the mesh, so that bounds computed from vertices grow as well.
 */
#include "track/supply/BoundsExtender.h"

#include "platform/world/MeshRenderer.h"
#include "shell/device/SupportedFeatures.h"

namespace Zephrun {
namespace {

bool BatchesScenery() {
    using enum SupportedFeatures::FeatureType;
    return (SupportedFeatures::IsFeatureSupported(HighEndScenics) ||
            SupportedFeatures::IsFeatureSupported(LowEndScenics)) &&
           SupportedFeatures::IsBatchingAndCombiningSupported();
}

} // namespace

DESCRIBE(BoundsExtender, Component, m_boundsExtension)

void BoundsExtender::ExtendBounds(std::vector<const Mesh*>& meshes) const {
    const MeshRenderer* renderer = Get<MeshRenderer>();
    if (!renderer || !renderer->model) return;
    const std::shared_ptr<Palette>& palette = renderer->palette();
    Mesh& mesh = palette ? *palette->Recolor(*renderer->model) : renderer->model->Geometry();
    // Objects can share a mesh, and without this check it would grow again for each of them.
    if (std::ranges::find(meshes, &mesh) != meshes.end()) return;
    meshes.push_back(&mesh);

    // Extents are half sizes: 3 with an extension of 4 becomes 5.
    const Bounds grown{mesh.BoundingBox().Center, mesh.BoundingBox().Extents + m_boundsExtension / 2.0f};
    mesh.SetBounds(grown);
    // A batch computes its bounds from the vertices.
    if (BatchesScenery() && !mesh.Positions().empty())
        mesh.AddInvisibleLine(grown.Center - grown.Extents, grown.Center + grown.Extents);
}

} // namespace Zephrun
