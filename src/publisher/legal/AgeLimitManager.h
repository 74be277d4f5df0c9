#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class AgeLimitFeatureRestriction;
class PlayerStateWriter;

// Defines the age ranges that players choose from, and blocks features for players who are too young. Without
// rules it blocks nothing.
class AgeLimitManager : public MonoSingleton<AgeLimitManager> {
    REFLECTED
public:
    enum class FeatureAgeRangeGated : int32_t {
        None = 0,
        InterstitialAdverts_NOT_IN_USE = 2,
        RewardedAdverts_NOT_IN_USE = 4,
        Social = 8,
        Notifications = 16
    };
    static bool IsFeatureBlocked(FeatureAgeRangeGated feature);
    static bool IsFeatureControlled(FeatureAgeRangeGated feature);

    // These are true without a profile.
    static bool AgeSet();
    static bool AgeRangeSet();
    // The index of the player's range. Returns -1 without a profile or a range.
    static int32_t GetAgeRangeIndex();
    static std::string_view GetAgeRangeLabel();
    std::string AgeRangeLabel() const;

    // Both return false and set both bounds to -1 if there is no such range.
    static bool ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max);
    static bool GetAgeRange(int32_t index, int32_t& min, int32_t& max);

protected:
    void OnStart() override;

private:
    void Event_LegalAccessGranted();

    Ref<AgeLimitFeatureRestriction> m_featureRestriction;
};

// The rules for features that need a certain age.
class AgeLimitFeatureRestriction : public Component {
    REFLECTED
public:
    using FeatureAgeRangeGated = AgeLimitManager::FeatureAgeRangeGated;

    struct FeatureRestriction {
        REFLECTED_RECORD
        FeatureAgeRangeGated m_feature = FeatureAgeRangeGated::None;
        bool m_defaultBlockValue = false; // for players below the age of consent
        bool m_enableRestriction = true;
    };

    bool IsFeatureControlled(FeatureAgeRangeGated feature) const;
    // A feature without a rule counts as blocked.
    bool IsFeatureBlocked(FeatureAgeRangeGated feature) const;
    static bool IsPlayersAgeRestricted();

private:
    const FeatureRestriction* RuleFor(FeatureAgeRangeGated feature) const;

    std::vector<FeatureRestriction> m_featureRestrictionOverrideList;
};

// Hides its object while the player is too young for a feature.
class AgeLimit : public Component {
    REFLECTED
protected:
    void OnEnable() override;

private:
    void Event_PlayersAgeRangeSet(PlayerStateWriter&) { Refresh(); }
    void Refresh();

    AgeLimitManager::FeatureAgeRangeGated m_featureAgeRangeGated =
        AgeLimitManager::FeatureAgeRangeGated::None;
};

} // namespace Zephrun
