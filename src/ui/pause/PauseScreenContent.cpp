/*
 * Arranges the pause page by showing and hiding its parts. Enable decides whether the run's panel
 * is the event or the missions and keeps the answer in m_showingEvent, from which SettingsPressed
 * picks the panel to hide and the button that leads back. ShowRunPanel reverses that step. The
 * sound switches are set from GlobalSettings and write back to it.
 */
#include "ui/pause/PauseScreenContent.h"

#include "platform/interface/Toggle.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionBox.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"
#include "store/events/EventsController.h"
#include "ui/dialogs/ConfirmationButton.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(PauseScreenContent, Component, Enable, SettingsPressed, MissionsPressed, EventsPressed,
         ToggleMusicVolume, ToggleSfxVolume, ReplayTutorial, HidePauseMenu, m_quitConfirmation, m_event,
         m_mission, m_settings, m_eventsButton, m_missionsButton, m_settingsButton, m_quitButton,
         m_musicToggleOn, m_sfxToggleOn, m_bannerHidden)

void PauseScreenContent::Enable() {
    m_showingEvent = EventsController::HasEnrolledEvent();
    // Quitting needs a confirmation only with an enrolled event.
    if (m_quitConfirmation) m_quitConfirmation->m_confirmRequired = m_showingEvent;
    RefreshMissions();

    ShowPart(m_event, m_showingEvent);
    ShowPart(m_mission, !m_showingEvent);
    // The page starts on the run's panel even if it was last left on the settings.
    ShowPart(m_settings, false);
    ShowPart(m_eventsButton, false);
    ShowPart(m_missionsButton, false);
    ShowPart(m_settingsButton, true);
    const PauseSystem* pause = PauseSystem::Instance();
    // Without a PauseSystem the quit button is hidden.
    ShowPart(m_quitButton, pause && pause->ShowQuitButton());

    RefreshSwitches();
    MissionManager::Instance()->StoreCompletedMissionProgress(nullptr);
    m_bannerHidden = true;
}

void PauseScreenContent::RefreshMissions() {
    if (!m_mission) return;
    // Inactive boxes are included because Enable refreshes them before it shows their panel.
    for (MissionBox* box : m_mission->GetAllInSubtree<MissionBox>(Object::Include::Inactive))
        box->Refresh(true);
}

void PauseScreenContent::RefreshSwitches() {
    const GlobalSettings* settings = GlobalSettings::Instance();
    if (!settings) return;
    // Any volume above 0 counts as on.
    if (m_musicToggleOn) m_musicToggleOn->SetIsOn(settings->MusicVolume() > 0);
    if (m_sfxToggleOn) m_sfxToggleOn->SetIsOn(settings->SfxVolume() > 0);
}

void PauseScreenContent::SettingsPressed() {
    ShowPart(m_settingsButton, false);
    ShowPart(m_settings, true);
    ShowPart(m_showingEvent ? m_eventsButton : m_missionsButton, true);
    ShowPart(m_showingEvent ? m_event : m_mission, false);
}

// Swaps the pressed button for the settings button, and the settings for the run's panel.
void PauseScreenContent::ShowRunPanel(const Ref<Object>& panel, const Ref<Object>& button) {
    ShowPart(button, false);
    ShowPart(panel, true);
    ShowPart(m_settingsButton, true);
    ShowPart(m_settings, false);
}

void PauseScreenContent::ToggleMusicVolume() {
    GlobalSettings* settings = GlobalSettings::Instance();
    // The switch knows only silence and full volume, so switching off and on again gives 1 even if
    // the volume was 0.4 before.
    if (settings && m_musicToggleOn) settings->ChangeMusicVolume(m_musicToggleOn->isOn() ? 1.0f : 0.0f);
}

void PauseScreenContent::ToggleSfxVolume() {
    GlobalSettings* settings = GlobalSettings::Instance();
    if (settings && m_sfxToggleOn) settings->ChangeSfxVolume(m_sfxToggleOn->isOn() ? 1.0f : 0.0f);
}

void PauseScreenContent::ReplayTutorial() { FTUEManager::ReplayTutorial(); }

} // namespace Zephrun
