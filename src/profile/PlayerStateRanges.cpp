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

constexpr int32_t maxCount = PlayerStateRanges::MaxCount;
constexpr int64_t maxTotal = 1'000'000'000'000'000;

// Numbers that are not listed may have any value.
constexpr Range<int32_t> integers[] = {
    {&PlayerState::XP, 0, maxCount},
    {&PlayerState::ProgressLadderAnimatedXPAmount, 0, maxCount},
    {&PlayerState::ProgressLadderFirstXPAmount, 0, maxCount},
    {&PlayerState::Rings, -maxCount, maxCount}, // a balance can be overdrawn
    {&PlayerState::KorrinRingsFree, -maxCount, maxCount},
    {&PlayerState::KorrinRingsPurchased, -maxCount, maxCount},
    {&PlayerState::Tickets, 0, maxCount},
    {&PlayerState::NumTicketAdsUsed, 0, maxCount},
    {&PlayerState::VipDurationHours, 0, PlayerStateRanges::MaxVipDurationHours},
    {&PlayerState::ChainAMissionProgress, 0, maxCount},
    {&PlayerState::ChainBMissionProgress, 0, maxCount},
    {&PlayerState::LastClaimedDay, 0, maxCount},
    {&PlayerState::NumUnlockedSpriteInventorySlots, 0, 400},
    {&PlayerState::NumKRRCollectedToday, 0, maxCount},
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
