#include "profile/missions/MissionCriteria.h"

#include "content/scoring/Combo.h"
#include "profile/PlayerState.h"
#include "runner/character/Team.h"
#include "shell/text/PQLanguage.h"

DESCRIBE_ENUM(Zephrun::MissionCriteria::CriteriaType, CriteriaDistance, CriteriaCollectRings,
              CriteriaBankRings, CriteriaScore, CriteriaDestroyEnemy, CriteriaDestroyBee, CriteriaDestroyCrab,
              CriteriaDestroyRollgrub, CriteriaUseDash, CriteriaDashDistance, CriteriaUseRevive,
              CriteriaChangeLanes, CriteriaSwapCharacters, CriteriaUseSprite, CriteriaUseConsumableSprite,
              CriteriaUseDurableSprite, CriteriaJump, CriteriaJumpObstacle, CriteriaJumpEnemy, CriteriaRoll,
              CriteriaRollDistance, CriteriaDropRings, CriteriaUsedSpring, CriteriaCollectOrbs,
              CriteriaUsedPowerup, CriteriaUsedDashpad, CriteriaEnteredHoop, CriteriaComboLength,
              CriteriaUseGrapplex, CriteriaGrapplexDistance, CriteriaRailDistance, CriteriaNearMiss,
              CriteriaSmashObjectsDuringDash, CriteriaUseMagnet, CriteriaUseX2Multiplier, CriteriaUseShield,
              CriteriaCollectRingsWithMagnet, CriteriaAvoidDamageDistance, CriteriaUseEvolvedSprite,
              CriteriaAccumulateCombo, CriteriaDestroyMines, CriteriaCharacterLevel, CriteriaHitVorbek)

namespace Zephrun {

DESCRIBE_RECORD(MissionCriteria, m_key, m_image, m_infoText, m_goalText, m_type, m_playerStat,
                m_usePlayerStat)

std::string MissionCriteria::InfoText() const { return PQLanguage::GetText(m_infoText); }
std::string MissionCriteria::GoalText() const { return PQLanguage::GetText(m_goalText); }

int64_t MissionCriteria::GetProgress() const {
    if (m_usePlayerStat) return PlayerStats::GetStat(m_playerStat);
    switch (m_type) {
    case CriteriaType::CriteriaScore:
        return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0;
    case CriteriaType::CriteriaComboLength:
        return Combo::NotNull() ? Combo::Instance()->MaxComboAmountThisRun() : 0;
    case CriteriaType::CriteriaCharacterLevel: {
        const PlayerState* profile = PlayerState::Instance();
        if (!profile || !Team::RunningCharacter()) return 0;
        return profile->GetCharacterState(Team::Instance()->CurrentCharacterType()) + 1;
    }
    default:
        return 0;
    }
}

int64_t MissionCriteria::GetStartingProgress() const {
    using enum CriteriaType;
    const bool countsFromZero =
        m_type == CriteriaScore || m_type == CriteriaComboLength || m_type == CriteriaCharacterLevel;
    return countsFromZero ? 0 : GetProgress();
}

} // namespace Zephrun
