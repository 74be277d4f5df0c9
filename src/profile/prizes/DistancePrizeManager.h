#pragma once

#include "core/systems/MonoSingleton.h"

#include <span>

namespace Zephrun {

class PlayerStateWriter;
class Reward;

// The prizes for a character's total distance. All distances are whole kilometres.
class DistancePrizeManager : public MonoSingleton<DistancePrizeManager> {
    REFLECTED
public:
    // Sends the prizes for the distance run since the last transaction to the inbox. Every transaction calls
    // this before it stores the new distance. So both are saved together, even if the game is killed during
    // the run.
    void AwardPrizes(PlayerStateWriter& writer) const;

    // These return null if there is no such prize.
    const Reward* GetDistancePrize(int32_t index) const;
    const Reward* GetDistancePrizeForTarget(int32_t target) const;
    // Both limits are inclusive.
    std::vector<const Reward*> GetPrizesForTotalDistance(int32_t from, int32_t to) const;

    // The last threshold that the distance has reached. Returns 0 before the first and from the last one on.
    int32_t CalcNextDistancePrizeLevelStart(int32_t currentDistance) const;
    // The first threshold above the distance, or 0 if there is none.
    int32_t CalcNextDistancePrizeLevel(int32_t currentDistance) const;

private:
    // The thresholds that have a prize.
    std::span<const int32_t> Thresholds() const;

    std::vector<int32_t> m_distanceThresholds; // ascending
    std::vector<Ref<Reward>> m_distancePrizes; // one for each threshold
};

} // namespace Zephrun
