/*
 * Turns the configured XP thresholds into levels with absolute XP ranges and fits the levels'
 * rewards to the loaded profile. CalculateLevels() fills the ranges, the multipliers and m_xpTotal
 * at creation, and the static queries read them through Levels(). A profile load then rebuilds the
 * character and feature rewards and marks those that count as paid. It compares the level starts
 * with the profile's first ladder XP, which a migration may have written, so the ranges must exist
 * first.
 */
#include "profile/ladder/ProgressLadderManager.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/prizes/PrizeManager.h"
#include "runner/character/CharacterInformationController.h"
#include "screens/ladder/XPProgressManager.h"
#include "shell/text/PQLanguage.h"

DESCRIBE_ENUM(Zephrun::ProgressLadderManager::RewardType, None, MultiplierUpgrade, PrizeBox, Feature,
              CharacterAvailability)

namespace Zephrun {

DESCRIBE_RECORD(ProgressLadderReward, m_name, m_rewardType, m_rewardIdentifier, m_rewardQuantity,
                m_rewardImage, m_text)
DESCRIBE_RECORD(ProgressLadderItem, m_xpThreshold, m_levelRewardList)
DESCRIBE(ProgressLadderManager, MonoSingleton<ProgressLadderManager>, m_progressLadderItemList,
         m_masterColours, m_characterFirstEvolveXP, m_characterSecondEvolveXP, m_characterFinalEvolveXP,
         Event_PlayerStateLoadComplete, Event_PlayerStateMigrated)

namespace {

using RewardType = ProgressLadderManager::RewardType;

bool HasReward(const ProgressLadderItem& level, RewardType type) {
    return std::ranges::find(level.m_levelRewardList, type, &ProgressLadderReward::m_rewardType) !=
           level.m_levelRewardList.end();
}

// Puts the reward in front, so the last one inserted leads the list. References into the list
// become invalid.
void InsertReward(ProgressLadderItem& level, ProgressLadderReward reward) {
    level.m_levelRewardList.insert(level.m_levelRewardList.begin(), std::move(reward));
}

} // namespace

void ProgressLadderManager::OnCreate() {
    MonoSingleton::OnCreate();
    CalculateLevels();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::High);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateMigrated, this);
}

// --- Levels ---

float ProgressLadderItem::GetShareBelow(float xp) const {
    const auto start = static_cast<float>(m_levelXpMin);
    const float span = static_cast<float>(m_levelXpMax) - start;
    // The ladder's end has no span, so it gives 0 or 1 instead of dividing by zero. In a level
    // from 100 to 300, 150 XP gives 50 / 200 = 0.25.
    return span > 0 ? std::clamp((xp - start) / span, 0.0f, 1.0f) : static_cast<float>(xp >= start);
}

// Thresholds are distances, so their running sum gives the starts: 0, 100 and 200 become levels
// from 0 to 100, 100 to 300 and 300 to 300, with m_xpTotal at 300. The sum continues from the
// current m_xpTotal, so a second call would shift the levels upwards.
void ProgressLadderManager::CalculateLevels() {
    float multiplier = 1;
    ProgressLadderItem* previous = nullptr;
    for (ProgressLadderItem& level : m_progressLadderItemList) {
        m_xpTotal += level.m_xpThreshold;
        level.m_levelXpMin = level.m_levelXpMax = m_xpTotal;
        if (previous) previous->m_levelXpMax = m_xpTotal;
        previous = &level;

        // The multiplier carries over to levels without an upgrade: with 2 on level 1 and 3 on
        // level 4, levels 2 and 3 also have 2.
        for (const ProgressLadderReward& reward : level.m_levelRewardList) {
            if (reward.m_rewardType == RewardType::MultiplierUpgrade) multiplier = reward.m_rewardQuantity;
        }
        level.m_levelMultiplier = multiplier;
    }
}

std::span<const ProgressLadderItem> ProgressLadderManager::Levels() {
    if (IsNull()) return {};
    return Instance()->m_progressLadderItemList;
}

