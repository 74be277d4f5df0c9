#pragma once

#include "core/Platform.h"

#include <glm/vec2.hpp>

namespace platform {
class Rectangle;
}

namespace Zephrun {

// Keeps a piece of scenery moving for ever, around the place where it stands. Where it is follows from the
// clock alone.
class IdleMotion : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // One swing to both sides.
    float m_period = 4;
    float m_phase = 0; // in swings, so that neighbours move apart
    float m_swing = 0; // degrees to either side
    glm::vec2 m_float{0};
    glm::vec2 m_swell{0}; // of its size, to either side

    float m_turn = 0; // degrees a second
    // Units a second to the right; after so many units it begins anew on the left.
    float m_drift = 0;
    float m_wrap = 2000;

    Ref<Rectangle> m_rectangle;
    glm::vec2 m_place{0};
    glm::vec2 m_scale{1};
    float m_angle = 0;
};

} // namespace Zephrun
