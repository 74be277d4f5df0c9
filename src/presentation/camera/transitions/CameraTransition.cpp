/*
 * Advances a transition's progress by frame time over duration, so 0.1 s of a 0.5 s move adds 0.2.
 */
#include "presentation/camera/transitions/CameraTransition.h"

#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(CameraTransition, Component, m_validTransitionSources)

void CameraTransition::Advance(float& progress, float duration) {
    progress = duration == 0 ? 1 : std::clamp(progress + Time::Delta() / duration, 0.0f, 1.0f);
}

} // namespace Zephrun
