/*
 * Counts whole seconds down to 0; Begin() stops a running countdown first, because two would lower
 * the same counter together.
 */
#include "ui/dialogs/ReadingTime.h"

#include "ui/pages/PageTime.h"

namespace Zephrun {

DESCRIBE(ReadingTime, Component, Begin, CanAnswer, MustRead, m_seconds, m_secondsLeft)

void ReadingTime::Begin() {
    StopRoutines();
    StartRoutine(CountDown());
}

Routine ReadingTime::CountDown() {
    for (m_secondsLeft = m_seconds; m_secondsLeft > 0; --m_secondsLeft) {
        Routine second = PageTime::Wait(1);
        co_await second;
    }
}

} // namespace Zephrun
