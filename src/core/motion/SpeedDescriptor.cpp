/*
 * Finds the level that a progress value falls in by adding up level durations, then asks that
 * level for its speed. The level is worked out anew on each call and is not stored.
 */
#include "core/motion/SpeedDescriptor.h"

#include <cmath>

namespace Zephrun {

DESCRIBE_RECORD(SpeedDescriptor::SpeedHolder, m_ProgressCurve, m_minSpeed, m_MaxSpeed, m_Duration)
DESCRIBE(SpeedDescriptor, Component, m_overrideLevel, m_speeds)

// Sums the durations in the same order as GetNeededProgressForLevel, so that both round the same way.
int32_t SpeedDescriptor::LevelAt(float progress, float& localProgress) const {
    float start = 0;
    std::size_t level = 0;
    // With durations 2 and 3, a progress of 4 gives level 1 and local progress 2, and a progress
    // of 9 gives level 1 and 7.
    while (level + 1 < m_speeds.size() && progress >= start + m_speeds[level].m_Duration)
        start += m_speeds[level++].m_Duration;
    localProgress = progress - start;
    return static_cast<int32_t>(level);
}

float SpeedDescriptor::GetNeededProgressForLevel(int32_t level) const {
    float progress = 0;
    for (int32_t i = 0; i < level; ++i) progress += m_speeds.at(i).m_Duration;
    return progress;
}

float SpeedDescriptor::GetSpeedAtProgress(float progress) const {
    if (m_speeds.empty()) return 0;
    float localProgress = 0;
    const int32_t level = LevelAt(progress, localProgress);
    return m_speeds[level].SpeedAt(localProgress);
}

void SpeedDescriptor::SetProgressToLevel(int32_t level, bool fromStart) {
    const float start = GetNeededProgressForLevel(level);
    // With start 2 and duration 3, a progress of 9 becomes 2 + fmod(7, 3) = 3.
    const float beyond =
        fromStart ? 0 : std::fmod(std::max(m_progress - start, 0.0f), m_speeds.at(level).m_Duration);
    m_progress = start + beyond;
}

void SpeedDescriptor::CopySettings(const SpeedDescriptor& from) {
    s_class.CopyFields(&from, this);
    // m_progress is not among the described fields, so it is copied separately.
    m_progress = from.m_progress;
}

} // namespace Zephrun
