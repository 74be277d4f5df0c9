#pragma once

#include <span>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

// One finger on the screen in the current frame.
struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int FingerId = 0;
    Phase State = Phase::Began;
    glm::vec2 Position{0}; // in pixels; 0, 0 is the bottom left corner
    glm::vec2 Movement{0}; // since the last frame
};

// The current touches, in the order in which they began. The window or a test calls `NextFrame` once per
// frame and then reports the new events. A touch that begins and ends within one frame is still listed as
// Began, Moved and Ended, for one frame each.
class Touches {
public:
    void NextFrame();

    void Press(int finger, glm::vec2 position);
    void Move(int finger, glm::vec2 position);
    void Lift(int finger);
    void Cancel(); // cancels every touch, for example when the window is hidden

    std::span<const Touch> Current() const { return m_touches; }

private:
    struct Pending {
        glm::vec2 Position;
        bool Lifted;
    };

    void Advance(Touch& touch, Pending& pending);
    int FindDown(int finger) const;

    std::vector<Touch> m_touches;
    std::vector<Pending> m_pending; // for each touch, the changes that are not visible yet
};

} // namespace platform
