#pragma once

#include "screens/inbox/PrizeReveal.h"
#include "shell/text/CachedNumbers.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

class Mission;
class PlayerStateWriter;

// Shows one mission, and sells its completion. On the prize page it also pays for a completed mission and
// then moves on to the chain's next one. Other pages only need Refresh().
//
// The box sets up the MissionTexts and prices below it. The layout's animator plays the states of the
// sequence, and their clips call the methods of the sequence below.
class MissionBox : public PrizeReveal {
    REFLECTED
public:
    // Reads the mission again. Without `bForce`, the bar climbs towards the progress. Without a mission, the
    // object is deactivated.
    void Refresh(bool bForce);
    Mission* GetMission() const;
    bool IsCompleted() const;

    // --- Skipping ---

    void OnSkipMission();
    void SkipMission(Mission* mission);
    std::string ProductID() const;
    int32_t CostIndex() const { return m_costIndex; }
    void SetCostIndex(int32_t index) { m_costIndex = index; }

    // --- The sequence on the prize page ---

    // Starts the sequence. The page then waits for `Finished`.
    void ScreenActive();
    // Does nothing if the prize is no longer in the inbox, or is the first one, which stays there.
    void ClaimInboxPrize();
    void AwardAnimationComplete();
    // The card shows its back, so the next mission can take its place.
    void SwapAnimationReady();
    void SwapAnimationComplete();

    bool Started = false;
    bool Finished = false;
    std::string MergedString; // describes the claimed prize
    bool Ignore() const { return m_ignore; }
    void SetIgnore(bool ignore) { m_ignore = ignore; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void ReadMission();
    void ShowProgress(float progress);
    void UpdateSkipButton();
    void UpdateMissionText(bool bIgnoreNextMission);
    void PlayAnimation(const std::string& state) const;
    void EndRunOfChain() const;
    Routine CompleteMission();
    static bool CompleteSkip(const Ref<MissionBox>& box, Mission& mission, PlayerStateWriter& writer,
                             const Vendor::VendorContext* context);
    void ShowSkip();

    bool m_IsChainA = true;
    bool m_ReferenceNextMission = false; // shows the chain's next mission instead of the current one
    bool m_refreshInUpdate = false;
    bool m_ignore = false; // the prize page does not wait for this box
    std::string m_flipAnimationName = "mission_prize_swap";
    std::string m_awardAnimationName = "mission_prize_complete";
    std::string m_resetAnimationName = "mission_reset_box";
    float m_preFlipAnimationDelay = 2; // seconds
    float m_progressSpeed = 1;
    PropertyReference m_progressBar; // 0 to 1
    PropertyReference m_progressPercent;
    PropertyReference m_completed;
    EventList m_onCompletedMission;
    EventList m_onClaimed;

    Ref<Mission> m_mission;
    float m_progress = 0; // that the bar shows
    int32_t m_percent = -1;
    double m_myTime = 0; // the real time at which the box was enabled
    float m_myDeltaTime = 0;
    bool m_bWasSkipped = false;
    int32_t m_costIndex = 0;
    CachedStringFormatInt m_progressPercentFormatted{"{0}%"};
};

} // namespace Zephrun
