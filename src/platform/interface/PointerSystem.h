#pragma once

#include "platform/objects/Component.h"

namespace platform {

// Touches reach the interface while one of these is on. Several act as one, the youngest deciding.
class PointerSystem : public Component {
    REFLECTED
public:
    // A finger that has moved this many pixels drags.
    int dragThreshold = 10;

    static const PointerSystem* Current();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace platform
