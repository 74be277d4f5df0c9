#pragma once

#include <span>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int FingerId = 0;
    Phase State = Phase::Began;
    glm::vec2 Position{0}; // pixels, the bottom left corner is 0, 0
    glm::vec2 Movement{0}; // since the last frame
    bool IsKey = false;    // a key in place of a finger: the interface leaves it alone
};

// The fingers on the screen, in the order in which they came down. A window fills it, a test may do the same.
// Each frame calls `NextFrame` first; then what happened is told. A finger that comes and goes within one
// frame is still listed as begun, moved and ended, one frame each.
class Touches {
public:
    void NextFrame();

    void Press(int finger, glm::vec2 position, bool isKey = false);
    void Move(int finger, glm::vec2 position);
    void Lift(int finger);
    void Cancel(); // all of them: the window went away

    std::span<const Touch> Current() const { return m_touches; }

private:
    struct Pending {
        glm::vec2 Position;
        bool Lifted;
    };

    void Advance(Touch& touch, Pending& pending);
    int FindDown(int finger) const;

    std::vector<Touch> m_touches;
    std::vector<Pending> m_pending; // what each of them has still to tell
};

} // namespace platform
