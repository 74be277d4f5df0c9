#pragma once

#include "core/Platform.h"
#include "platform/maths/Curve.h"

namespace Zephrun {

// Maps a run's progress to a speed, through a sequence of speed levels.
class SpeedDescriptor : public Component {
    REFLECTED
public:
    // One speed level. The curve, stretched over the level's duration, blends from the minimum speed to
    // the maximum speed.
    struct SpeedHolder {
        REFLECTED_RECORD
        Curve m_ProgressCurve;
        float m_minSpeed = 0;
        float m_MaxSpeed = 0;
        float m_Duration = 0; // in units of progress

        float SpeedAt(float localProgress) const {
            return m_minSpeed + m_ProgressCurve.At(localProgress / m_Duration) * (m_MaxSpeed - m_minSpeed);
        }
    };

    void IncreaseProgress(float amount) { m_progress += amount; }
    void ResetProgress() { m_progress = 0; }
    float GetProgress() const { return m_progress; }
    // Jumps to the start of the level if `fromStart` is set. Otherwise wraps the progress into the level's
    // range, so that a run held at one level loops through it.
    void SetProgressToLevel(int32_t level, bool fromStart);

    // Returns the level's index and sets `localProgress` to the progress within it. The last
    // level never ends.
    int32_t GetProgressLevel(float& localProgress) const { return LevelAt(m_progress, localProgress); }
    int32_t GetProgressLevelWithExtraProgress(float extraProgress, float& localProgress) const {
        return LevelAt(m_progress + extraProgress, localProgress);
    }
    float GetNeededProgressForLevel(int32_t level) const;
    float GetMaxProgress() const { return GetNeededProgressForLevel(static_cast<int32_t>(m_speeds.size())); }

    float GetSpeed() const { return GetSpeedAtProgress(m_progress); }
    float GetSpeedAtProgress(float progress) const;

    void CopySettings(const SpeedDescriptor& from);

    int32_t m_overrideLevel = -1; // the level to stay at, or -1 for no override
    std::vector<SpeedHolder> m_speeds;

private:
    int32_t LevelAt(float progress, float& localProgress) const;

    float m_progress = 0;
};

} // namespace Zephrun
