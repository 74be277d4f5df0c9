#pragma once

#include "core/systems/MonoSingleton.h"

#include <functional>

namespace Zephrun {

// The registered system on which plain objects run their routines, and calls that come later. Each ends with
// its handle's Stop() too. "At once" is inside the call that asks for it; seconds are game time, which stands
// still while the game does. Without the system these raise a NullReferenceError.
class CoroutineUtils : public MonoSingleton<CoroutineUtils> {
    REFLECTED
public:
    using Action = std::function<void()>;
    using Test = std::function<bool()>;

    static RoutineHandle RunCoroutine(Routine routine);
    // Empties the variable. Without the system nothing happens.
    static void StopUtilCoroutine(RoutineHandle& handle);
    // To wait for: also ends while the game stands still. No time, no wait.
    static Routine WaitForRealSeconds(float time);

    // --- Once ---

    static RoutineHandle OnFrameEnd(Action action);
    static RoutineHandle OnNextFrame(Action action);
    static RoutineHandle OnFixedUpdate(Action action); // after the next physics step
    static RoutineHandle WaitNumberOfFrames(Action action, int numberOfFramesToWait); // none: at once
    // When the interface has been laid out anew.
    static RoutineHandle WaitForUI(Action action) { return WaitNumberOfFrames(std::move(action), 2); }
    static RoutineHandle Delay(Action action, float seconds) {
        return Delay(std::move(action), Seconds(seconds));
    }
    static RoutineHandle Delay(Action action, Seconds waitForSeconds);
    // As soon as the test holds, which may be at once.
    static RoutineHandle OnPredicateActive(Action action, Test predicate);

    // --- At once and then again and again, as long as the test holds if there is one ---

    static RoutineHandle Update(Action action); // in every frame
    static RoutineHandle Predicate(Action action, Test predicate);
    static RoutineHandle Interval(Action action, float interval);
    static RoutineHandle PredicateInterval(Action action, Test predicate, float interval);
    // Begins one interval after `predicateToStart` no longer holds.
    static RoutineHandle PredicateActiveInterval(Test predicateToStart, Action action, Test predicate,
                                                 float interval);
};

} // namespace Zephrun
