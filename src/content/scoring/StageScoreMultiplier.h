#pragma once

#include "content/scoring/Scoring.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// The stage bonus: more points for one kind of event. It is drawn in each tunnel, whose page shows it, and
// holds from the tunnel's exit.
class StageScoreMultiplier : public MonoSingleton<StageScoreMultiplier> {
    REFLECTED
public:
    using Criteria = Scoring::ScoreCriteria;

    // Returns 1 unless the current bonus is for this criterion and has not run out.
    float GetCurrentMultiplier(Criteria criteria) const;
    std::optional<Criteria> GetCurrentCriteria() const { return m_currentScoringBonusCriteria; }
    LanguageStringIdentifier GetCurrentCriteriaStringIdentifier() const {
        return m_currentCriteriaStringIdentifier;
    }
    std::optional<Criteria> GetNextCriteria() const { return m_nextScoringBonusCriteria; }
    LanguageStringIdentifier GetNextCriteriaStringIdentifier() const {
        return m_nextCriteriaStringIdentifier;
    }
    float GetNextMultiplierValue() const { return m_nextScoringBonusMultiplier; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_StartRunning();
    void Event_EnterTunnel();
    void Event_ExitTunnel();

    // The three lists are parallel.
    std::vector<Criteria> m_possibleCriterias{Criteria::RingsCollected, Criteria::EnemiesDestroyed,
                                              Criteria::DistanceCovered, Criteria::Combo};
    std::vector<float> m_possibleMultipliers{2, 2, 2, 2};
    std::vector<LanguageStringIdentifier> m_possibleCriteriasDescriptions;
    float m_duration = 600000; // seconds

    std::optional<Criteria> m_currentScoringBonusCriteria;
    float m_currentScoringBonusMultiplier = 1;
    LanguageStringIdentifier m_currentCriteriaStringIdentifier{};
    std::optional<Criteria> m_nextScoringBonusCriteria;
    float m_nextScoringBonusMultiplier = 1;
    LanguageStringIdentifier m_nextCriteriaStringIdentifier{};
    float m_durationLeft = 0;
};

} // namespace Zephrun
