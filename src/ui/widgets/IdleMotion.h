#pragma once

#include "core/Platform.h"

#include <glm/vec2.hpp>

namespace platform {
class Rectangle;
}

namespace Zephrun {

// A looping idle animation around the element's authored pose. The pose depends only on real time, so it does
// not restart when a page is opened again.
class IdleMotion : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // A sine wave drives these three amplitudes.
    float m_swing = 0;    // rotation, in degrees
    glm::vec2 m_float{0}; // position, in units
    glm::vec2 m_swell{0}; // scale, as a fraction
    float m_period = 4;   // seconds per cycle
    float m_phase = 0;    // in cycles; keeps neighbouring elements out of step

    float m_turn = 0; // constant rotation, in degrees per second
    // Constant movement to the right, in units per second. It wraps around in a range m_wrap units wide, or
    // outside of a parent that is wider.
    float m_drift = 0;
    float m_wrap = 2000;

    float WrapRange() const;

    Ref<Rectangle> m_rectangle;
    glm::vec2 m_basePosition{0};
    glm::vec2 m_scale{1};
    float m_angle = 0;
};

} // namespace Zephrun
