#pragma once

#include "core/systems/MonoSingleton.h"

#include <functional>

namespace Zephrun {

// A system that runs coroutines for non-component objects and schedules deferred or repeated calls. Stop() on
// the returned handle cancels a call. Seconds are game time, which stops while the game is paused. Starting a
// call throws NullReferenceError if the system does not exist.
class CoroutineUtils : public MonoSingleton<CoroutineUtils> {
    REFLECTED
public:
    using Action = std::function<void()>;
    using Test = std::function<bool()>;

    static RoutineHandle RunCoroutine(Routine routine);
    // Stops the coroutine and clears the handle. Does nothing if the system does not exist.
    static void StopUtilCoroutine(RoutineHandle& handle);
    // Keeps counting while game time is paused. Does not wait if `time` is 0 or less.
    static Routine WaitForRealSeconds(float time);

    // --- Single calls ---

    static RoutineHandle OnFrameEnd(Action action);
    static RoutineHandle OnNextFrame(Action action);
    static RoutineHandle OnFixedUpdate(Action action); // after the next physics step
    static RoutineHandle WaitNumberOfFrames(Action action, int numberOfFramesToWait); // 0: immediately
    // Calls the action after the interface has been laid out again.
    static RoutineHandle WaitForUI(Action action) { return WaitNumberOfFrames(std::move(action), 2); }
    static RoutineHandle Delay(Action action, float seconds) {
        return Delay(std::move(action), Seconds(seconds));
    }
    static RoutineHandle Delay(Action action, Seconds waitForSeconds);
    // Calls the action as soon as the predicate is true, which may be before this function returns.
    static RoutineHandle OnPredicateActive(Action action, Test predicate);

    // --- Repeated calls: the first is immediate, and they continue while the predicate (if any) is true ---

    static RoutineHandle Update(Action action); // every frame
    static RoutineHandle Predicate(Action action, Test predicate);
    static RoutineHandle Interval(Action action, float interval);
    static RoutineHandle PredicateInterval(Action action, Test predicate, float interval);
    // Starts one interval after `predicateToStart` becomes false.
    static RoutineHandle PredicateActiveInterval(Test predicateToStart, Action action, Test predicate,
                                                 float interval);
};

} // namespace Zephrun
