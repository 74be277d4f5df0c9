#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Receives the timed calls of a character's clips. It is on the root of the model.
class CharacterAnimationEvents : public Component {
    REFLECTED
public:
    Ref<Object> m_ballObject; // the rolled-up model; optional
    Ref<Object> m_skeletonObject;
    Ref<Object> m_faceObject; // optional

    void SwitchToBall() { ShowBall(true); }
    void SwitchToSkeleton() { ShowBall(false); }
    void ForceSwitchToBall() { ShowBall(true); }
    void ForceSwitchToSkeleton() { ShowBall(false); }

    // The clips of the team swap call these.
    void FreezeFrame();
    void FinishedTransitionAnim();

private:
    void ShowBall(bool isBall);
};

} // namespace Zephrun
