#pragma once

#include "platform/objects/Component.h"

namespace platform {

// The interface receives touches only while a PointerSystem is enabled. The newest enabled one is used.
class PointerSystem : public Component {
    REFLECTED
public:
    // A touch becomes a drag after it has moved this many pixels.
    int dragThreshold = 10;

    static const PointerSystem* Current();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace platform
