#include "presentation/tutorial/OverlayTrigger.h"

#include "content/placeables/PlaceablePool.h"
#include "runner/character/Team.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

DESCRIBE_ENUM(Zephrun::OverlayTrigger::TriggerBehaviour, OpenPage, ClosePage)

namespace Zephrun {

DESCRIBE(OverlayTrigger, Component, m_page, m_behaviour, m_LeftDisabled, m_RightDisabled, m_JumpDisabled,
         m_RollDisabled, m_SetToMiddleLane, m_CompleteBossTutorial, m_completeTutorialForCharacters)

OverlayTrigger* OverlayTrigger::Spawn(const OverlayTrigger& source, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool s_triggerPool("OverlayTrigger");
    auto* trigger = s_triggerPool.Spawn<OverlayTrigger>(pools, parent);
    if (trigger) trigger->CopySettings(source);
    return trigger;
}

void OverlayTrigger::CopySettings(const OverlayTrigger& source) {
    s_class.CopyFields(&source, this);
    m_ftueEvent = Get<FTUEActionTelemetryEvent>();
    if (m_ftueEvent) m_ftueEvent->CopySettings(source.Get<FTUEActionTelemetryEvent>());
}

void OverlayTrigger::Trigger() {
    Character& character = *Team::RunningCharacter();
    if (!character.EnableInput()) return;
    SwitchPage();
    CompleteTutorials();
    if (m_SetToMiddleLane) character.TrackRunner()->ForceMoveToLane(TrackPiece::Lane::Middle);
    FTUEManager::Locks() = {m_LeftDisabled, m_RightDisabled, m_JumpDisabled, m_RollDisabled};
    if (m_ftueEvent) m_ftueEvent->TriggerFTUEActionTelemetryEvent();
}

void OverlayTrigger::SwitchPage() const {
    if (m_page == OverlayPageIdentifier::None) return;
    OverlaySystem& overlays = *OverlaySystem::Instance();
    if (m_behaviour == TriggerBehaviour::ClosePage) return overlays.HidePage(m_page);
    if (overlays.IsOpen(OverlayPageIdentifier::brakka_slam))
        overlays.HidePage(OverlayPageIdentifier::brakka_slam);
    overlays.ShowPage(m_page);
}

void OverlayTrigger::CompleteTutorials() const {
    for (const CharacterDefines::Type character : m_completeTutorialForCharacters) {
        if (character == CharacterDefines::Type::Crocan) FTUEManager::CompleteCrocanTutorial();
        if (character == CharacterDefines::Type::Umbrik) FTUEManager::CompleteUmbrikTutorial();
        if (character == CharacterDefines::Type::Brakka) FTUEManager::CompleteBrakkaTutorial();
    }
    if (m_CompleteBossTutorial) FTUEManager::CompleteBossTutorial();
}

} // namespace Zephrun
