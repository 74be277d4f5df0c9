/*
 * Eases the displayed number from m_from to m_to over m_duration, with OnFrame advancing the time
 * and Calculate deriving the number on each read.
 */
#include "ui/binding/RollingNumber.h"

#include "ui/pages/PageTime.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(RollingNumber, ValueConverter<int64_t>, Output, m_numberInput, m_duration)

int64_t RollingNumber::Calculate() {
    // This also keeps a duration of 0 out of the division below. Halfway from 0 to 100, rest is
    // 0.5 and the result is 100 - 25 = 75.
    if (m_time >= m_duration) return m_to;
    const double rest = 1 - m_time / m_duration; // squared, so that it slows down towards the end
    return m_to - std::llrint((static_cast<double>(m_to) - static_cast<double>(m_from)) * rest * rest);
}

void RollingNumber::OnFrame() {
    if (const int64_t number = m_numberInput.GetNumber(); number != m_to) {
        // The new count starts at the number now shown, so Calculate must run before m_to and
        // m_time change.
        m_from = Calculate();
        m_to = number;
        m_time = 0;
    }
    m_time = std::min(m_time + PageTime::Delta(), m_duration);
}

} // namespace Zephrun
