#include "presentation/effects/ParticleSplineTracker.h"

#include "runner/character/Character.h"

namespace Zephrun {

DESCRIBE(ParticleSplineTracker, Component)

void ParticleSplineTracker::OnStart() { m_character = Owner().GetInAncestors<Character>(); }

void ParticleSplineTracker::OnLate() {
    if (!m_character) return;
    // Only a character that has a place on the beam has a segment there.
    const bool isOnBeam =
        m_character->isOnGrapplex() && m_character->GrapplexController().GetCurrentSegment();
    const float z = isOnBeam ? m_character->GetGrapplexTransform().m_location.z : Owner().Position().z;
    Owner().SetPose({0, 0, z}, {1, 0, 0, 0});
}

} // namespace Zephrun
