#pragma once

#include "core/Platform.h"
#include "platform/maths/Curve.h"

namespace Zephrun {

// A time cursor over a curve.
class CurveRunner {
public:
    CurveRunner() = default;
    explicit CurveRunner(Curve pattern);

    // Advances by the game time of the current frame or physics step.
    void Update();
    float Evaluate() const { return m_pattern.At(m_currentTime); }
    bool Finished() const { return m_currentTime >= m_endTime; }
    // Returns 1 at the end of the curve and more than 1 after it.
    float Progress() const { return m_currentTime * m_oneOverEndTime; }

    void Reset(float startTime = 0) { m_currentTime = startTime; }
    // Mirrors the current time around the middle of the curve.
    void Invert() { m_currentTime = m_endTime - m_currentTime; }
    float GetTime() const { return m_currentTime; }
    float GetDuration() const { return m_endTime; }

private:
    float m_currentTime = 0;
    float m_endTime = 0;
    Curve m_pattern;
    float m_oneOverEndTime = 0;
};

} // namespace Zephrun
