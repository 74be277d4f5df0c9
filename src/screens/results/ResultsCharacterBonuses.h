#pragma once

#include "content/scoring/Scoring.h"
#include "platform/drawing/Color.h"

namespace Zephrun {

// Supplies the results page with the bonus that each member of the run's team gave to one part of the score.
class ResultsCharacterBonuses : public Component {
    REFLECTED
public:
    void GatherInfoForBlocks();

    bool OnlyOneCharacter() const { return m_numCharsThisLane == 1; }

    bool Slot0_Active() const { return m_infoBlocks[0].m_active; }
    float Slot0_ScoreBonus() const { return m_infoBlocks[0].m_scoreBonus; }
    std::string Slot0_ScoreBonusAsPercentageString() const { return m_infoBlocks[0].Percentage(); }
    platform::Color Slot0_GradientStart() const { return m_infoBlocks[0].m_gradientStart; }
    platform::Color Slot0_GradientEnd() const { return m_infoBlocks[0].m_gradientEnd; }

    bool Slot1_Active() const { return m_infoBlocks[1].m_active; }
    float Slot1_ScoreBonus() const { return m_infoBlocks[1].m_scoreBonus; }
    std::string Slot1_ScoreBonusAsPercentageString() const { return m_infoBlocks[1].Percentage(); }
    platform::Color Slot1_GradientStart() const { return m_infoBlocks[1].m_gradientStart; }
    platform::Color Slot1_GradientEnd() const { return m_infoBlocks[1].m_gradientEnd; }

    bool Slot2_Active() const { return m_infoBlocks[2].m_active; }
    float Slot2_ScoreBonus() const { return m_infoBlocks[2].m_scoreBonus; }
    std::string Slot2_ScoreBonusAsPercentageString() const { return m_infoBlocks[2].Percentage(); }
    platform::Color Slot2_GradientStart() const { return m_infoBlocks[2].m_gradientStart; }
    platform::Color Slot2_GradientEnd() const { return m_infoBlocks[2].m_gradientEnd; }

private:
    struct BonusBlockInfo {
        std::string Percentage() const;

        bool m_active = false;
        float m_scoreBonus = 0; // a factor: 1.25 is shown as +25%
        platform::Color m_gradientStart;
        platform::Color m_gradientEnd;
    };

    BonusBlockInfo BlockFor(CharacterDefines::Type character) const;

    Scoring::ScoreCriteria m_criteriaLane = Scoring::ScoreCriteria::Combo;
    std::array<BonusBlockInfo, 3> m_infoBlocks; // by team slot
    int32_t m_numCharsThisLane = 0;
};

} // namespace Zephrun
