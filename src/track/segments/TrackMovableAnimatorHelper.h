#pragma once

#include "core/Platform.h"

namespace Zephrun {

class TrackMovable;

// Stands with the animation of something that moves, below its object, and lets the animation release it.
class TrackMovableAnimatorHelper : public Component {
    REFLECTED
public:
    // Called by the animation.
    void StartMoving();

protected:
    void OnStart() override;

private:
    Ref<TrackMovable> m_tMovable;
};

} // namespace Zephrun
