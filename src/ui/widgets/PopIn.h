#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows an element after a delay and scales it up with a small overshoot, each time it is enabled.
class PopIn : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Grow();

    float m_duration = 0.25f; // seconds
    float m_delay = 0;
    float m_from = 0.75f; // the starting scale, as a fraction of the authored one
    glm::vec3 m_scale{1};
};

} // namespace Zephrun
