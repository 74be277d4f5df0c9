#pragma once

#include "platform/objects/EventList.h"
#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

class FTUESequenceStep;

// Guides the player through the steps of a phase on one page, while that phase is active. The sequence starts
// again whenever its page is shown.
class FTUESequence : public Component {
    REFLECTED
public:
    void StartSequence();
    // Ends the sequence without its remaining steps.
    void Complete();

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_OnPhaseStart();
    void Event_OnPhaseComplete();
    bool CanStart() const;
    void StartCurrentStep();
    void CompleteSequence();

    FTUEManager::Phase m_activePhase = FTUEManager::Phase::FTUE_Start;
    FTUEManager::Phase m_PhasesInactiveOn{}; // the sequence waits while any of these is active
    bool m_autoCompletePhase = false;        // the end of the sequence also completes the phase
    EventList m_onSequenceStart;
    EventList m_onSequenceComplete;
    EventList m_onSequenceWaiting; // shown before the phase has begun
    std::vector<Ref<FTUESequenceStep>> m_steps;
    int32_t m_currentStepIndex = 0;
    bool m_stepActive = false;
    bool m_seqenceActive = false;
};

} // namespace Zephrun
