#pragma once

#include "platform/objects/Routine.h"

#include <vector>

namespace platform {

// Resumes routines when their waits end. The engine calls it at fixed points in the frame.
class RoutineScheduler {
public:
    // Runs the routine immediately, up to its first wait.
    RoutineHandle Start(Component& host, Routine routine);
    static void StopAll(Component& host);

    void BeginFrame(float scaledDelta);
    void RunDue();
    void RunAfterStep() { RunAll(m_nextStep); }
    void RunAtEndOfFrame() { RunAll(m_endOfFrame); }

    void WaitForFrame(const RoutineHandle& routine) { m_nextFrame.push_back({m_frame, routine}); }
    void WaitForStep(const RoutineHandle& routine) { m_nextStep.push_back(routine); }
    void WaitForEndOfFrame(const RoutineHandle& routine) { m_endOfFrame.push_back(routine); }
    void WaitSeconds(const RoutineHandle& routine, float seconds);

private:
    friend class RoutineHandle;

    struct FrameWait {
        std::uint64_t Since; // the frame in which the wait began; it cannot end in that frame
        RoutineHandle Routine;
    };
    struct TimeWait {
        double Due;
        std::uint64_t Number; // waits with the same due time end in the order they began
        std::uint64_t Since;
        RoutineHandle Routine;
        bool operator>(const TimeWait& other) const {
            return Due != other.Due ? Due > other.Due : Number > other.Number;
        }
    };

    void RunAll(std::vector<RoutineHandle>& waiting);
    void CollectTimed();
    static void Resume(const RoutineHandle& handle);
    void Release(const RoutineHandle& waiting);
    static void Detach(Routine::promise_type& routine);

    std::uint64_t m_frame = 0;
    std::uint64_t m_waits = 0;
    double m_scaledTime = 0;
    bool m_isTimeAdvancing = false;
    std::vector<FrameWait> m_nextFrame;
    std::vector<TimeWait> m_timed; // a min-heap by due time
    std::vector<RoutineHandle> m_nextStep;
    std::vector<RoutineHandle> m_endOfFrame;
    std::vector<RoutineHandle> m_released; // the routine they awaited was stopped
    std::vector<RoutineHandle> m_due;
    std::vector<TimeWait> m_early; // due, but started in the current frame
};

} // namespace platform
