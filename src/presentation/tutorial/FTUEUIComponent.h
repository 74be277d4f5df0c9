#pragma once

#include "platform/objects/EventList.h"
#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

// Switches a part of a page on and off with the phases of the tutorial:
//
//     <FTUEUIComponent m_PhasesActiveOn="FTUE_Start" m_onActivate="hand.SetActive(true)"
//                      m_onDeactivate="hand.SetActive(false)"/>
class FTUEUIComponent : public Component {
    REFLECTED
public:
    // Call this after something has changed that is not a phase, such as the team.
    void UpdateActivation();
    bool ShouldBeActive() const;
    bool ShouldBeWaiting() const { return IsWaiting(); }
    bool IsPartOfPhase() const;
    // True before the first of the phases has begun.
    bool IsWaiting() const;
    bool HasBegun() const { return !IsWaiting(); }
    void ResetAndRevaluate();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    void Event_OnPhaseStart();
    void Event_OnPhaseComplete();
    void Event_PlayerStateLoadComplete(const PlayerState& /*state*/) { ResetAndRevaluate(); }

    FTUEManager::Phase m_PhasesActiveOn{};                                     // any of these
    CharacterDefines::Type m_requiredCharacter = CharacterDefines::Type::None; // in the middle slot
    bool m_ActiveIfReplayingGameplayTutorial = false;
    EventList m_onActivate;
    EventList m_onDeactivate;
    EventList m_onWaiting;
    bool m_active = false;
};

} // namespace Zephrun
