#pragma once

#include "platform/objects/Routine.h"

#include <vector>

namespace platform {

// Resumes routines when what they wait for has come. The engine calls it at the fixed places of a frame.
class RoutineScheduler {
public:
    // Runs the first stretch at once.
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
        std::uint64_t Since; // a wait for the next frame never ends in the one in which it began
        RoutineHandle Routine;
    };
    struct TimeWait {
        double Due;
        std::uint64_t Number; // waits of one moment end in the order in which they began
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
    std::vector<TimeWait> m_timed; // a heap, the earliest on top
    std::vector<RoutineHandle> m_nextStep;
    std::vector<RoutineHandle> m_endOfFrame;
    std::vector<RoutineHandle> m_released; // what they waited for was stopped
    std::vector<RoutineHandle> m_due;
    std::vector<TimeWait> m_early; // due, but begun in this very frame
};

} // namespace platform
