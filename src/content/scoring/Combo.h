#pragma once

#include "content/scoring/Scoring.h"

namespace Zephrun {

// Turns chains of score events into bonus points. Each event refills the chain's time window, and every few
// events raise the level, and with it the bonus.
class Combo : public MonoSingleton<Combo> {
    REFLECTED
public:
    float ComboTimer() const { return m_currentComboTime; } // seconds left in the window
    float MaxComboTimer() const { return m_maxComboTime; }
    int32_t ComboCount() const { return m_totalComboCount; } // 0 without a chain
    int32_t ComboLevel() const { return m_currentLevel; }
    int32_t MaxComboAmountThisRun() const { return m_maxComboAmountThisRun; }

    // Invokes OnComboEnd even if there is no chain.
    void BreakCombo();
    // Freezes the window, so that a protected chain survives a death.
    void PauseTimer();
    // Refills a frozen window and lets it run again after a delay. The argument is ignored.
    void ResumeTimer(float timer);

    // Data files name the events that extend a chain: "EnemiesDestroyed, NearMiss".
    void SetComboCriteria(const std::string& names);

    // Both pass the event's criterion and its bonus points. The start is announced one frame late.
    FastAction<Scoring::ScoreCriteria, int32_t> OnComboStart;
    FastAction<Scoring::ScoreCriteria, int32_t> OnComboIncrease;
    FastAction<int32_t> OnComboLevelIncrease; // passes the new level
    FastAction<> OnComboEnd;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_ResetRunning();
    void Event_StartBankRings() { PauseTimer(); }
    void Event_EndTeamSwap();

    Routine ListenToScoring();
    Routine ResumeAfter(float seconds);
    void OnScoreAdded(Scoring::ScoreCriteria criteria, float quantity, int32_t points);
    void OnGameApplicationQuit();

    float m_comboLostBaseTime = 1;
    int32_t m_baseComboScore = 20;
    int32_t m_additionalComboScore = 5; // for each level
    int32_t m_numCombosPerLevel = 5;
    std::deque<bool> m_isComboCriteria = std::deque<bool>(Scoring::CriteriaCount);
    float m_protectionReviveTimer = 4;
    float m_tunnelResumeTimer = 3;

    int32_t m_totalComboCount = 0;
    int32_t m_currentLevelComboCount = 0;
    int32_t m_currentLevel = 0;
    float m_currentComboTime = 0;
    float m_maxComboTime = 0;
    int32_t m_maxComboAmountThisRun = 0;
    bool m_timerIsPaused = false;
    bool m_pendingComboStart = false;
    Scoring::ScoreCriteria m_pendingCriteria = Scoring::ScoreCriteria::Combo;
    int32_t m_pendingScore = 0;
};

} // namespace Zephrun
