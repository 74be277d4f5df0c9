/*
 * Sets a tracker on the spline near the follower, advances it each frame and copies its pose to
 * the follower.
 */
#include "debug/SplineFollowTest.h"

#include "track/splines/LightWeightSpline.h"

namespace Zephrun {

DESCRIBE(SplineFollowTest, Component, m_spline, m_follower, m_speed)

void SplineFollowTest::OnStart() {
    // In a run, the track's segments do this.
    if (auto* piece = dynamic_cast<LightWeightSpline*>(m_spline.Get())) piece->RecalulatePositions();
    // The search comes after the recalculation above, so that it uses the piece's current
    // positions.
    m_tracker.Reset(m_spline->FindNearestPointOnSpline(m_follower->Position()));
}

void SplineFollowTest::OnFrame() {
    m_tracker.AdvanceAlongSpline(m_speed, nullptr);
    glm::vec3 position;
    glm::quat rotation;
    m_tracker.GetTransform(position, rotation);
    m_follower->SetPose(position, rotation);
}

} // namespace Zephrun
