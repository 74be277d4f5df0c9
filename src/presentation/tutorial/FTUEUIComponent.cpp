#include "presentation/tutorial/FTUEUIComponent.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "runner/character/CharacterLoader.h"

namespace Zephrun {

DESCRIBE(FTUEUIComponent, Component, m_PhasesActiveOn, m_requiredCharacter,
         m_ActiveIfReplayingGameplayTutorial, m_onActivate, m_onDeactivate, m_onWaiting, UpdateActivation,
         ShouldBeActive, ShouldBeWaiting, HasBegun, ResetAndRevaluate, Event_OnPhaseStart,
         Event_OnPhaseComplete, Event_PlayerStateLoadComplete)

void FTUEUIComponent::OnCreate() {
    Component::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnPhaseStart, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPhaseComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Lowest);
}

void FTUEUIComponent::OnEnable() {
    Component::OnEnable();
    UpdateActivation();
}

void FTUEUIComponent::OnDestroy() {
    Component::OnDestroy();
    PQEventDispatch::UnregisterAllInterests(this);
}

bool FTUEUIComponent::IsPartOfPhase() const {
    return PlayerState::Instance() && FTUEManager::IsAnyPhaseActive(m_PhasesActiveOn);
}

bool FTUEUIComponent::IsWaiting() const {
    return PlayerState::Instance() && !FTUEManager::IsAnyPhaseActive(m_PhasesActiveOn) &&
           !FTUEManager::IsAnyPhaseComplete(m_PhasesActiveOn);
}

bool FTUEUIComponent::ShouldBeActive() const {
    if (m_ActiveIfReplayingGameplayTutorial && FTUEManager::GetIsReplayingTutorial()) return true;
    constexpr int middleSlot = 1;
    return IsPartOfPhase() && (m_requiredCharacter == CharacterDefines::Type::None ||
                               m_requiredCharacter == CharacterLoader::PendingCharacter(middleSlot));
}

void FTUEUIComponent::UpdateActivation() {
    if (ShouldBeActive() == m_active) {
        if (IsWaiting()) m_onWaiting.Raise();
        return;
    }
    m_active = !m_active;
    (m_active ? m_onActivate : m_onDeactivate).Raise();
}

void FTUEUIComponent::ResetAndRevaluate() {
    m_active = false;
    UpdateActivation();
}

void FTUEUIComponent::Event_OnPhaseStart() {
    if (!m_active && ShouldBeActive()) UpdateActivation();
}

void FTUEUIComponent::Event_OnPhaseComplete() {
    if (m_active && !ShouldBeActive()) UpdateActivation();
}

} // namespace Zephrun
