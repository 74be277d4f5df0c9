#pragma once

#include "track/splines/Tracker.h"

namespace Zephrun {

// Moves an object along a spline, so that designers can check a path. The scene "spline_follow" is an
// example.
class SplineFollowTest : public Component {
    REFLECTED
protected:
    void OnStart() override;
    // Repeats the last curve once it has reached the end.
    void OnFrame() override;

private:
    Ref<BaseSpline> m_spline;
    Ref<Object> m_follower; // begins at the point of the spline that is nearest to it
    float m_speed = 2;
    Tracker m_tracker;
};

} // namespace Zephrun
