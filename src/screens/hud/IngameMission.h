#pragma once

#include "core/Platform.h"

#include <string>

namespace Zephrun {

// The panels that slide in over the track at the start of a run: the current missions, and the premium rings
// that are left today. After them, it opens the display of the next friend's score.
class IngameMission : public Component {
    REFLECTED
public:
    struct MissionPanel {
        REFLECTED_RECORD
        Ref<Object> m_mission; // a panel without an object is skipped
        // The names of two clips of the object's Animator. Either may be empty.
        std::string m_startAnim;
        std::string m_leaveAnim;
    };

    // Starts the sequence, also if an earlier one is still running. It waits for the end of the gameplay
    // tutorial.
    void ShowMissions();
    void HideMissions();
    // The friends' scores no longer open after the panels.
    void Close() { m_closing = true; }

    void ActivateFriendScoreOverlay();
    void ActivateKorrinRingsOverlay();

private:
    void ShowPanels();
    Routine ShowPanelsAfterTutorial();
    Routine ShowMission(MissionPanel mission, MissionPanel nextMission);
    Routine HideMission(MissionPanel mission, MissionPanel nextMission);
    Routine ActivateKorrinRingsOverlayAfter(float seconds);
    Routine OpenFriendScore();
    void OpenFriendScoreAfterLastPanel();

    MissionPanel m_singleMission;
    MissionPanel m_leftMission;  // of chain A
    MissionPanel m_rightMission; // of chain B
    MissionPanel m_korrinRings;
    float m_timeBetweenPanels = 1; // in seconds of game time, like the next one
    float m_timePanelsOnScreen = 3;
    bool m_showKRRRemaining = true;

    bool m_showMissions = false;
    int32_t m_activeMissions = 0; // panels on screen that have a start clip
    bool m_closing = false;
};

} // namespace Zephrun
