#include "ui/binding/IntCounter.h"

#include "ui/pages/PageTime.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(IntCounter, ValueConverter<int64_t>, Output, StartCounter, ContinueCounter, ResetCounter,
         SkipCounter, m_defaultStartValue, m_startValue, m_defaultEndValue, m_endValue, m_midValue,
         m_counterDuration, m_onFinished, m_onMidValueReached)

int64_t IntCounter::Calculate() {
    const int64_t start = m_startValue.IsValid() ? m_startValue.GetNumber() : m_defaultStartValue;
    const int64_t end = m_endValue.IsValid() ? m_endValue.GetNumber() : m_defaultEndValue;
    if (m_time >= m_counterDuration) return end;
    const double share = static_cast<double>(m_time) / m_counterDuration;
    return start + std::llrint((static_cast<double>(end) - static_cast<double>(start)) * share);
}

void IntCounter::ContinueCounter() {
    m_startValue.Clear();
    m_defaultStartValue = m_outputAtEnd;
    ResetCounter();
    StartCounter();
}

void IntCounter::ResetCounter() {
    m_time = 0;
    m_skip = false;
}

Routine IntCounter::Count() {
    int64_t previousOutput = Output();
    while (m_time < m_counterDuration) {
        m_time = std::exchange(m_skip, false) ? m_counterDuration
                                              : std::min(m_time + PageTime::Delta(), m_counterDuration);
        const int64_t output = Output();
        NotifyMidValue(previousOutput, output);
        previousOutput = output;
        co_await NextFrame();
    }
    m_outputAtEnd = Output();
    m_onFinished.Raise();
}

void IntCounter::NotifyMidValue(int64_t previousOutput, int64_t output) {
    if (!m_midValue.IsValid()) return;
    const int64_t middle = m_midValue.GetNumber();
    if (previousOutput <= middle && middle <= output) m_onMidValueReached.Raise();
}

} // namespace Zephrun
