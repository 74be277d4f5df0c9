#include "presentation/tutorial/FTUESequence.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUESequenceStep.h"

namespace Zephrun {

DESCRIBE(FTUESequence, Component, m_activePhase, m_PhasesInactiveOn, m_autoCompletePhase, m_onSequenceStart,
         m_onSequenceComplete, m_onSequenceWaiting, m_steps, StartSequence, Complete, Event_OnPhaseStart,
         Event_OnPhaseComplete)

void FTUESequence::OnEnable() {
    Component::OnEnable();
    PQEventDispatch::RegisterInterest(EventNames::OnPhaseStart, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPhaseComplete, this);
    if (CanStart())
        StartSequence();
    else if (!FTUEManager::IsPhaseComplete(m_activePhase))
        m_onSequenceWaiting.Raise();
}

void FTUESequence::OnDestroy() {
    Component::OnDestroy();
    PQEventDispatch::UnregisterAllInterests(this);
}

bool FTUESequence::CanStart() const {
    return FTUEManager::IsPhaseActive(m_activePhase) && !FTUEManager::IsAnyPhaseActive(m_PhasesInactiveOn);
}

void FTUESequence::StartSequence() {
    m_currentStepIndex = 0;
    m_stepActive = false;
    m_seqenceActive = true;
    m_onSequenceStart.Raise();
    StartCurrentStep();
}

void FTUESequence::StartCurrentStep() {
    if (m_currentStepIndex >= std::ssize(m_steps) || !m_steps[m_currentStepIndex]) return;
    m_stepActive = true;
    m_steps[m_currentStepIndex]->StartStep();
}

void FTUESequence::OnFrame() {
    if (!m_seqenceActive || m_currentStepIndex >= std::ssize(m_steps)) return;
    if (!m_stepActive) return StartCurrentStep();
    const FTUESequenceStep* step = m_steps[m_currentStepIndex].Get();
    if (step && !step->IsComplete()) return;
    m_stepActive = false;
    if (++m_currentStepIndex == std::ssize(m_steps)) CompleteSequence();
}

void FTUESequence::Complete() {
    if (m_seqenceActive) CompleteSequence();
}

void FTUESequence::CompleteSequence() {
    m_seqenceActive = false;
    m_onSequenceComplete.Raise();
    if (m_autoCompletePhase) FTUEManager::CompletePhase(m_activePhase, false);
}

void FTUESequence::Event_OnPhaseStart() {
    if (!m_seqenceActive && CanStart()) StartSequence();
}

// The phase may also end without the sequence, for example when the player buys a character elsewhere.
void FTUESequence::Event_OnPhaseComplete() {
    if (!m_seqenceActive || FTUEManager::IsPhaseActive(m_activePhase) ||
        FTUEManager::IsAnyPhaseActive(m_PhasesInactiveOn))
        return;
    m_onSequenceComplete.Raise();
    m_seqenceActive = m_stepActive = false;
}

} // namespace Zephrun
