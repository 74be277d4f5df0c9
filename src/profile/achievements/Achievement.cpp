#include "profile/achievements/Achievement.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/achievements/AchievementsManager.h"
#include "server/ServerDispatchEvents.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

DESCRIBE_ENUM(Zephrun::Achievement::AchievementType, UnlockCharacter, UpgradeCharacter, UnlockSprite,
              EvolveSprite, PlayEvent, IncreaseRanking, ReachRankingLevel, ReachXPLevel, CompleteMission,
              SwapCharacter)

namespace Zephrun {

DESCRIBE(Achievement, Component, m_titleStringId, m_infoStringId, m_Type, m_AchievementID,
         m_AchievementID_Google, m_NumericalTarget, m_Partial, m_Maximum, m_Image, Event_OnUnlockCharacter,
         Event_OnUpgradeCharacter, Event_OnUnlockSprite, Event_OnEvolveSprite, Event_OnEventCompleted,
         Event_EventPlayerRankChanged, Event_OnIncreaseXPLevel, Event_OnMissionCompleted, Event_EndTeamSwap)

namespace {

constexpr float FullProgress = 100;

const BusEventInfo& EventFor(Achievement::AchievementType type) {
    using enum Achievement::AchievementType;
    switch (type) {
    case UnlockCharacter:
        return EventNames::OnUnlockCharacter;
    case UpgradeCharacter:
        return EventNames::OnUpgradeCharacter;
    case UnlockSprite:
        return EventNames::OnUnlockSprite;
    case EvolveSprite:
        return EventNames::OnEvolveSprite;
    case PlayEvent:
        return EventNames::OnEventCompleted;
    case IncreaseRanking:
    case ReachRankingLevel:
        return EventNames::EventPlayerRankChanged;
    case ReachXPLevel:
        return EventNames::OnIncreaseXPLevel;
    case CompleteMission:
        return EventNames::OnMissionCompleted;
    case SwapCharacter:
        break;
    }
    return EventNames::EndTeamSwap;
}

} // namespace

void Achievement::OnStart() { PQEventDispatch::RegisterInterest(EventFor(m_Type), this); }

// --- Progress ---

float Achievement::Progress() const {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return 0;
    const auto found = profile->AchievementProgress.find(Owner().Name());
    return found == profile->AchievementProgress.end() ? 0 : found->second;
}

void Achievement::Recalculate() {
    if (!Owner().IsActiveInHierarchy()) return;
    if (const std::optional<float> progress = CalculateProgress()) AwardAchievement(*progress);
}

std::optional<float> Achievement::CalculateProgress() const {
    using enum AchievementType;
    using Stat = PlayerStats::Stat;
    const auto share = [](int64_t count, int32_t target) {
        return target == 0 ? FullProgress
                           : static_cast<float>(count) * FullProgress / static_cast<float>(target);
    };
    const auto completeIf = [](bool isComplete) {
        return isComplete ? std::optional(FullProgress) : std::nullopt;
    };
    const int32_t target = m_NumericalTarget;
    switch (m_Type) {
    case UnlockCharacter:
        return share(PlayerStats::GetStat(Stat::CharactersUnlocked_TotalProfile), target);
    case UpgradeCharacter:
        return share(PlayerStats::GetStat(Stat::CharactersFullyUpgraded_TotalProfile), target);
    case UnlockSprite:
        return share(PlayerStats::GetStat(Stat::SpritesUnlocked_TotalProfile), target);
    case EvolveSprite:
        if (m_Partial) return completeIf(PlayerStats::GetStat(Stat::SpritesEvolved_TotalProfile) > 0);
        return share(PlayerStats::GetStat(Stat::SpritesFullyEvolved_TotalProfile), target);
    case PlayEvent: {
        constexpr std::array kinds{
            Stat::DailyEventPlayed_TotalProfile, Stat::ProgressEventPlayed_TotalProfile,
            Stat::GlobalEventPlayed_TotalProfile, Stat::RankingEventPlayed_TotalProfile};
        const auto played =
            std::ranges::count_if(kinds, [](Stat kind) { return PlayerStats::GetStat(kind) > 0; });
        return share(played, m_Maximum ? static_cast<int32_t>(kinds.size()) : target);
    }
    case IncreaseRanking:
        return completeIf(ServerDispatchEvents::PlayerRank() != 0);
    case ReachRankingLevel:
        return completeIf(target > 0 && ServerDispatchEvents::PlayerRank() == target);
    case ReachXPLevel:
        if (target <= 0 || !PlayerState::Instance()) return std::nullopt;
        return share(PlayerState::Instance()->GetXPLevel() + 1, target);
    case CompleteMission:
        return share(PlayerStats::GetStat(Stat::MissionsCompleted_TotalProfile), target);
    case SwapCharacter:
        if (target == 0) return std::nullopt;
        return share(PlayerStats::GetStat(Stat::SwappedCharacters_TotalProfile), target);
    }
    return std::nullopt;
}

void Achievement::AwardAchievement(float percentComplete) {
    m_pendingCompletion = std::clamp(percentComplete, 0.0f, FullProgress);
    m_dirty = true;
    if (AchievementsManager* manager = AchievementsManager::Instance()) manager->SetDirty();
}

void Achievement::ClearPendingCompletion() {
    m_dirty = false;
    m_pendingCompletion = 0;
}

// --- Texts ---

std::string Achievement::Title() const { return PQLanguage::GetText(m_titleStringId); }
std::string Achievement::Info() const { return PQLanguage::GetText(m_infoStringId); }

} // namespace Zephrun
