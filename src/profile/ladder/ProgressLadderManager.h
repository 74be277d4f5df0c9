#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/ladder/ProgressLadderMasterColours.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "ui/dialogs/LevelUpInterstitialDialog.h"

#include <optional>
#include <span>

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;
struct ProgressLadderItem;
struct ProgressLadderReward;
struct UnlockableFeature;

// Converts experience points into levels and pays the levels' rewards. Levels count from 0, and the last one
// only marks the ladder's end: it spans no XP. The static queries treat a missing manager like a ladder
// without levels.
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
    using DisplayInfo = LevelUpInterstitialDialog::IntersititialRewardDisplayInfo;

    // --- Levels ---

    // The XP at which the last level starts. A player cannot have more.
    static int32_t GetMaxXP() { return NotNull() ? Instance()->m_xpTotal : 0; }
    static int32_t GetMaxXpLevel();
    // True once the player has seen the end of the ladder. More XP has no effect, so pages do not show it as
    // a reward.
    static bool IsAtEnd();
    // XP that no level covers belongs to the last level.
    static int32_t GetLevelForXp(int32_t xp);
    // Returns the level that the player sees. It counts from 1, and the end of the ladder is no level of its
    // own.
    static int32_t GetShownLevelForXp(int32_t xp);
    // Returns the XP at which the level ends.
    static int32_t GetXpForLevel(int32_t level);
    static int32_t GetStartOfLevel(int32_t level) { return level > 0 ? GetXpForLevel(level - 1) : 0; }
    static float GetGlobalMultiplierForLevel(int32_t level);

    // The XP for each evolution of a character.
    static int32_t CharacterFirstEvolveXP() { return NotNull() ? Instance()->m_characterFirstEvolveXP : 0; }
    static int32_t CharacterSecondEvolveXP() { return NotNull() ? Instance()->m_characterSecondEvolveXP : 0; }
    static int32_t CharacterFinalEvolveXP() { return NotNull() ? Instance()->m_characterFinalEvolveXP : 0; }

    const std::vector<ProgressLadderItem>& ProgressLadderItemList() const { return m_progressLadderItemList; }
    // Returns null without a manager.
    static ProgressLadderMasterColours* GetMasterColours() {
        return NotNull() ? Instance()->m_masterColours.Get() : nullptr;
    }

    // --- Rewards, which the ladder's page pays when its animation reaches a level ---

    // Pays the rewards of the new level and queues the dialogs that announce them. Each level is paid once.
    // A profile that was loaded during the animation may lack some of the shown levels. It is also paid the
    // levels that it has skipped, but none that it has not reached.
    void ProgressLevelAchieved(int32_t lastProgressAmountAnimated, int32_t previousLevel, int32_t newLevel);
    // Stores how much XP the ladder has shown. Ignored if that would skip or repeat the rewards of a level.
    void UpdateLastProgressSeen(int32_t lastXpAnimated);
    // Updates the pictures and names of the prize boxes. They depend on what the player owns, and the store's
    // catalogue is empty when the profile is loaded.
    void UpdatePrizeBoxImages();

    // --- The rewards that wait to be announced by the dialog "level_up_interstitial" ---

    // Queues a dialog for each reward. Those after a new multiplier wait until its page, "multiplierup", has
    // closed and calls this again.
    void ShowRewardInterstitials();
    // Removes and returns the next reward. Multipliers and prize boxes come before features and characters.
    std::optional<DisplayInfo> DeQueueInterstitialInfo();
    void AddInterstitialListDebug(DisplayInfo entry) { interstitialList.push_back(std::move(entry)); }

protected:
    void OnCreate() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& state, int32_t newVersion);

    static std::span<const ProgressLadderItem> Levels();
    void CalculateLevels();
    void DisableRewardsPaidBefore(const PlayerState& state);
    void InsertCharacters(int32_t playerLevel);
    void InsertFeatures(int32_t playerLevel);

    void PayLevel(PlayerStateWriter& writer, int32_t previousLevel, int32_t level);
    void RewardItem(PlayerStateWriter& writer, const ProgressLadderReward& reward, int32_t level);
    void QueuePrize(const ProgressLadderReward& reward, int32_t level);
    // Removes and returns the queued entry of this type and level.
    std::optional<DisplayInfo> TakeQueued(LevelUpInterstitialDialog::InterstitialRewardType type,
                                          int32_t level);

    std::vector<ProgressLadderItem> m_progressLadderItemList;
    Ref<ProgressLadderMasterColours> m_masterColours;
    int32_t m_characterFirstEvolveXP = 1000;
    int32_t m_characterSecondEvolveXP = 2000;
    int32_t m_characterFinalEvolveXP = 4000;
    int32_t m_xpTotal = 0;
    std::vector<DisplayInfo> interstitialList;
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
    // The part of the level that lies below this XP, from 0 to 1. The end of the ladder has no other parts.
    float GetShareBelow(float xp) const;

    REFLECTED_RECORD
    int32_t m_xpThreshold = 0; // from the start of the previous level to the start of this one
    int32_t m_levelXpMin = 0;
    int32_t m_levelXpMax = 0; // where the next level starts
    float m_levelMultiplier = 1;
    // Rewards for characters and features are added whenever a profile is loaded.
    std::vector<ProgressLadderReward> m_levelRewardList;

    // The kind of reward that the level is known for. Multipliers do not count.
    ProgressLadderManager::RewardType GetHighestPriorityReward() const;
};

} // namespace Zephrun
