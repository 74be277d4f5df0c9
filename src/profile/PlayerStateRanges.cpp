#include "profile/PlayerStateRanges.h"

#include "profile/PlayerState.h"

namespace Zephrun {

namespace {

template <class T>
struct Range {
    T PlayerState::*Value;
    T Min;
    T Max;
};

constexpr int32_t maxInteger = std::numeric_limits<int32_t>::max();
// Far below the largest integer, so that sums and differences of two such numbers do not overflow.
constexpr int64_t maxTotal = 1'000'000'000'000'000;

// Numbers that are not listed, such as the balances of rings, may have any value.
constexpr Range<int32_t> integers[] = {
    {&PlayerState::XP, 0, maxInteger},
    {&PlayerState::ProgressLadderAnimatedXPAmount, 0, maxInteger},
    {&PlayerState::ProgressLadderFirstXPAmount, 0, maxInteger},
    {&PlayerState::Tickets, 0, maxInteger},
    {&PlayerState::NumTicketAdsUsed, 0, maxInteger},
    {&PlayerState::VipDurationHours, 0, PlayerStateRanges::MaxVipDurationHours},
    {&PlayerState::ChainAMissionProgress, 0, maxInteger},
    {&PlayerState::ChainBMissionProgress, 0, maxInteger},
    {&PlayerState::LastClaimedDay, 0, maxInteger},
    {&PlayerState::NumUnlockedSpriteInventorySlots, 0, 1000},
    {&PlayerState::NumKRRCollectedToday, 0, maxInteger},
};
constexpr Range<int64_t> longIntegers[] = {
    {&PlayerState::BestScore, 0, maxTotal},
    {&PlayerState::NextInboxId, 0, maxTotal},
};
constexpr Range<float> fractions[] = {
    {&PlayerState::GlobalMultiplier, 0, 1000},
    {&PlayerState::TurboChargeAdditionalMultiplier, 0, 1000},
    {&PlayerState::MusicVolume, 0, 1},
    {&PlayerState::SFXVolume, 0, 1},
};

} // namespace

void PlayerStateRanges::Apply(PlayerState& profile) {
    constexpr int64_t maxMetres = 2'000'000'000; // the pages calculate with integers
    const auto apply = [&](const auto& ranges) {
        for (const auto& [value, min, max] : ranges) profile.*value = std::clamp(profile.*value, min, max);
    };
    apply(integers);
    apply(longIntegers);
    apply(fractions);
    for (auto& [name, total] : profile.Stats) {
        total = name.ends_with("DistanceRun_TotalProfile") ? std::clamp<int64_t>(total, 0, maxMetres)
                                                           : std::clamp(total, -maxTotal, maxTotal);
    }
}

} // namespace Zephrun
