#include "profile/prizes/DistancePrizeManager.h"

#include "profile/PlayerStats.h"
#include "profile/inbox/InboxManager.h"
#include "profile/prizes/Reward.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

DESCRIBE(DistancePrizeManager, MonoSingleton<DistancePrizeManager>, m_distanceThresholds, m_distancePrizes)

namespace {

constexpr int64_t metresInKilometre = 1000;

} // namespace

void DistancePrizeManager::AwardPrizes(PlayerStateWriter& writer) const {
    for (std::size_t type = 0; type < CharacterDefines::TypeCount; ++type) {
        const auto character = static_cast<CharacterDefines::Type>(type);
        constexpr auto distance = PlayerStats::Stat::DistanceRun_TotalProfile;
        const int64_t stored = PlayerStats::GetStoredStatForCharacter(distance, character);
        const int64_t total = PlayerStats::GetStatForCharacter(distance, character);
        const auto from = static_cast<int32_t>(stored / metresInKilometre + 1);
        const auto to = static_cast<int32_t>(total / metresInKilometre);
        for (const Reward* prize : GetPrizesForTotalDistance(from, to)) {
            InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                                  LanguageStringIdentifier::INBOX_DISTANCE_PRIZE, prize->ProductID(),
                                  prize->RewardInteger(), writer);
        }
    }
}

std::span<const int32_t> DistancePrizeManager::Thresholds() const {
    return {m_distanceThresholds.data(), std::min(m_distanceThresholds.size(), m_distancePrizes.size())};
}

const Reward* DistancePrizeManager::GetDistancePrize(int32_t index) const {
    return index >= 0 && index < std::ssize(m_distancePrizes) ? m_distancePrizes[index].Get() : nullptr;
}

const Reward* DistancePrizeManager::GetDistancePrizeForTarget(int32_t target) const {
    const auto thresholds = Thresholds();
    const auto found = std::ranges::find(thresholds, target);
    return found == thresholds.end() ? nullptr : m_distancePrizes[found - thresholds.begin()].Get();
}

std::vector<const Reward*> DistancePrizeManager::GetPrizesForTotalDistance(int32_t from, int32_t to) const {
    std::vector<const Reward*> prizes;
    const auto thresholds = Thresholds();
    for (std::size_t i = 0; i < thresholds.size(); ++i) {
        if (from <= thresholds[i] && thresholds[i] <= to) prizes.push_back(m_distancePrizes[i].Get());
    }
    return prizes;
}

int32_t DistancePrizeManager::CalcNextDistancePrizeLevelStart(int32_t currentDistance) const {
    const auto thresholds = Thresholds();
    const auto next = std::ranges::upper_bound(thresholds, currentDistance);
    return next == thresholds.begin() || next == thresholds.end() ? 0 : *std::prev(next);
}

int32_t DistancePrizeManager::CalcNextDistancePrizeLevel(int32_t currentDistance) const {
    const auto thresholds = Thresholds();
    const auto next = std::ranges::upper_bound(thresholds, currentDistance);
    return next == thresholds.end() ? 0 : *next;
}

} // namespace Zephrun
