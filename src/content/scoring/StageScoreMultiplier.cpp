#include "content/scoring/StageScoreMultiplier.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(StageScoreMultiplier, MonoSingleton<StageScoreMultiplier>, m_possibleCriterias,
         m_possibleMultipliers, m_possibleCriteriasDescriptions, m_duration, Event_StartRunning,
         Event_EnterTunnel, Event_ExitTunnel)

void StageScoreMultiplier::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
}

void StageScoreMultiplier::OnFrame() { m_durationLeft = std::max(m_durationLeft - Time::Delta(), 0.0f); }

float StageScoreMultiplier::GetCurrentMultiplier(Criteria criteria) const {
    return criteria == m_currentScoringBonusCriteria && m_durationLeft > 0 ? m_currentScoringBonusMultiplier
                                                                           : 1;
}

// The first stage has no bonus, and must not be reported with that of the last run.
void StageScoreMultiplier::Event_StartRunning() {
    m_currentScoringBonusCriteria.reset();
    m_currentScoringBonusMultiplier = 1;
    m_currentCriteriaStringIdentifier = {};
}

void StageScoreMultiplier::Event_EnterTunnel() {
    const auto index =
        static_cast<std::size_t>(Random::Range(0, static_cast<int>(m_possibleCriterias.size())));
    m_nextScoringBonusCriteria = m_possibleCriterias.at(index);
    m_nextScoringBonusMultiplier = m_possibleMultipliers.at(index);
    m_nextCriteriaStringIdentifier = m_possibleCriteriasDescriptions.at(index);
}

void StageScoreMultiplier::Event_ExitTunnel() {
    m_currentScoringBonusCriteria = std::exchange(m_nextScoringBonusCriteria, std::nullopt);
    m_currentScoringBonusMultiplier = std::exchange(m_nextScoringBonusMultiplier, 1.0f);
    m_currentCriteriaStringIdentifier = m_nextCriteriaStringIdentifier;
    m_durationLeft = m_duration;
}

} // namespace Zephrun
