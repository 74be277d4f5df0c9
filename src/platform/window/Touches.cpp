#include "platform/window/Touches.h"

namespace platform {
namespace {

bool HasEnded(const Touch& touch) {
    return touch.State == Touch::Phase::Ended || touch.State == Touch::Phase::Cancelled;
}

} // namespace

void Touches::NextFrame() {
    size_t kept = 0;
    for (size_t i = 0; i < m_touches.size(); ++i) {
        if (HasEnded(m_touches[i])) continue;
        m_touches[kept] = m_touches[i];
        m_pending[kept] = m_pending[i];
        m_touches[kept].State = Touch::Phase::Stationary;
        m_touches[kept].Movement = {0, 0};
        Advance(m_touches[kept], m_pending[kept]);
        ++kept;
    }
    m_touches.resize(kept);
    m_pending.resize(kept);
}

void Touches::Press(int finger, glm::vec2 position) {
    if (FindDown(finger) >= 0) return;
    m_touches.push_back({finger, Touch::Phase::Began, position, {0, 0}});
    m_pending.push_back({position, false});
}

void Touches::Move(int finger, glm::vec2 position) {
    const int i = FindDown(finger);
    if (i < 0) return;
    m_pending[i].Position = position;
    Advance(m_touches[i], m_pending[i]);
}

void Touches::Lift(int finger) {
    const int i = FindDown(finger);
    if (i < 0) return;
    m_pending[i].Lifted = true;
    Advance(m_touches[i], m_pending[i]);
}

void Touches::Cancel() {
    for (Touch& touch : m_touches) {
        if (!HasEnded(touch)) touch.State = Touch::Phase::Cancelled;
    }
}

// A touch has one phase per frame: first Began, then Moved, then Ended.
void Touches::Advance(Touch& touch, Pending& pending) {
    if (touch.State == Touch::Phase::Began) return;
    if (pending.Position != touch.Position) {
        touch.Movement += pending.Position - touch.Position;
        touch.Position = pending.Position;
        touch.State = Touch::Phase::Moved;
    } else if (pending.Lifted && touch.State == Touch::Phase::Stationary) {
        touch.State = Touch::Phase::Ended;
    }
}

int Touches::FindDown(int finger) const {
    for (size_t i = 0; i < m_touches.size(); ++i) {
        if (m_touches[i].FingerId == finger && !HasEnded(m_touches[i]) && !m_pending[i].Lifted) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

} // namespace platform
