#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "profile/PlayerStats.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// One way to measure what the player does in a run. Missions and live events set their goals on it.
class MissionCriteria {
public:
    enum class CriteriaType : int32_t {
        CriteriaDistance = 0,
        CriteriaCollectRings = 1,
        CriteriaBankRings = 2,
        CriteriaScore = 3,
        CriteriaDestroyEnemy = 4,
        CriteriaDestroyBee = 5,
        CriteriaDestroyCrab = 6,
        CriteriaDestroyRollgrub = 7,
        CriteriaUseDash = 8,
        CriteriaDashDistance = 9,
        CriteriaUseRevive = 10,
        CriteriaChangeLanes = 11,
        CriteriaSwapCharacters = 12,
        CriteriaUseSprite = 13,
        CriteriaUseConsumableSprite = 14,
        CriteriaUseDurableSprite = 15,
        CriteriaJump = 16,
        CriteriaJumpObstacle = 17,
        CriteriaJumpEnemy = 18,
        CriteriaRoll = 19,
        CriteriaRollDistance = 20,
        CriteriaDropRings = 21,
        CriteriaUsedSpring = 22,
        CriteriaCollectOrbs = 23,
        CriteriaUsedPowerup = 24,
        CriteriaUsedDashpad = 25,
        CriteriaEnteredHoop = 26,
        CriteriaComboLength = 27,
        CriteriaUseGrapplex = 28,
        CriteriaGrapplexDistance = 29,
        CriteriaRailDistance = 30,
        CriteriaNearMiss = 31,
        CriteriaSmashObjectsDuringDash = 32,
        CriteriaUseMagnet = 33,
        CriteriaUseX2Multiplier = 34,
        CriteriaUseShield = 35,
        CriteriaCollectRingsWithMagnet = 36,
        CriteriaAvoidDamageDistance = 37,
        CriteriaUseEvolvedSprite = 38,
        CriteriaAccumulateCombo = 39,
        CriteriaDestroyMines = 40,
        CriteriaCharacterLevel = 41,
        CriteriaHitVorbek = 42,
    };

    const std::string& Key() const { return m_key; }
    const std::shared_ptr<Picture>& Image() const { return m_image; }
    LanguageStringIdentifier InfoStringId() const { return m_infoText; }
    LanguageStringIdentifier GoalStringId() const { return m_goalText; }
    CriteriaType Type() const { return m_type; }
    PlayerStats::Stat PlayerStat() const { return m_playerStat; }
    bool UsePlayerStat() const { return m_usePlayerStat; }
    // The localised templates; {0} stands for the target. Empty if no language table is loaded.
    std::string InfoText() const;
    std::string GoalText() const;

    // The current value in the run.
    int64_t GetProgress() const;
    // The value from which a goal counts that is set now.
    int64_t GetStartingProgress() const;
    // True if a goal counts the best value and not the growth.
    bool IsPeakCriteria() const { return m_type == CriteriaType::CriteriaComboLength; }
    // Negative, 0 or positive, by the order of the keys.
    int32_t CompareTo(const MissionCriteria& other) const { return m_key.compare(other.m_key); }

    REFLECTED_RECORD
    std::string m_key; // unique
    std::shared_ptr<Picture> m_image;
    LanguageStringIdentifier m_infoText{};
    LanguageStringIdentifier m_goalText{};
    CriteriaType m_type = CriteriaType::CriteriaDistance;
    PlayerStats::Stat m_playerStat = PlayerStats::Stat::DistanceRun_Run;
    bool m_usePlayerStat = true; // otherwise the type determines how the value is computed
};

} // namespace Zephrun
