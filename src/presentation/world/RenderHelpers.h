#pragma once

#include "core/Platform.h"
#include "platform/drawing/Material.h"

namespace Zephrun {

// A debugging aid that draws its object's model in one unlit colour. The colour multiplies the model's own.
class SpriteDebugRender : public Component {
    REFLECTED
public:
    void SetMaterialColour(Color colour);

protected:
    void OnCreate() override;

private:
    Material m_debugMaterial;
};

// Scene data may contain these two components. They have no behaviour.
class HiResMaterialLoader : public Component {
    REFLECTED
};
class facecamera : public Component {
    REFLECTED
};

} // namespace Zephrun
