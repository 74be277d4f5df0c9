#include "ui/pause/PauseScreenContent.h"

#include "platform/interface/Toggle.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionBox.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"
#include "store/events/EventsController.h"
#include "ui/dialogs/ConfirmationButton.h"

namespace Zephrun {

DESCRIBE(PauseScreenContent, Component, Enable, SettingsPressed, MissionsPressed, EventsPressed,
         ToggleMusicVolume, ToggleSfxVolume, ReplayTutorial, HidePauseMenu, m_quitConfirmation, m_event,
         m_mission, m_settings, m_eventsButton, m_missionsButton, m_settingsButton, m_quitButton,
         m_musicToggleOn, m_sfxToggleOn, m_bannerHidden)

namespace {

void SetActiveIfPresent(const Ref<Object>& object, bool active) {
    if (object) object->SetActive(active);
}

} // namespace

void PauseScreenContent::Enable() {
    m_showingEvent = EventsController::HasEnrolledEvent();
    if (m_quitConfirmation) m_quitConfirmation->m_confirmRequired = m_showingEvent;
    RefreshMissions();

    SetActiveIfPresent(m_event, m_showingEvent);
    SetActiveIfPresent(m_mission, !m_showingEvent);
    SetActiveIfPresent(m_settings, false);
    SetActiveIfPresent(m_eventsButton, false);
    SetActiveIfPresent(m_missionsButton, false);
    SetActiveIfPresent(m_settingsButton, true);
    const PauseSystem* pause = PauseSystem::Instance();
    SetActiveIfPresent(m_quitButton, pause && pause->ShowQuitButton());

    RefreshSwitches();
    MissionManager::Instance()->StoreCompletedMissionProgress(nullptr);
    m_bannerHidden = true;
}

void PauseScreenContent::RefreshMissions() {
    if (!m_mission) return;
    for (MissionBox* box : m_mission->GetAllInSubtree<MissionBox>(Object::Include::Inactive))
        box->Refresh(true);
}

void PauseScreenContent::RefreshSwitches() {
    const GlobalSettings* settings = GlobalSettings::Instance();
    if (!settings) return;
    if (m_musicToggleOn) m_musicToggleOn->SetIsOn(settings->MusicVolume() > 0);
    if (m_sfxToggleOn) m_sfxToggleOn->SetIsOn(settings->SfxVolume() > 0);
}

void PauseScreenContent::SettingsPressed() {
    SetActiveIfPresent(m_settingsButton, false);
    SetActiveIfPresent(m_settings, true);
    SetActiveIfPresent(m_showingEvent ? m_eventsButton : m_missionsButton, true);
    SetActiveIfPresent(m_showingEvent ? m_event : m_mission, false);
}

void PauseScreenContent::ShowRunPanel(const Ref<Object>& panel, const Ref<Object>& button) {
    SetActiveIfPresent(button, false);
    SetActiveIfPresent(panel, true);
    SetActiveIfPresent(m_settingsButton, true);
    SetActiveIfPresent(m_settings, false);
}

void PauseScreenContent::ToggleMusicVolume() {
    GlobalSettings* settings = GlobalSettings::Instance();
    if (settings && m_musicToggleOn) settings->ChangeMusicVolume(m_musicToggleOn->isOn() ? 1.0f : 0.0f);
}

void PauseScreenContent::ToggleSfxVolume() {
    GlobalSettings* settings = GlobalSettings::Instance();
    if (settings && m_sfxToggleOn) settings->ChangeSfxVolume(m_sfxToggleOn->isOn() ? 1.0f : 0.0f);
}

void PauseScreenContent::ReplayTutorial() { FTUEManager::ReplayTutorial(); }

} // namespace Zephrun
