#pragma once

#include "ui/pages/OverlayPage.h"

namespace Zephrun {

class CharacterSpecificContent;
class PlayerStateWriter;

// The overlay "ingame_switch", on which the player chooses in a tunnel who runs next. It closes at the end of
// the swap's transition, or with the run.
class CharacterSwitchPage : public OverlayPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;
    void HideComplete() override;

    // `lane` is a slot of TeamSwapInformation, so 0 means the partner in a team of two. An empty lane is
    // ignored.
    void SelectCharacterInLane(int32_t lane);

    // The time until the page chooses by itself.
    float TimeLeftFraction() const { return SecondsLeft() / m_autoSelectTime; }
    int32_t WholeSecondsLeft() const;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    Routine CloseWithTransition();
    Routine AutoSelect();
    Routine RequestFreezeFrame();
    static std::optional<int32_t> LaneForKey();
    float SecondsLeft() const { return std::max(m_autoSelectTime - m_timeOpen, 0.0f); }

    EventList m_onCharacterSelected;
    EventList m_on2SlotSelection;
    EventList m_on3SlotSelection;
    EventList m_onFTUESelectionTimeOut;
    EventList m_on2SlotSelectionTimeOut;
    EventList m_on3SlotSelectionTimeOut;
    // Raised some time after the choice. It must call StartLoadingNextZone, or the swap never ends.
    EventList m_onFreezeFrame;
    EventList m_onRunContinues; // raised once the page is hidden, unless the run has ended

    float m_autoSelectTime = 10; // seconds
    // In game time, like the swap, which ignores a freeze frame in the first 0.1 s of the page.
    float m_freezeFrameDelay = 0.3f;
    // These show the chosen character.
    std::vector<Ref<CharacterSpecificContent>> m_freezeFrameCharacterContent;

    bool m_selectionMade = false;
    bool m_hasRunEnded = false;
    float m_timeOpen = 0;
};

} // namespace Zephrun
