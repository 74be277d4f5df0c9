#pragma once

#include "content/scoring/Scoring.h"
#include "ui/pages/OverlayPage.h"

namespace Zephrun {

class ComboScoreLabel;

// Shows the current combo chain: its length, its last action, each step's bonus and the time left. The page
// opens itself when a chain starts and closes when the chain breaks.
class ComboOverlay : public OverlayPage {
    REFLECTED
public:
    int32_t CurrentComboCount() const;
    float ComboTimer() const;           // seconds left
    float ComboTimerNormalised() const; // 0 to 1; 0 without a chain

    std::string ComboScoreDescription; // the localised name of the last action

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void ComboStartHandler(Scoring::ScoreCriteria criteria, int32_t score);
    void ComboIncreaseHandler(Scoring::ScoreCriteria criteria, int32_t score);
    void ComboLevelIncreaseHandler(int32_t level);
    void ComboEndHandler();
    void Event_StartBankRings();
    void Event_EndTeamSwap();

    Routine ListenToCombo();
    Routine HideForBanking();
    Routine ShowAfterSwap();
    void DescribeStep(Scoring::ScoreCriteria criteria, int32_t score);
    void ShowLabel();

    EventList m_onComboStart;
    EventList m_onComboIncrease;
    EventList m_onComboLevelIncrease;
    EventList m_onComboEnd;
    std::vector<Ref<ComboScoreLabel>> m_scoreLabels; // reused in turn
    std::size_t m_scoreLabelIndex = 0;               // the next one to use
    std::string m_scoreForLabel;
};

} // namespace Zephrun
