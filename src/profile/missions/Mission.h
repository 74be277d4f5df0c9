#pragma once

#include "content/placeables/PowerUp.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/inbox/InboxManager.h"
#include "profile/missions/MissionCriteria.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class FTUEActionTelemetryEvent;
class Reward;

// One goal that the player works on during runs. Its prizes are the Reward components on its object, which is
// active only in a run that counts towards the mission.
class Mission : public Component {
    REFLECTED
public:
    enum class SecondaryCriteriaFunction : int32_t {
        NoSecondaryCriteria = 0,
        MustBeEqualToSecondaryCriteria = 1,
        MustBeAtLeastSecondaryCriteria = 2,
    };

    // --- The goal ---

    MissionCriteria::CriteriaType PrimaryCriteria() const { return m_primaryCriteria; }
    // The count starts again as long as this criterion's value does not match the target.
    MissionCriteria::CriteriaType SecondaryCriteria() const { return m_secondaryCriteria; }
    SecondaryCriteriaFunction SecondaryFunction() const { return m_secondaryFunction; }
    int32_t SecondaryTarget() const { return m_secondaryTarget; }
    LanguageStringIdentifier DescriptionId() const { return m_descriptionId; }
    // Localised, with the targets filled in.
    const std::string& Description() const;
    // The mission's own picture, or else that of its criterion.
    std::shared_ptr<Picture> Image() const;
    const std::string& SkipProductID() const { return m_skipProductID; }

    // --- Progress ---

    bool Complete() const { return m_Complete; }
    bool IsComplete() const { return m_Complete; }
    bool IsSkipped() const { return m_Skipped; }
    // What earlier runs, or earlier turns of the required character, have contributed.
    int64_t Progress() const { return m_progress; }
    // The target if the mission is complete. May start the count again if the secondary criterion fails.
    int64_t CalculateProgress();
    // The same, but leaves the count as it is.
    int64_t PeekProgress();
    // 1 when the target is reached.
    float CalculateProgressFactor();
    bool HasValidCharacter() const {
        return m_RequiredCharacter == CharacterDefines::Type::None ||
               m_RequiredCharacter == m_currentCharacterType;
    }
    // The stage of the run in which the mission was completed, from 1.
    int32_t GetRunStageIdx() const { return m_runStageIdx; }
    // Reads the progress of earlier runs, unless the target must be reached in a single run.
    void GetProgressFromPlayerState();
    // Writes the progress to the chain's field of the profile, and counts the run that has ended.
    void StoreProgress(PlayerStateWriter& writer);
    void PowerUpConsumed(PowerUp::Type type);

    // --- The mission's course ---

    void StartMission();
    // Returns true if the mission reaches its target now. The caller ends the run if the mission asks for
    // that.
    bool CompleteIfReached();
    void EndRun();
    void SetComplete(bool skipped);
    // Puts the prizes into the inbox. A tutorial mission also completes its phase of the tutorial.
    void Award(PlayerStateWriter& writer);
    void AwardReward(PlayerStateWriter& writer);
    void Reset();

    // The price at which the player skipped the mission.
    int32_t SkipCostIndex() const { return m_skipCostIndex; }
    void SetSkipCostIndex(int32_t index) { m_skipCostIndex = index; }
    // The inbox items of the prizes that the mission paid last.
    const std::vector<InboxManager::InboxItem>& InboxItemsRewarded() const { return m_inboxItemsRewarded; }

    CharacterDefines::Type m_RequiredCharacter = CharacterDefines::Type::None;
    int32_t m_NumericalTarget = 0;
    int32_t m_ID = 0; // the position in the chain
    bool m_IsChainA = true;
    bool m_IsFTUEMission = false;
    PowerUp::Type m_PowerUpType{}; // for PowerUpConsumed()
    bool m_AnyType = false;
    std::string m_skipProductID;
    bool m_Complete = false;
    bool m_Skipped = false;
    bool m_InOneRun = true; // otherwise the progress adds up over several runs
    int64_t m_progress = 0;
    mutable std::string m_description; // empty until Description() is called

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_TeamSwapCharacterSelected();

    void GatherRewards();

    bool m_endRunOnCompletion = false;
    FTUEManager::Phase m_completeFTUEPhaseOnCompletion = FTUEManager::Phase::FTUE_Start;
    Ref<FTUEActionTelemetryEvent> m_OnComplete;
    Ref<FTUEActionTelemetryEvent> m_OnAward;
    MissionCriteria::CriteriaType m_primaryCriteria{};
    MissionCriteria::CriteriaType m_secondaryCriteria{};
    SecondaryCriteriaFunction m_secondaryFunction{};
    int32_t m_secondaryTarget = 0;
    LanguageStringIdentifier m_descriptionId{};
    std::shared_ptr<Picture> m_image;

    bool m_everActivated = false; // since the game was started
    std::vector<Ref<Reward>> m_rewards;
    std::vector<InboxManager::InboxItem> m_inboxItemsRewarded;
    int32_t m_runStageIdx = 0;
    int32_t m_skipCostIndex = 0;
    int64_t m_primaryProgressAtStart = 0;
    int64_t m_secondaryProgress = 0;
    int64_t m_secondaryProgressAtStart = 0;
    CharacterDefines::Type m_currentCharacterType = CharacterDefines::Type::None;
    std::optional<MissionCriteria> m_trackingPrimaryCriteria; // copies, because the registry can be edited
    std::optional<MissionCriteria> m_trackingSecondaryCriteria;
};

} // namespace Zephrun
