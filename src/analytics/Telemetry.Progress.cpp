#include "analytics/Telemetry.h"

#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/prizes/Reward.h"
#include "runner/character/Team.h"
#include "server/ServerDispatchEvents.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {
namespace {

using Stat = PlayerStats::Stat;

void AddSkipCost(TelemetryEvent& event, const Mission& mission) {
    const VendorProduct* product = Vendor::GetProduct(mission.SkipProductID());
    if (!product) return;
    const VendorProduct::ProductCost cost = product->CalculateCost(mission.SkipCostIndex());
    event.AddParameter("SkipCurrency", cost.m_type);
    event.AddParameter("SkipCost", cost.m_cost);
}

TelemetryEvent GridAdvertEvent(std::string_view eventType, std::string_view adName) {
    TelemetryEvent event(eventType);
    event.AddParameter("adname", adName);
    return event;
}

} // namespace

// --- Missions and levels ---

void Telemetry::A8_LogMissionComplete(const Mission& mission) {
    const PlayerState& profile = Profile();
    const Character character =
        Team::RunningCharacter() ? Team::Instance()->CurrentCharacterType() : Character::None;
    const bool hasCharacter = character != Character::None;

    TelemetryEvent event("MissionCompleted");
    event.AddParameter("MissionType", mission.m_InOneRun ? "Temporary" : "Persistent");
    event.AddParameter("MissionID", mission.Name());
    event.AddParameter("CompletionState", mission.IsSkipped() ? "Skipped" : "Complete");
    event.AddParameter("MissionRuns",
                       mission.m_IsChainA ? profile.ChainAMissionRuns : profile.ChainBMissionRuns);
    event.AddParameter("CurrentRunStageIndex", mission.GetRunStageIdx());
    event.AddParameter("CurrentCharacter",
                       hasCharacter ? CharacterDefines::GetBundleName(character) : "None");
    event.AddParameter("CurrentCharacterLevel", hasCharacter ? profile.GetCharacterState(character) : -1);
    event.AddParameter("MissionIndex", mission.m_ID + 1);
    event.AddParameter("XP", profile.XP);
    event.AddParameter("MissionsCompletedTotal", PlayerStats::GetStat(Stat::MissionsCompleted_TotalProfile));
    event.AddParameter("PlaysTotal", PlayerStats::GetStat(Stat::NumberOfRuns_TotalProfile));
    event.AddParameter("RunDistanceTotal", PlayerStats::GetStat(Stat::DistanceRun_TotalProfile));
    event.AddParameter("RunDurationTotal", Seconds(Stat::TimeRun_TotalProfile));
    event.AddParameter("CurrentLeague", ServerDispatchEvents::PlayerRank());
    if (const Reward* reward = mission.IsComplete() ? mission.Get<Reward>() : nullptr) {
        event.AddParameter("RewardItem", reward->ProductID());
        event.AddParameter("RewardQuantity", reward->RewardInteger());
    }
    if (mission.IsSkipped()) AddSkipCost(event, mission);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A27_PlayerLevelUp(int32_t previousLevel, int32_t currentLevel,
                                  std::span<const std::string> rewardedIds,
                                  std::span<const float> rewardedQuant,
                                  const std::vector<bool>& shouldNotify) {
    std::string items, quantities;
    for (std::size_t i = 0; i < rewardedIds.size(); ++i) {
        if (!shouldNotify[i]) continue;
        const std::string_view separator = items.empty() ? "" : "|";
        items.append(separator).append(rewardedIds[i]);
        quantities.append(separator).append(ToText(rewardedQuant[i]));
    }

    const PlayerState& profile = Profile();
    const float previousMultiplier = ProgressLadderManager::GetGlobalMultiplierForLevel(previousLevel);
    TelemetryEvent event("PlayerLevelUp");
    event.AddParameter("NewLevel", currentLevel + 1);
    event.AddParameter("BestScore", profile.BestScore);
    event.AddParameter("CharactersUnlocked", PlayerStats::GetStat(Stat::CharactersUnlocked_TotalProfile));
    event.AddParameter("GRBankedTotal", PlayerStats::GetStat(Stat::RingsBanked_TotalProfile));
    event.AddParameter("KRRCollectedTotal", PlayerStats::GetStat(Stat::KRRCollected_TotalProfile));
    event.AddParameter("NewGlobalMultiplier", profile.GlobalMultiplier);
    event.AddParameter("GlobalMultiplierDelta", profile.GlobalMultiplier - previousMultiplier);
    event.AddParameter("GRBalance", profile.Rings);
    event.AddParameter("KRRBalance", profile.KorrinRings());
    event.AddParameter("LevelUpRewardItem", items);
    event.AddParameter("LevelUpRewardQuantity", quantities);
    AddCommonTelemetryData(event);
    SendTelemetryEventInternal(std::move(event));
}

// --- Adverts and prompts ---

void Telemetry::A21_AdShown(std::string_view adProvider, bool rewarded, bool skipped) {
    const std::string location = GetSceneLocationForMetrics();
    TelemetryEvent event("AdShown");
    event.AddParameter("AdProvider", adProvider);
    event.AddParameter("RewardType", rewarded ? "Incenticised" : "None");
    event.AddParameter("Skipped", skipped ? "1" : "0");
    event.AddParameter("Location", location.empty() ? "Unknown" : location);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A25_NotificationDialogShown(bool confirmed) {
    TelemetryEvent event("NotificationDialogShown");
    event.AddParameter("DialogID", "CatchAll");
    event.AddParameter("ButtonClicked", confirmed ? "YES" : "NO");
    AddProgress(event, DurationUnit::Milliseconds);
    event.AddParameter("Location", GetSceneLocationForMetrics());
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A26_RateMeDialogShown(std::string_view button) {
    TelemetryEvent event("RateMeDialogShown");
    event.AddParameter("ButtonClicked", button);
    event.AddParameter("DialogShownTimes", PlayerStats::GetStat(Stat::RateUsDialogShown_TotalProfile));
    AddProgress(event, DurationUnit::Milliseconds);
    event.AddParameter("Location", GetSceneLocationForMetrics());
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::GridLaunchButtonTapped(std::string_view adName) {
    SendTelemetryEventInternal(GridAdvertEvent("gridbuttontapped", adName));
}
void Telemetry::GridAdView(std::string_view adName) {
    SendTelemetryEventInternal(GridAdvertEvent("gridadview", adName));
}
void Telemetry::GridAdTapped(std::string_view adName) {
    SendTelemetryEventInternal(GridAdvertEvent("gridadtapped", adName));
}

} // namespace Zephrun
