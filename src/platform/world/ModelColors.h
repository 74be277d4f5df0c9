#pragma once

#include "platform/objects/Component.h"
#include "platform/world/Palette.h"

namespace platform {

// Applies a palette to the models on its object and its descendants.
class ModelColors : public Component {
    REFLECTED
public:
    // Runs when the component is created. Call it before copying parts of a template that is never activated.
    void Apply() const;

    std::shared_ptr<Palette> palette;

protected:
    void OnCreate() override { Apply(); }
};

} // namespace platform
