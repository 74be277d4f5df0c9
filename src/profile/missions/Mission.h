#pragma once

#include "profile/inbox/InboxManager.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// One goal that the player works on during runs. Its prizes are the Reward components on its object.
// PENDING: Mission, MissionCriteria. Placeholder: nothing creates missions or raises their progress.
class Mission : public Component {
    REFLECTED
public:
    bool IsComplete() const { return m_Complete; }
    bool IsSkipped() const { return m_Skipped; }
    // The target if the mission is complete. May start the count again if the secondary criterion fails.
    int64_t CalculateProgress() { return m_Complete ? m_NumericalTarget : m_progress; }
    // 1 when the target is reached.
    float CalculateProgressFactor() {
        return m_NumericalTarget > 0 ? static_cast<float>(CalculateProgress()) / m_NumericalTarget : 0;
    }
    void SetComplete(bool skipped) {
        m_Complete = true;
        m_Skipped = skipped;
    }
    // Reads the progress of earlier runs, unless the target must be reached in a single run.
    void GetProgressFromPlayerState() {}

    // Localised, with the target filled in.
    const std::string& Description() const { return m_description; }
    std::shared_ptr<Picture> Image() const { return nullptr; }
    const std::string& SkipProductID() const { return m_skipProductID; }
    // The price at which the player skipped the mission.
    void SetSkipCostIndex(int32_t index) { m_skipCostIndex = index; }
    // The inbox item of the last prize that the mission paid.
    const InboxManager::InboxItem& InboxItemRewarded() const { return m_inboxItemRewarded; }

    int32_t m_NumericalTarget = 0;
    std::string m_skipProductID;
    bool m_Complete = false;
    bool m_Skipped = false;
    bool m_IsChainA = true;
    bool m_InOneRun = true; // otherwise the progress adds up over several runs
    int64_t m_progress = 0;
    std::string m_description;

private:
    int32_t m_skipCostIndex = 0;
    InboxManager::InboxItem m_inboxItemRewarded;
};

} // namespace Zephrun
