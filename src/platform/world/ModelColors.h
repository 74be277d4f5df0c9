#pragma once

#include "platform/objects/Component.h"
#include "platform/world/Palette.h"

namespace platform {

// Applies a palette to the models on its object and its descendants.
class ModelColors : public Component {
    REFLECTED
public:
    // Recolours one subtree. Call it before copying a part of a template that is never activated.
    void ApplyTo(const Object& subtree) const;

    std::shared_ptr<Palette> palette;

protected:
    void OnPrepare() override { ApplyTo(Owner()); }
    void OnCreate() override { OnPrepare(); }
};

} // namespace platform
