/*
 * Steps through a curve by frame time.
 */
#include "core/motion/CurveRunner.h"

#include "platform/objects/Time.h"

namespace Zephrun {

// m_endTime must stay declared before m_pattern, which moves the curve away.
CurveRunner::CurveRunner(Curve pattern)
    : m_endTime(pattern.EndTime()),
      m_pattern(std::move(pattern)),
      m_oneOverEndTime(m_endTime > 0 ? 1 / m_endTime : 0) {}

void CurveRunner::Update() { m_currentTime += Time::Delta(); }

} // namespace Zephrun
