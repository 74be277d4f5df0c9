#pragma once

#include "content/abilities/upgrades/ProtectionAbility.h"
#include "content/abilities/upgrades/ScoreMultiplier.h"
#include "core/events/FastAction.h"
#include "screens/team/DialogConfirmedPurchase.h"
#include "store/Vendor.h"

namespace Zephrun {

class AnimationController;
class PlayerState;

// The upgradable abilities of one character.
struct CharacterAbilityLevelData {
    // The one that pages show. Null if the character has none.
    const ScoreMultiplier* FirstMultiplier() const {
        return m_scoreMultipliers.empty() ? nullptr : m_scoreMultipliers.front().Get();
    }
    // Returns -1 without a multiplier.
    float GetScoreMultiplierAtLevel(int32_t level) const {
        return FirstMultiplier() ? FirstMultiplier()->GetMultiplierAtLevel(level) : -1;
    }

    std::vector<Ref<ScoreMultiplier>> m_scoreMultipliers;
    std::vector<Ref<BonusAbilityObject>> m_bonusAbilityObjects;
    CharacterDefines::Type m_characterType = CharacterDefines::Type::None;
};

// Answers questions about the characters' levels and score multipliers, and sells the next level. The
// abilities are the components below its object, and the levels are in the profile. The character None gets
// neutral answers, and its output parameters stay unchanged.
class CharacterAbilityLevels : public MonoSingleton<CharacterAbilityLevels> {
    REFLECTED
public:
    using Type = CharacterDefines::Type;
    using ConfirmOperation = std::function<void()>;

    // --- For the run; these two neither allocate nor compare strings ---

    // The sum of the character's multipliers for the criterion, or 1 if none applies.
    float GetUpgradableMultiplier(Type type, Scoring::ScoreCriteria criteria) const;
    // Passes the character's level to its animator.
    void CheckAbilityStatus(AnimationController& animator, Type type) const;

    // --- Levels and abilities ---

    bool ThisCriteriaAffectsScore(Type type, Scoring::ScoreCriteria criteria) const;
    int32_t GetUpgradableLevel(Type type) const;
    int32_t GetNumUpgradeLevels(Type type) const;
    bool CanUpgrade(Type type) const { return GetUpgradableLevel(type) + 1 < GetNumUpgradeLevels(type); }
    // True if the next level is the first or the second evolution.
    bool IsNextLevelLocked(Type type) const;
    bool IsPrimaryAbilityAvailable(Type type) const { return type != Type::None; }
    int32_t GetBonusAbilityMultiplier(Scoring::ScoreCriteria criteria, Type type) const;
    bool GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType threat, Type type) const;
    static std::vector<Ref<ScoreMultiplier>>
    GetCharacterScoreMultipliers(int32_t characterId, std::span<ScoreMultiplier* const> all);
    static std::vector<Ref<BonusAbilityObject>>
    GetCharacterBonusAbilities(int32_t characterId, std::span<BonusAbilityObject* const> all);

    // --- Upgrading ---

    // Returns -1 if the product or its price is missing.
    int32_t CalcNextAbilityLevelCost(Type type) const;
    void CalcNextAbilityProductID(Type type, std::string& productId, int32_t& index) const;
    // Starts the purchase of the next level. `confirm` is called only if it succeeds.
    void UpgradeAbility(Type character, Type characterContent, ConfirmOperation confirm);
    // The store's completion callback. Returns whether the price is to be charged.
    bool CompleteLevelUpgrade(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);
    // For the debug menu: free of charge and without rewards.
    void UpgradableLevel_Increase(PlayerStateWriter& writer, Type type) { ChangeLevel(writer, type, 1); }
    void UpgradableLevel_Decrease(PlayerStateWriter& writer, Type type) { ChangeLevel(writer, type, -1); }

    // --- For pages; without a multiplier, texts are empty and numbers are -1 ---

    bool GetSignatureAbilityName(Type type, std::string& name) const;
    void GetCharacterUpgradeAbilityString(Type type, DialogConfirmedPurchase::DisplayProperties& props) const;
    void GetUpgradableMultiplierName(Type type, std::string& name) const;
    void GetUpgradableMultiplierNameShort(Type type, std::string& name) const;
    LanguageStringIdentifier GetUpgradableMultiplierNameShortStringId(Type type) const;
    void GetUpgradableMultiplierValue(Type type, std::string& value) const;
    void GetUpgradableMultiplierValue(Type type, float& value) const;
    void GetNextUpgradableMultiplierValue(Type type, std::string& value) const;
    void GetNextUpgradableMultiplierValue(Type type, float& value) const;
    void GetUpgradableMultiplierValuePrefix(Type type, std::string& prefix) const;
    void GetScoreMultiplierPercentage(Type type, std::string& percentage) const;

    // Indexed by character id. Empty until the profile is loaded.
    std::vector<CharacterAbilityLevelData> m_CharacterAbilityLevelsAmounts;
    // The levels of the first two evolutions. The last level is the third.
    int32_t firstAbilityLockedLevel = 4;
    int32_t secondAbilityLockedLevel = 9;
    // Raised after a purchased level has been added.
    FastAction<Type, const CharacterAbilityLevelData&> OnCharacterAbilityLevelsChange;

protected:
    void OnStart() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState& profile);
    void Event_StartRunning() { CacheLevels(); }

    const CharacterAbilityLevelData& DataOf(Type type) const;
    void CacheLevels();
    void ChangeLevel(PlayerStateWriter& writer, Type type, int32_t change);
    void RewardUpgrade(PlayerStateWriter& writer, Type type);
    // Returns nothing unless the level is an evolve level.
    std::optional<int32_t> EvolveXP(Type type, int32_t level) const;
    template <class T, class Read>
    void ReadFirstMultiplier(Type type, T& result, const T& fallback, Read read) const;

    std::string m_characterUpgradeProductIDs;

    ConfirmOperation m_upgradeConfirmedCallback;
    // A copy for the run, indexed by type, because the profile finds a level by the character's name.
    std::array<int32_t, CharacterDefines::TypeCount> m_cachedLevels{};
};

} // namespace Zephrun
