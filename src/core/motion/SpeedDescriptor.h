#pragma once

#include "core/Platform.h"
#include "platform/maths/Curve.h"

namespace Zephrun {

// The speed ladder: the longer a run lasts, the further its progress climbs through the levels.
class SpeedDescriptor : public Component {
    REFLECTED
public:
    // The speed goes from the minimum to the maximum as the curve, read over the level's duration, says.
    struct SpeedHolder {
        REFLECTED_RECORD
        Curve m_ProgressCurve;
        float m_minSpeed = 0;
        float m_MaxSpeed = 0;
        float m_Duration = 0; // in the units of the progress

        float SpeedAt(float localProgress) const {
            return m_minSpeed + m_ProgressCurve.At(localProgress / m_Duration) * (m_MaxSpeed - m_minSpeed);
        }
    };

    void IncreaseProgress(float amount) { m_progress += amount; }
    void ResetProgress() { m_progress = 0; }
    float GetProgress() const { return m_progress; }
    // To the start of the level, or, when it is running, around within it: a ladder held at one level loops.
    void SetProgressToLevel(int32_t level, bool fromStart);

    // The level's index and how far into it the progress is. The last level has no end.
    int32_t GetProgressLevel(float& localProgress) const { return LevelAt(m_progress, localProgress); }
    int32_t GetProgressLevelWithExtraProgress(float extraProgress, float& localProgress) const {
        return LevelAt(m_progress + extraProgress, localProgress);
    }
    float GetNeededProgressForLevel(int32_t level) const;
    float GetMaxProgress() const { return GetNeededProgressForLevel(static_cast<int32_t>(m_speeds.size())); }

    float GetSpeed() const { return GetSpeedAtProgress(m_progress); }
    float GetSpeedAtProgress(float progress) const;

    void CopySettings(const SpeedDescriptor& from);

    int32_t m_overrideLevel = -1; // the level to hold the ladder at, or none
    std::vector<SpeedHolder> m_speeds;

private:
    int32_t LevelAt(float progress, float& localProgress) const;

    float m_progress = 0;
};

} // namespace Zephrun
