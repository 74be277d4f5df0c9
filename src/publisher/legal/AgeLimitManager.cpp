/*
 * Sorts players into fixed age ranges and decides which features they may use. AgeLimitManager
 * reads the range from the player's profile and passes questions about features to an
 * AgeLimitFeatureRestriction, which holds the rules and asks the legal plugin whether the player
 * is restricted. Each AgeLimit component shows or hides its object by the result, when it is
 * enabled and again when the range changes. A social login that the rules forbid is ended once
 * legal access is granted.
 */
#include "publisher/legal/AgeLimitManager.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "server/friends/BXPluginSocial.h"

#include <limits>

DESCRIBE_ENUM(Zephrun::AgeLimitManager::FeatureAgeRangeGated, None, InterstitialAdverts_NOT_IN_USE,
              RewardedAdverts_NOT_IN_USE, Social, Notifications)

namespace Zephrun {

DESCRIBE(AgeLimitManager, MonoSingleton<AgeLimitManager>, Event_LegalAccessGranted, AgeSet, AgeRangeSet,
         AgeRangeLabel, m_featureRestriction)
DESCRIBE_RECORD(AgeLimitFeatureRestriction::FeatureRestriction, m_feature, m_defaultBlockValue,
                m_enableRestriction)
DESCRIBE(AgeLimitFeatureRestriction, Component, m_featureRestrictionOverrideList)
DESCRIBE(AgeLimit, Component, Event_PlayersAgeRangeSet, m_featureAgeRangeGated)

namespace {

// Both bounds belong to the range.
struct AgeRange {
    int32_t Min;
    int32_t Max;
    std::string_view Label;
};
// The position is the index that GetAgeRangeIndex returns, and a profile's range is found again by
// its Min. Changing the order or a Min therefore changes what stored profiles mean.
constexpr AgeRange Ranges[] = {{2, 6, "2-6"},     {7, 12, "7-12"},
                               {13, 15, "13-15"}, {16, 25, "16-25"},
                               {26, 40, "26-40"}, {41, std::numeric_limits<int32_t>::max(), "40+"}};

bool ReadRange(const AgeRange* range, int32_t& min, int32_t& max) {
    min = range ? range->Min : -1;
    max = range ? range->Max : -1;
    return range != nullptr;
}

} // namespace

// --- AgeLimitManager ---

void AgeLimitManager::OnStart() { PQEventDispatch::RegisterInterest(EventNames::LegalAccessGranted, this); }

void AgeLimitManager::Event_LegalAccessGranted() {
    // Social also counts as blocked while a rule controls it and the player has no age range, so
    // such a player is logged out too.
    if (IsFeatureBlocked(FeatureAgeRangeGated::Social) && BXPluginSocial::IsSocialLoggedIn())
        BXPluginSocial::Logout();
}

bool AgeLimitManager::IsFeatureControlled(FeatureAgeRangeGated feature) {
    return NotNull() && Instance()->m_featureRestriction &&
           Instance()->m_featureRestriction->IsFeatureControlled(feature);
}

bool AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated feature) {
    if (!IsFeatureControlled(feature)) return false;
    // A controlled feature stays blocked until the player has a range, whatever its rule says.
    // Without a profile AgeRangeSet is true, so the rule decides.
    return !AgeRangeSet() || Instance()->m_featureRestriction->IsFeatureBlocked(feature);
}

bool AgeLimitManager::AgeSet() {
    const PlayerState* const profile = PlayerState::Instance();
    return !profile || profile->PlayersAge > 0;
}

bool AgeLimitManager::AgeRangeSet() {
    const PlayerState* const profile = PlayerState::Instance();
    return !profile || (profile->PlayersAgeRangeMin > 0 && profile->PlayersAgeRangeMax > 0);
}

int32_t AgeLimitManager::GetAgeRangeIndex() {
    const PlayerState* const profile = PlayerState::Instance();
    // Only the lower bound is compared: a stored 13 gives index 2. Without a profile the search is
    // for -1, which no range has.
    const auto range = std::ranges::find(Ranges, profile ? profile->PlayersAgeRangeMin : -1, &AgeRange::Min);
    return range == std::end(Ranges) ? -1 : static_cast<int32_t>(range - Ranges);
}

std::string_view AgeLimitManager::GetAgeRangeLabel() {
    const int32_t index = GetAgeRangeIndex();
    return index < 0 ? std::string_view() : Ranges[index].Label;
}

std::string AgeLimitManager::AgeRangeLabel() const {
    return std::string(AgeRangeSet() ? GetAgeRangeLabel() : std::string_view());
}

bool AgeLimitManager::ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max) {
    // An age of 14 gives 13 and 15. An age below 2 has no range.
    const auto range = std::ranges::find_if(Ranges, [&](const AgeRange& candidate) {
        return candidate.Min <= playerAge && playerAge <= candidate.Max;
    });
    return ReadRange(range == std::end(Ranges) ? nullptr : range, min, max);
}

bool AgeLimitManager::GetAgeRange(int32_t index, int32_t& min, int32_t& max) {
    return ReadRange(index < 0 || index >= std::ssize(Ranges) ? nullptr : &Ranges[index], min, max);
}

// --- AgeLimitFeatureRestriction ---

const AgeLimitFeatureRestriction::FeatureRestriction*
AgeLimitFeatureRestriction::RuleFor(FeatureAgeRangeGated feature) const {
    // None never has a rule, even if the list holds an entry for it, so an AgeLimit left at its
    // default keeps its object visible.
    if (feature == FeatureAgeRangeGated::None) return nullptr;
    const auto rule =
        std::ranges::find(m_featureRestrictionOverrideList, feature, &FeatureRestriction::m_feature);
    // The pointer leads into the list and is valid only until the list changes.
    return rule == m_featureRestrictionOverrideList.end() ? nullptr : &*rule;
}

bool AgeLimitFeatureRestriction::IsFeatureControlled(FeatureAgeRangeGated feature) const {
    const FeatureRestriction* const rule = RuleFor(feature);
    return rule && rule->m_enableRestriction;
}

bool AgeLimitFeatureRestriction::IsFeatureBlocked(FeatureAgeRangeGated feature) const {
    const FeatureRestriction* const rule = RuleFor(feature);
    // AgeLimitManager asks IsFeatureControlled first, so the answer for a missing rule matters
    // only to direct callers.
    return !rule || (IsPlayersAgeRestricted() && rule->m_defaultBlockValue);
}

bool AgeLimitFeatureRestriction::IsPlayersAgeRestricted() {
    // Without the legal plugin the player's status is unknown, and the stricter answer is used.
    return ZephrunLegalPlugin::IsNull() || ZephrunLegalPlugin::Instance()->RestrictedAgeMode();
}

// --- AgeLimit ---

// Subscribes here, because the first call may hide the object before it starts.
void AgeLimit::OnEnable() {
    Component::OnEnable();
    PQEventDispatch::RegisterInterest(EventNames::PlayersAgeRangeSet, this);
    Refresh();
}

void AgeLimit::Refresh() { Owner().SetActive(!AgeLimitManager::IsFeatureBlocked(m_featureAgeRangeGated)); }

} // namespace Zephrun
