/*
 * Turns callbacks into coroutines and runs them on the one CoroutineUtils system. Each public
 * scheduling method picks a coroutine template or function below, moves its callables into it and
 * passes the result to RunCoroutine, which returns the handle that can cancel it. The coroutines
 * differ in what they await and in whether they test a predicate before, between or after the
 * waits.
 */
#include "core/routines/CoroutineUtils.h"

#include "core/routines/MonoBehaviourExtensions.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(CoroutineUtils, MonoSingleton<CoroutineUtils>)

namespace {

using Action = CoroutineUtils::Action;
using Test = CoroutineUtils::Test;

bool Always() { return true; }

// Callables are taken by value because the coroutine outlives the call that created it; a
// reference parameter could dangle after the first wait.
template <class Wait>
Routine CallAfter(Wait wait, Action action) {
    co_await wait;
    action();
}

Routine CallAfterFrames(int frames, Action action) {
    // With 0 or fewer frames the loop is skipped, so the action runs without any wait.
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    action();
}

Routine CallWhenActive(Test predicate, Action action) {
    while (!predicate()) co_await NextFrame();
    action();
}

template <class Wait>
Routine CallWhile(Test predicate, Action action, Wait wait) {
    // The predicate is tested again after each wait, so the action does not run at all if it is
    // false at the start, and a false result ends the coroutine for good.
    while (predicate()) {
        action();
        co_await wait;
    }
}

Routine CallWhileAfter(Test predicateToStart, Test predicate, Action action, Seconds interval) {
    while (predicateToStart()) co_await NextFrame();
    // This wait comes before the first test of the second predicate. With an interval of 2 and a
    // start condition that turns false at second 5, the action first runs at about second 7, then
    // at about 9.
    co_await interval;
    while (predicate()) {
        action();
        co_await interval;
    }
}

} // namespace

RoutineHandle CoroutineUtils::RunCoroutine(Routine routine) {
    return ProcessManager::GetSystem<CoroutineUtils>()->StartRoutine(std::move(routine));
}

void CoroutineUtils::StopUtilCoroutine(RoutineHandle& handle) {
    // Without the system the handle is left as it is, not cleared.
    if (NotNull()) MonoBehaviourExtensions::SafeStopCoroutine(handle);
}

Routine CoroutineUtils::WaitForRealSeconds(float time) {
    // The end time is fixed once, so frame lengths add no drift; the wait ends on the first frame
    // at or past it.
    const double end = Time::Real() + time;
    while (Time::Real() < end) co_await NextFrame();
}

RoutineHandle CoroutineUtils::OnFrameEnd(Action action) {
    return RunCoroutine(CallAfter(EndOfFrame(), std::move(action)));
}

RoutineHandle CoroutineUtils::OnNextFrame(Action action) {
    return RunCoroutine(CallAfter(NextFrame(), std::move(action)));
}

RoutineHandle CoroutineUtils::OnFixedUpdate(Action action) {
    return RunCoroutine(CallAfter(NextStep(), std::move(action)));
}

RoutineHandle CoroutineUtils::WaitNumberOfFrames(Action action, int numberOfFramesToWait) {
    return RunCoroutine(CallAfterFrames(numberOfFramesToWait, std::move(action)));
}

RoutineHandle CoroutineUtils::Delay(Action action, Seconds waitForSeconds) {
    return RunCoroutine(CallAfter(waitForSeconds, std::move(action)));
}

RoutineHandle CoroutineUtils::OnPredicateActive(Action action, Test predicate) {
    return RunCoroutine(CallWhenActive(std::move(predicate), std::move(action)));
}

RoutineHandle CoroutineUtils::Update(Action action) { return Predicate(std::move(action), Always); }

RoutineHandle CoroutineUtils::Predicate(Action action, Test predicate) {
    return RunCoroutine(CallWhile(std::move(predicate), std::move(action), NextFrame()));
}

RoutineHandle CoroutineUtils::Interval(Action action, float interval) {
    return PredicateInterval(std::move(action), Always, interval);
}

RoutineHandle CoroutineUtils::PredicateInterval(Action action, Test predicate, float interval) {
    return RunCoroutine(CallWhile(std::move(predicate), std::move(action), Seconds(interval)));
}

RoutineHandle CoroutineUtils::PredicateActiveInterval(Test predicateToStart, Action action, Test predicate,
                                                      float interval) {
    return RunCoroutine(CallWhileAfter(std::move(predicateToStart), std::move(predicate), std::move(action),
                                       Seconds(interval)));
}

} // namespace Zephrun