int32_t ProgressLadderManager::GetMaxXpLevel() {
    return std::max(static_cast<int32_t>(Levels().size()) - 1, 0);
}

bool ProgressLadderManager::IsAtEnd() {
    const PlayerState* profile = PlayerState::Instance();
    // Without the test for a positive maximum, an empty ladder would count as finished, since 0 >=
    // 0.
    return profile && GetMaxXP() > 0 && profile->ProgressLadderAnimatedXPAmount >= GetMaxXP();
}

int32_t ProgressLadderManager::GetLevelForXp(int32_t xp) {
    const auto levels = Levels();
    const auto found = std::ranges::find_if(levels, [xp](const ProgressLadderItem& level) {
        // The end is exclusive, so XP on a boundary belongs to the higher level. The last level
        // can't match, because its range is empty; the fallback below returns it.
        return level.m_levelXpMin <= xp && xp < level.m_levelXpMax;
    });
    return found == levels.end() ? GetMaxXpLevel() : static_cast<int32_t>(found - levels.begin());
}

int32_t ProgressLadderManager::GetShownLevelForXp(int32_t xp) {
    // With three levels the highest index is 2: level 0 shows as 1, and the end shows as min(3, 2)
    // = 2. An empty ladder shows 1.
    return std::min(GetLevelForXp(xp) + 1, std::max(GetMaxXpLevel(), 1));
}

int32_t ProgressLadderManager::GetXpForLevel(int32_t level) {
    const auto levels = Levels();
    if (levels.empty()) return 0;
    return levels[static_cast<size_t>(std::clamp(level, 0, GetMaxXpLevel()))].m_levelXpMax;
}

float ProgressLadderManager::GetGlobalMultiplierForLevel(int32_t level) {
    const auto levels = Levels();
    // Level 0 and levels outside the ladder give the neutral 1, whatever rewards they hold.
    return level > 0 && level < std::ssize(levels) ? levels[static_cast<size_t>(level)].m_levelMultiplier : 1;
}

RewardType ProgressLadderItem::GetHighestPriorityReward() const {
    for (const RewardType type :
         {RewardType::Feature, RewardType::CharacterAvailability, RewardType::PrizeBox}) {
        if (HasReward(*this, type)) return type;
    }
    return RewardType::None;
}

// --- Adapting the rewards to a loaded profile ---

void ProgressLadderManager::Event_PlayerStateLoadComplete(const PlayerState& state) {
    for (ProgressLadderItem& level : m_progressLadderItemList) {
        // Both kinds are inserted again below, so a second load would otherwise list the features
        // twice.
        std::erase_if(level.m_levelRewardList, [](const ProgressLadderReward& reward) {
            return reward.m_rewardType == RewardType::Feature ||
                   reward.m_rewardType == RewardType::CharacterAvailability;
        });
    }
    // Runs before the insertions, so new characters and features keep m_disabledByMigration at
    // false.
    DisableRewardsPaidBefore(state);
    for (ProgressLadderItem& level : m_progressLadderItemList) {
        for (ProgressLadderReward& reward : level.m_levelRewardList) {
            if (reward.m_rewardType != RewardType::MultiplierUpgrade) continue;
            reward.m_text = XPProgressManager::LevelMultiplierAsMultiplierString(reward.m_rewardQuantity);
            reward.m_rewardImage = nullptr;
        }
    }
    UpdatePrizeBoxImages();
    const int32_t playerLevel = state.GetXPLevel();
    // Characters go in before features, so a feature ends up ahead of a character on the same
    // level.
    InsertCharacters(playerLevel);
    InsertFeatures(playerLevel);
}

