#pragma once

#include "core/Platform.h"

namespace Zephrun {

class TrackMovable;

// Lets an animation event start the TrackMovable of an ancestor object.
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
