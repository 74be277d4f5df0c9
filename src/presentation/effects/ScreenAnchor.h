#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Holds its object in front of the main camera, for effects that lie on the screen. Whatever the field of
// view, the object's origin is the centre of the screen, and y = 1 is its upper edge.
class ScreenAnchor : public Component {
    REFLECTED
public:
    static constexpr int LateOrder = 100; // after the camera

protected:
    void OnLate() override;
};

} // namespace Zephrun
