#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/ladder/ProgressLadderMasterColours.h"
#include "runner/character/TeamSwapCharacterInformation.h"

namespace Zephrun {

struct ProgressLadderItem;
struct UnlockableFeature;

// Converts experience points into levels and pays the levels' rewards. Levels count from 0. The static
// queries treat a missing manager like a ladder without levels. PENDING: ProgressLadderManager. Placeholder:
// there is one endless level without rewards.
class ProgressLadderManager : public MonoSingleton<ProgressLadderManager> {
    REFLECTED
public:
    enum class RewardType : int32_t {
        None = 0,
        MultiplierUpgrade = 1,
        PrizeBox = 2,
        Feature = 3,
        CharacterAvailability = 4,
    };

    // The XP for each evolution of a character.
    static constexpr int32_t m_characterFirstEvolveXP = 1000;
    static constexpr int32_t m_characterSecondEvolveXP = 2000;
    static constexpr int32_t m_characterFinalEvolveXP = 4000;

    // --- Levels ---

    // The XP at which the last level starts. A player cannot have more.
    static int32_t GetMaxXP() { return std::numeric_limits<int32_t>::max(); }
    static int32_t GetMaxXpLevel() { return 0; }
    static int32_t GetLevelForXp(int32_t /*xp*/) { return 0; }
    // Returns the XP at which the level ends.
    static int32_t GetXpForLevel(int32_t /*level*/) { return GetMaxXP(); }
    static float GetGlobalMultiplierForLevel(int32_t /*level*/) { return 1; }
    const std::vector<ProgressLadderItem>& ProgressLadderItemList() const { return m_progressLadderItemList; }
    ProgressLadderMasterColours* GetMasterColours() const { return m_masterColours.Get(); }

    // --- Rewards, which the ladder's page pays when its animation reaches a level ---

    // Pays the rewards of the new level and queues the dialogs that announce them.
    void ProgressLevelAchieved(int32_t /*lastProgressAmountAnimated*/, int32_t /*previousLevel*/,
                               int32_t /*newLevel*/) {}
    // Stores how much XP the ladder has shown.
    void UpdateLastProgressSeen(int32_t /*lastXpAnimated*/) {}
    void UpdatePrizeBoxImages() {}

private:
    std::vector<ProgressLadderItem> m_progressLadderItemList;
    Ref<ProgressLadderMasterColours> m_masterColours;
};

// A reward of a level.
struct ProgressLadderReward {
    REFLECTED_RECORD
    std::string m_name = "RewardItem";
    ProgressLadderManager::RewardType m_rewardType{};
    std::string m_rewardIdentifier; // a product, a feature's name or a character's name
    float m_rewardQuantity = 1;     // the score multiplier, or the number of prize boxes
    std::shared_ptr<Picture> m_rewardImage;
    std::string m_text;
    Ref<TeamSwapCharacterInformation> m_characterInfo; // only for a character
    const UnlockableFeature* m_featureInfo = nullptr;  // only for a feature
    bool m_disabledByMigration = false;                // already paid under the rules of an older version
};

// A level of the ladder.
struct ProgressLadderItem {
    REFLECTED_RECORD
    int32_t m_xpThreshold = 0; // from the start of the previous level to the start of this one
    int32_t m_levelXpMin = 0;
    int32_t m_levelXpMax = 0; // where the next level starts
    float m_levelMultiplier = 1;
    std::vector<ProgressLadderReward> m_levelRewardList;
};

} // namespace Zephrun
