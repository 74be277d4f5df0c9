#pragma once

#include "core/systems/MonoSingleton.h"

namespace platform {
class Text;
}

namespace Zephrun {

class Mission;

// The bar of the HUD that slides in for a few seconds when a mission or a live event is completed.
class InfoBar : public MonoSingleton<InfoBar> {
    REFLECTED
public:
    // One animated part of the bar.
    struct TransitionAnimation {
        REFLECTED_RECORD
        Ref<Object> m_object;
        // The names of two states of the object's Animator. Either may be empty.
        std::string m_infoBarOnAnim;
        std::string m_infoBarOffAnim;
        bool m_showAtStartOfRun = false;
    };

    // If the bar is already shown, it stays for the full time again. In a tunnel, it waits until the team
    // swap is over, which hides the HUD.
    void ShowMissionInfoBar(const std::string& name);
    void HideMissionInfoBar();
    // Puts every part into its initial state. The HUD calls it each time it appears.
    void ShowAtStartOfRun();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_ShowMissionCompleted(Mission& mission);
    void Event_ShowEventCompleted(const std::string& headerText, const std::string& displayText);
    void Event_StartBankRings() { m_isSwapAhead = true; }

    float m_infoBarDisplayTime = 5; // seconds of game time
    Ref<Text> m_missionNameText;
    std::vector<TransitionAnimation> m_animList;
    float m_timer = 0;          // seconds left; 0 while the bar is hidden
    bool m_isSwapAhead = false; // until the HUD returns
    std::string m_waitingName;
};

} // namespace Zephrun
