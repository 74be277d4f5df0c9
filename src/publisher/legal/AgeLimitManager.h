#pragma once

#include <cstdint>

namespace Zephrun {

// Defines the age ranges that players choose from, and blocks features for players who are too young.
// PENDING: AgeLimitManager, AgeLimitFeatureRestriction. Only the ranges exist; no feature is blocked.
class AgeLimitManager {
public:
    enum class FeatureAgeRangeGated : int32_t {
        None = 0,
        InterstitialAdverts_NOT_IN_USE = 2,
        RewardedAdverts_NOT_IN_USE = 4,
        Social = 8,
        Notifications = 16
    };
    static bool IsFeatureBlocked(FeatureAgeRangeGated /*feature*/) { return false; }

    // Returns false and sets both bounds to -1 if the age is in none of the ranges.
    static bool ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max);
};

} // namespace Zephrun