// Versions before the ladder paid for XP in another way.
void ProgressLadderManager::DisableRewardsPaidBefore(const PlayerState& state) {
    for (ProgressLadderItem& level : m_progressLadderItemList) {
        // A level that starts exactly at the first amount stays payable: with starts of 0, 100 and
        // 300 and a first amount of 100, only level 0 is disabled. Likewise, an upgrade to 2 is
        // disabled for a player who has 3, but not for one who has 2.
        const bool isBeforeLadder = level.m_levelXpMin < state.ProgressLadderFirstXPAmount;
        for (ProgressLadderReward& reward : level.m_levelRewardList) {
            reward.m_disabledByMigration =
                isBeforeLadder || (reward.m_rewardType == RewardType::MultiplierUpgrade &&
                                   state.GlobalMultiplier > reward.m_rewardQuantity);
        }
    }
}

void ProgressLadderManager::UpdatePrizeBoxImages() {
    for (ProgressLadderItem& level : m_progressLadderItemList) {
        for (ProgressLadderReward& reward : level.m_levelRewardList) {
            if (reward.m_rewardType != RewardType::PrizeBox) continue;
            reward.m_rewardImage = PrizeManager::ProductIdToPrizeImage(reward.m_rewardIdentifier);
            reward.m_text = PrizeManager::ProductIdToPrizeText(reward.m_rewardIdentifier);
        }
    }
}

// A level shows one character at most.
void ProgressLadderManager::InsertCharacters(int32_t playerLevel) {
    if (CharacterInformationController::IsNull()) return;
    for (size_t index = 1; index < CharacterDefines::TypeCount; ++index) {
        const auto type = static_cast<CharacterDefines::Type>(index);
        TeamSwapCharacterInformation* character =
            CharacterInformationController::Instance()->GetTeamSwapCharacterInformation(type);
        if (!character) continue;
        const int32_t unlockLevel = character->m_unlocksAtLevel;
        if (unlockLevel <= 0 || unlockLevel >= std::ssize(m_progressLadderItemList)) continue;
        // A character that was unlocked ahead of its level is no reward there. Once the player has
        // reached the level, it is listed regardless.
        if (playerLevel < unlockLevel && CharacterUnLocks::GetIsUnlocked(type)) continue;
        ProgressLadderItem& level = m_progressLadderItemList[static_cast<size_t>(unlockLevel)];
        // If several characters share a level, the first in enum order keeps it.
        if (HasReward(level, RewardType::CharacterAvailability)) continue;

        ProgressLadderReward reward;
        reward.m_rewardType = RewardType::CharacterAvailability;
        reward.m_rewardIdentifier = EnumName(type);
        reward.m_rewardImage = character->JunctionImage();
        reward.m_text = PQLanguage::GetText(character->Name());
        reward.m_characterInfo = character;
        InsertReward(level, std::move(reward));
    }
}

void ProgressLadderManager::InsertFeatures(int32_t playerLevel) {
    for (int32_t index = 0; index < std::ssize(m_progressLadderItemList); ++index) {
        const UnlockableFeature* feature = FeatureUnlockManager::GetFeatureUnlockForLevel(index);
        // A feature that was opened before its level is no reward of that level.
        if (!feature || (index > playerLevel && FeatureUnlockManager::CheckFeatureUnlockStatus(*feature)))
            continue;
        ProgressLadderReward reward;
        reward.m_rewardType = RewardType::Feature;
        reward.m_rewardIdentifier = feature->m_name;
        reward.m_rewardImage = feature->m_image;
        reward.m_text = PQLanguage::GetText(feature->m_localisationId);
        reward.m_featureInfo = feature;
        InsertReward(m_progressLadderItemList[static_cast<size_t>(index)], std::move(reward));
    }
}

void ProgressLadderManager::Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& state,
                                                      int32_t newVersion) {
    constexpr int32_t firstVersionWithLadder = 4;
    if (newVersion != firstVersionWithLadder) return;
    // Both marks start at the current XP. With 500 XP, DisableRewardsPaidBefore() disables the
    // levels that start below 500, and the ladder treats those 500 XP as already shown.
    writer.PlayerState.SetProgressLadderFirstXPAmount(state.XP);
    writer.PlayerState.SetProgressLadderAnimatedXPAmount(state.XP);
}

} // namespace Zephrun
