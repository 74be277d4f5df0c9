#pragma once

#include "platform/objects/EventList.h"
#include "ui/binding/ValueConverter.h"

namespace Zephrun {

// Animates an integer from a start value to an end value.
class IntCounter : public ValueConverter<int64_t> {
    REFLECTED
public:
    int64_t Calculate() override;

    void StartCounter() { StartRoutine(Count()); }
    // Starts a new count from the value at which the last one ended.
    void ContinueCounter();
    void ResetCounter();
    // Jumps to the end value in the next frame.
    void SkipCounter() { m_skip = true; }

private:
    Routine Count();
    void NotifyMidValue(int64_t previousOutput, int64_t output);

    int64_t m_defaultStartValue = 0;
    PropertyReference m_startValue;
    int64_t m_defaultEndValue = 100;
    PropertyReference m_endValue;
    PropertyReference m_midValue;
    float m_counterDuration = 1; // seconds
    EventList m_onFinished;
    EventList m_onMidValueReached;
    float m_time = 0;
    bool m_skip = false;
    int64_t m_outputAtEnd = 0;
};

} // namespace Zephrun
