#pragma once

#include "platform/objects/EventList.h"
#include "shell/CharacterDefines.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Shows how far one character of the team is from the next distance prize, and counts up the last run's
// distance. This is only an animation: DistancePrizeManager has already paid the prizes.
class DistanceBarHandler : public Component {
    REFLECTED
public:
    void InitBar();
    void StartCounter();

    bool HasCharacter() const { return SlotCharacter() != CharacterDefines::Type::None; }
    bool IsCounting() const { return m_isCounting; }
    bool PastLastThresold() const { return m_nextDistanceThreshold == 0; }

protected:
    void OnEnable() override { InitBar(); }
    void OnFrame() override;

private:
    CharacterDefines::Type SlotCharacter() const;
    bool WasInRun() const;
    // Sets the span from the last threshold to the next one.
    void CalcBarTarget();
    void UpdateProgressBar();

    int32_t m_slot = 0;
    float m_counterDuration = 1;     // seconds from one threshold to the next
    PropertyReference m_progressBar; // required
    PropertyReference m_progressTarget;
    PropertyReference m_progressValue;
    PropertyReference m_nextPrize; // set to true while there is a value
    EventList m_onPrizeReached;
    EventList m_onFinished;

    // All distances are in metres.
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    float m_currentDistance = 0;
    int32_t m_targetDistance = 0;
    int32_t m_barStartFrom = 0;
    int32_t m_nextDistanceThreshold = 0; // 0 past the last prize
    float m_progressIncrement = 0;       // per second
    bool m_isCounting = false;
};

} // namespace Zephrun
