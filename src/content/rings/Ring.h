#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A ring or an orb. It is a plain record in a streak or a burst, not a scene object.
class Ring {
public:
    REFLECTED_RECORD

    // `Blue` is the orb, which charges the dash. Green and pink rings have no effect.
    enum class Type : int32_t { Gold = 0, Green = 1, Pink = 2, Blue = 3 };
    static constexpr int TypeLength = 4;
    enum class State : int32_t { Active = 1 };

    Ring() = default;
    Ring(Type type, const glm::vec3& position, const glm::vec3& up, const glm::vec3& streakStart);

    // Collects the ring if the runner has reached it on the way between these positions.
    bool CheckCollection(const glm::vec3& previousPosition, const glm::vec3& currentPosition);
    // Compares depths in steps of 1/1000. The result is not symmetric, so do not pass it to a standard sort.
    static int Compare(const Ring& x, const Ring& y);

    // An orb counts as a gold ring while the runner is dashing.
    Type RingType() const;
    // An active ring is shown and can be collected.
    bool Active() const { return m_state == State::Active; }
    void SetActive(bool active) { m_state = active ? State::Active : State{}; }
    const glm::vec3& Position() const { return m_position; }
    void SetPosition(const glm::vec3& position) { m_position = position; }
    const glm::vec3& Offset() const { return m_offset; } // from the streak's start, in its local axes
    const glm::vec3& Up() const { return m_up; }

    bool Magnetized() const { return m_magnetized; }
    void SetMagnetized(bool magnetized) { m_magnetized = magnetized; }
    const glm::vec3& OriginalPosition() const { return m_originalPosition; } // where the magnet took it
    void SetOriginalPosition(const glm::vec3& position) { m_originalPosition = position; }
    float TimeMoving() const { return m_timeMoving; }
    void SetTimeMoving(float seconds) { m_timeMoving = seconds; }
    float AttractionTimeReciprocal() const { return m_attractionTime; }
    void SetAttractionTimeReciprocal(float rate) { m_attractionTime = rate; }

    float ZValueForSorting() const { return m_zValueForSorting; } // the depth along the camera's axis
    void SetZValueForSorting(float depth) { m_zValueForSorting = depth; }

private:
    void Award() const;

    glm::vec3 m_position{0};
    State m_state = State::Active;
    glm::vec3 m_offset{0};
    glm::vec3 m_up{0, 1, 0};
    Type m_type = Type::Gold;
    bool m_magnetized = false;
    glm::vec3 m_originalPosition{0};
    float m_timeMoving = 0;
    float m_attractionTime = 1;
    float m_zValueForSorting = 0;
};

} // namespace Zephrun
