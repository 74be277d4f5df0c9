#pragma once

#include "core/Platform.h"

namespace platform {
class Toggle;
}

namespace Zephrun {

class ConfirmationButton;

// The content of the pause page. It switches between the settings panel and the run's own panel, which shows
// the event in an event run and the missions otherwise. Every referenced object is optional.
class PauseScreenContent : public Component {
    REFLECTED
public:
    // The page must call this each time it is shown.
    void Enable();

    void SettingsPressed();
    void MissionsPressed() { ShowRunPanel(m_mission, m_missionsButton); }
    void EventsPressed() { ShowRunPanel(m_event, m_eventsButton); }

    void ToggleMusicVolume();
    void ToggleSfxVolume();
    void ReplayTutorial();
    void HidePauseMenu() {}

    bool m_bannerHidden = false;

private:
    void ShowRunPanel(const Ref<Object>& panel, const Ref<Object>& button);
    void RefreshMissions();
    void RefreshSwitches();

    Ref<ConfirmationButton> m_quitConfirmation;
    Ref<Object> m_event;
    Ref<Object> m_mission;
    Ref<Object> m_settings;
    Ref<Object> m_eventsButton;
    Ref<Object> m_missionsButton;
    Ref<Object> m_settingsButton;
    Ref<Object> m_quitButton;
    Ref<platform::Toggle> m_musicToggleOn;
    Ref<platform::Toggle> m_sfxToggleOn;
    bool m_showingEvent = false;
};

} // namespace Zephrun
