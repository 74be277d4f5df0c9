#include "screens/results/ResultsPage.h"

#include "content/scoring/Scoring.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "screens/results/ResultsRunState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/Vendor.h"
#include "store/events/Event.h"

namespace Zephrun {

namespace {

int64_t RunScoreFrom(Scoring::ScoreCriteria criteria) {
    const Scoring* scoring = Scoring::Instance();
    return scoring ? scoring->GetTotalScoreFromCriteria(criteria) : 0;
}

int32_t RingsBankedInRun() {
    return static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::RingsBanked_Run));
}

} // namespace

// --- Score ---

int64_t ResultsPage::ScoreValue() const {
    if (m_theEvent) {
        // Not every event has a leaderboard.
        const bool isDaily = m_theEvent->EventClassification() == EventDefinition::Classification::Daily;
        return !isDaily && m_theEvent->GetLeaderboard() ? m_theEvent->GetLocalPlayerScore()
                                                        : m_theEvent->PlayerProgress();
    }
    const Scoring* scoring = Scoring::Instance();
    return scoring ? scoring->GetTotalScore() : 0;
}

int64_t ResultsPage::ScoreValueFromDistance() const {
    return RunScoreFrom(Scoring::ScoreCriteria::DistanceCovered);
}
int64_t ResultsPage::ScoreValueFromEnemies() const {
    return RunScoreFrom(Scoring::ScoreCriteria::EnemiesDestroyed);
}
int64_t ResultsPage::ScoreValueFromCombo() const { return RunScoreFrom(Scoring::ScoreCriteria::Combo); }
int64_t ResultsPage::ScoreValueFromOthers() const {
    return ScoreValue() - ScoreValueFromDistance() - ScoreValueFromEnemies() - ScoreValueFromCombo();
}

int64_t ResultsPage::PreviousBestScore() const {
    const Scoring* scoring = Scoring::Instance();
    return scoring ? scoring->PreviousBestScore() : 0;
}

std::string ResultsPage::DistanceValueAsString() const {
    return Format("{0:,}米", PlayerStats::GetStat(PlayerStats::Stat::DistanceRun_Run));
}

// --- Multiplier ---

bool ResultsPage::MultiplierNeeded() const { return !m_theEvent || m_theEvent->HasScoreCriteria(); }

float ResultsPage::GlobalMultiplier() const {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return 0;
    const Scoring* scoring = Scoring::Instance();
    return profile->GlobalMultiplier + (scoring ? scoring->TurboBoostScoreForThisRunOnly() : 0);
}

std::string ResultsPage::GlobalMultiplierAsPercentageString() const {
    return PlayerState::Instance() ? XPProgressManager::GlobalMultiplierAsPercentageString() : "0";
}

bool ResultsPage::HasLevelMultiplier() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile && XPProgressManager::LevelMultiplierAsPercentageInt(profile->GlobalMultiplier) > 0;
}

std::string ResultsPage::GlobalMultiplierAsMultiplier() const { return Format("x{0:,}", GlobalMultiplier()); }

std::string ResultsPage::RunMultiplierAsString() const {
    return Format("x{0:,}", GlobalMultiplier() + SpriteMultiplierValue());
}

int32_t ResultsPage::PlayerLevel() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? ProgressLadderManager::GetShownLevelForXp(profile->XP) : 0;
}

std::string ResultsPage::PlayerLevelAsString() const {
    if (!PlayerState::Instance()) return "Level 99 Multiplier";
    return Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_LEVEL_MULTIPLIER), PlayerLevel());
}

std::string ResultsPage::SpriteBonus::Percentage() const { return Format("+{0:,}%", Factor * 100); }

// --- Rings ---

std::string ResultsPage::SpriteRingsValueAsMultiplier() const { return Format("x{0:,}", SpriteRingsValue()); }

int32_t ResultsPage::RingsValue() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->Rings : 0;
}

int32_t ResultsPage::PreviousRingsValue() const {
    return PlayerState::Instance() && PlayerStats::NotNull() ? RingsValue() - RingsBankedInRun() : 0;
}

int32_t ResultsPage::RingsBankedValue() const {
    return RingsBankedInRun() * ResultsRunState::Instance().m_ringDisplayTotalMultiplier;
}

int32_t ResultsPage::KRRThisRun() const {
    return static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_Run));
}

bool ResultsPage::DidCollectRings() const { return RingsBankedInRun() > 0; }

bool ResultsPage::CanWatchAdvertToDoubleRings() const {
    return !ResultsRunState::Instance().m_watchedAdvertToDoubleRings &&
           Vendor::CanPurchaseWithIncentivisedVideoAd();
}

// --- Live event ---

std::string ResultsPage::EventTitle() const { return m_theEvent ? m_theEvent->Title() : std::string(); }
std::string ResultsPage::EventInfo() const { return m_theEvent ? m_theEvent->Info() : std::string(); }
std::string ResultsPage::EventGoal() const { return m_theEvent ? m_theEvent->Goal() : std::string(); }
int64_t ResultsPage::EventRunScore() const { return m_theEvent ? m_theEvent->RunScore() : 0; }

std::shared_ptr<Picture> ResultsPage::EventImage() const {
    return m_theEvent ? m_theEvent->Image() : nullptr;
}

bool ResultsPage::HasEventProgress() const { return m_theEvent && m_theEvent->GetNumProgressRewards() > 0; }

float ResultsPage::EventProgress() const { return m_theEvent ? m_theEvent->PercentageComplete() / 100 : 0; }

std::string ResultsPage::EventProgressAsString() const {
    if (!m_theEvent) return {};
    return Format("{0:,} / {1:,}", m_theEvent->Progress(), m_theEvent->Target());
}

int32_t ResultsPage::EventRank() const {
    const bool isRanking =
        m_theEvent && m_theEvent->EventClassification() == EventDefinition::Classification::Ranking;
    int32_t rank = 0, players = 0;
    if (isRanking) m_theEvent->LocalPlayerRanking(rank, players);
    return rank;
}

bool ResultsPage::HasRisenInEvent() const { return HasEventRank() && m_theEvent->RankingChange() > 0; }

} // namespace Zephrun
