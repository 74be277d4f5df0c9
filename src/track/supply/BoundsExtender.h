#pragma once

#include "core/Platform.h"
#include "platform/drawing/Mesh.h"

namespace Zephrun {

// Grows the bounding box of the scenery model on its object, so that the model is not culled while a shader
// moves it into view.
class BoundsExtender : public Component {
    REFLECTED
public:
    // Does nothing if the mesh is already in `meshes`, and otherwise adds it.
    void ExtendBounds(std::vector<const Mesh*>& meshes) const;

private:
    glm::vec3 m_boundsExtension{0}; // the total growth; each side gets half
};

} // namespace Zephrun
