#pragma once

#include "core/flags/BitFlags32.h"
#include "core/geometry/LightweightTransform.h"
#include "platform/maths/Curve.h"
#include "platform/world/Camera.h"
#include "presentation/camera/CameraStates.h"

namespace Zephrun {

class CameraProxy;

// Turns the cut to a new proxy into a timed move. It sits on the proxy's object, records the camera's offset
// from the proxy and lets that offset decay while the proxy keeps moving.
class CameraTransition : public Component {
    REFLECTED
public:
    bool TransitionInProgress() const { return m_transitionInProgress; }
    bool IsValidForTransitionFrom(CameraStates state) const {
        return m_validTransitionSources.IsIndexSet(static_cast<int32_t>(state));
    }

    // Called once at the switch, before the camera has moved.
    virtual void Prepare(const Camera& camera, const CameraProxy& newProxy) = 0;
    // Called in this order in every late frame. A finished transition returns `to`.
    virtual LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                            const LightweightTransform& to) = 0;
    virtual float ProcessFOVTransition(float from, float to) = 0;
    // Rotates the offsets that are kept in world space.
    virtual void ResetToOrigin(const glm::mat4& /*resetTransform*/) {}

protected:
    // A channel without a curve never runs.
    static bool IsRunning(float progress, const Curve& smoothing) {
        return progress < 1 && !smoothing.IsEmpty();
    }
    // Advances by the frame's game time. A duration of 0 finishes at once.
    static void Advance(float& progress, float duration);
    // The curve's value, clamped to 0..1.
    static float BlendAt(const Curve& smoothing, float progress) {
        return std::clamp(smoothing.At(progress), 0.0f, 1.0f);
    }

    bool m_transitionInProgress = false;

private:
    // One bit for each state that the camera may come from.
    BitFlags32 m_validTransitionSources = BitFlags32::AllSelectedNonFlags<CameraStates>();
};

} // namespace Zephrun
