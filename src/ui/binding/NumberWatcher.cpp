#include "ui/binding/NumberWatcher.h"

namespace Zephrun {

DESCRIBE(NumberWatcher, Component, m_numberInput, m_onIncrease, m_onDecrease)

void NumberWatcher::OnFrame() {
    const double number = Read();
    const double change = number - std::exchange(m_lastNumber, number);
    if (change > 0) m_onIncrease.Raise();
    if (change < 0) m_onDecrease.Raise();
}

double NumberWatcher::Read() {
    const Value value = m_numberInput.Get();
    const float* fraction = value.As<float>();
    return fraction ? *fraction : static_cast<double>(m_numberInput.GetNumber());
}

} // namespace Zephrun
