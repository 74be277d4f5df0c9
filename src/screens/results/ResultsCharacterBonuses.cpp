#include "screens/results/ResultsCharacterBonuses.h"

#include "profile/characters/CharacterAbilityLevels.h"
#include "runner/character/CharacterInformationController.h"
#include "runner/character/Team.h"
#include "screens/team/BonusPercentage.h"

namespace Zephrun {

DESCRIBE(ResultsCharacterBonuses, Component, GatherInfoForBlocks, OnlyOneCharacter, Slot0_Active,
         Slot0_ScoreBonus, Slot0_ScoreBonusAsPercentageString, Slot0_GradientStart, Slot0_GradientEnd,
         Slot1_Active, Slot1_ScoreBonus, Slot1_ScoreBonusAsPercentageString, Slot1_GradientStart,
         Slot1_GradientEnd, Slot2_Active, Slot2_ScoreBonus, Slot2_ScoreBonusAsPercentageString,
         Slot2_GradientStart, Slot2_GradientEnd, m_criteriaLane)

void ResultsCharacterBonuses::GatherInfoForBlocks() {
    m_infoBlocks = {};
    m_numCharsThisLane = 0;
    const Team* team = Team::Instance();
    if (!team) return;
    for (std::size_t slot = 0; slot < m_infoBlocks.size(); ++slot) {
        m_infoBlocks[slot] = BlockFor(team->GetCharacterType(static_cast<TrackPiece::Lane>(slot)));
        if (m_infoBlocks[slot].m_active) ++m_numCharsThisLane;
    }
}

ResultsCharacterBonuses::BonusBlockInfo
ResultsCharacterBonuses::BlockFor(CharacterDefines::Type character) const {
    const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    if (character == CharacterDefines::Type::None || !abilities) return {};
    if (!abilities->ThisCriteriaAffectsScore(character, m_criteriaLane)) return {};

    BonusBlockInfo block;
    block.m_scoreBonus = abilities->GetUpgradableMultiplier(character, m_criteriaLane);
    block.m_active = block.m_scoreBonus != 0;
    const auto* controller = CharacterInformationController::Instance();
    if (const auto* information =
            controller ? controller->GetTeamSwapCharacterInformation(character) : nullptr) {
        block.m_gradientStart = information->m_gradientStart;
        block.m_gradientEnd = information->m_gradientEnd;
    }
    return block;
}

std::string ResultsCharacterBonuses::BonusBlockInfo::Percentage() const {
    return BonusPercentage(m_scoreBonus);
}

} // namespace Zephrun
