#include "presentation/tutorial/FTUESequenceStep.h"

namespace Zephrun {

DESCRIBE(FTUESequenceStep, Component, m_onStart, m_onComplete, Complete, Reset)

void FTUESequenceStep::StartStep() {
    m_isComplete = false;
    m_active = true;
    m_onStart.Raise();
}

void FTUESequenceStep::Complete() {
    if (!m_active) return;
    m_isComplete = true;
    m_active = false;
    m_onComplete.Raise();
}

} // namespace Zephrun
