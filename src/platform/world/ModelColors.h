#pragma once

#include "platform/objects/Component.h"
#include "platform/world/Palette.h"

namespace platform {

// Shows the models on its object and below it in the colours of a palette.
class ModelColors : public Component {
    REFLECTED
public:
    // By itself at its creation; by whoever copies parts of a template that never comes to life.
    void Apply() const;

    std::shared_ptr<Palette> palette;

protected:
    void OnCreate() override { Apply(); }
};

} // namespace platform
