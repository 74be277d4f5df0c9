#include "content/scoring/Combo.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "publisher/plugin/PQPluginController.h"

namespace Zephrun {

DESCRIBE(Combo, MonoSingleton<Combo>, m_comboLostBaseTime, m_baseComboScore, m_additionalComboScore,
         m_numCombosPerLevel, m_isComboCriteria, SetComboCriteria, m_protectionReviveTimer,
         m_tunnelResumeTimer, Event_ResetRunning, Event_StartBankRings, Event_EndTeamSwap)

void Combo::OnCreate() {
    MonoSingleton::OnCreate();
    PQPluginController::OnGameApplicationQuit() += {this, &Combo::OnGameApplicationQuit};
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::StartBankRings, this);
    PQEventDispatch::RegisterInterest(EventNames::EndTeamSwap, this);
    StartRoutine(ListenToScoring());
}

Routine Combo::ListenToScoring() {
    while (Scoring::IsNull()) co_await NextFrame();
    Scoring::Instance()->OnScoreAdded += {this, &Combo::OnScoreAdded};
}

void Combo::OnGameApplicationQuit() {
    PQPluginController::OnGameApplicationQuit() -= {this, &Combo::OnGameApplicationQuit};
    if (Scoring* scoring = Scoring::Instance()) scoring->OnScoreAdded -= {this, &Combo::OnScoreAdded};
    PQEventDispatch::UnregisterAllInterests(this);
}

void Combo::Event_ResetRunning() {
    m_maxComboAmountThisRun = 0;
    m_timerIsPaused = false;
    OnComboEnd.Invoke(); // the display; a chain that is left over ends with its window
}

// --- The chain ---

void Combo::SetComboCriteria(const std::string& names) {
    m_isComboCriteria.assign(Scoring::CriteriaCount, false);
    for (std::string_view rest = names; !rest.empty();) {
        const std::string_view name = TakeToken(rest, ',');
        const auto criteria = ParseEnum<Scoring::ScoreCriteria>(name);
        if (!criteria)
            throw InvalidArgumentError("There is no event \"" + std::string(name) + "\" to extend a combo");
        m_isComboCriteria[static_cast<std::size_t>(*criteria)] = true;
    }
}

void Combo::OnScoreAdded(Scoring::ScoreCriteria criteria, float, int32_t) {
    // The bonus itself is reported too, and must not extend the chain.
    const auto index = static_cast<std::size_t>(criteria);
    if (criteria == Scoring::ScoreCriteria::Combo || index >= m_isComboCriteria.size() ||
        !m_isComboCriteria[index])
        return;
    m_currentComboTime = m_maxComboTime =
        m_comboLostBaseTime +
        SpriteInventory::GetEquippedFactor(&ComboWindowBehaviour::GetExtraDuration, 0.0f);
    const int32_t bonus = Scoring::Instance()->AddSpecificScoreBeforeMultipliers(
        Scoring::ScoreCriteria::Combo, 1,
        static_cast<float>(m_baseComboScore + m_currentLevel * m_additionalComboScore));

    if (m_totalComboCount > 0) {
        OnComboIncrease.Invoke(criteria, bonus);
    } else {
        m_pendingComboStart = true;
        m_pendingCriteria = criteria;
        m_pendingScore = bonus;
    }
    ++m_totalComboCount;
    ++m_currentLevelComboCount;
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::ComboAccumulation, 1);
    m_maxComboAmountThisRun = std::max(m_maxComboAmountThisRun, m_totalComboCount);

    if (m_currentLevelComboCount < m_numCombosPerLevel) return;
    OnComboLevelIncrease.Invoke(++m_currentLevel);
    m_currentLevelComboCount = 0;
}

void Combo::OnFrame() {
    if (m_timerIsPaused) return;
    m_currentComboTime -= Time::Delta();
    if (m_pendingComboStart) {
        OnComboStart.Invoke(m_pendingCriteria, m_pendingScore);
        m_pendingComboStart = false;
    } else if (m_currentComboTime <= 0 && m_totalComboCount > 0) {
        BreakCombo();
    }
}

void Combo::BreakCombo() {
    OnComboEnd.Invoke();
    m_pendingComboStart = false;
    m_totalComboCount = m_currentLevelComboCount = m_currentLevel = 0;
    m_currentComboTime = m_maxComboTime = 0;
}

// --- Freezing the window ---

void Combo::PauseTimer() {
    StopRoutines();
    m_timerIsPaused = true;
}

void Combo::ResumeTimer(float) {
    if (!m_timerIsPaused) return;
    m_currentComboTime = m_maxComboTime;
    StartRoutine(ResumeAfter(m_protectionReviveTimer));
}

void Combo::Event_EndTeamSwap() { StartRoutine(ResumeAfter(m_tunnelResumeTimer)); }

Routine Combo::ResumeAfter(float seconds) {
    co_await Seconds(seconds);
    m_timerIsPaused = false;
}

} // namespace Zephrun
