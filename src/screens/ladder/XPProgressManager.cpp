#include "screens/ladder/XPProgressManager.h"

#include "content/abilities/TurboCharger.h"
#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(XPProgressManager, MonoSingleton<XPProgressManager>, Event_OnPauseXP, Event_OnPauseCounterReset,
         Event_PlayerStateCreated, Event_PlayerStatePreLoadCompleteCheck, Event_PlayerStateLoadComplete,
         Event_DebugXPValueTweaked, Event_MenuSystemPageClosed, Event_StartRunning, m_initialProgressSpeed,
         m_progressAcceleration)

// --- Multipliers as texts ---

int32_t XPProgressManager::LevelMultiplierAsPercentageInt(float multiplier) {
    return static_cast<int32_t>((multiplier - 1) * 100);
}
std::string XPProgressManager::LevelMultiplierAsPercentageString(float multiplier) {
    return Format("+{0:,}%", LevelMultiplierAsPercentageInt(multiplier));
}
std::string XPProgressManager::GlobalMultiplierAsPercentageString() {
    return LevelMultiplierAsPercentageString(PlayerState::Instance()->GlobalMultiplier);
}

std::string XPProgressManager::LevelMultiplierAsMultiplierString(float multiplier) {
    return Format("x{0:,}", multiplier);
}
std::string XPProgressManager::GlobalMultiplierAsMultiplierString() {
    return LevelMultiplierAsMultiplierString(PlayerState::Instance()->GlobalMultiplier +
                                             TurboCharger::GetCurrentTurboChargeAdditionalMultiplier());
}

// --- The shown XP ---

float XPProgressManager::ProgressBarValue() const {
    using Ladder = ProgressLadderManager;
    const int32_t level = Ladder::GetLevelForXp(static_cast<int32_t>(m_currentExperience));
    const int32_t start = Ladder::GetStartOfLevel(level);
    const int32_t end = Ladder::GetXpForLevel(level);
    if (m_levelUpPending || end == start) return 1; // the end of the ladder spans no XP
    return (m_currentExperience - static_cast<float>(start)) / static_cast<float>(end - start);
}

void XPProgressManager::OnFrame() {
    const PlayerState* profile = PlayerState::Instance();
    if (m_bPaused || !profile) return;
    const int32_t shownLevel = ProgressLadderManager::GetLevelForXp(profile->ProgressLadderAnimatedXPAmount);
    const int32_t cap = ProgressLadderManager::GetXpForLevel(shownLevel);
    const int32_t target = std::min(cap, profile->XP);
    const auto hasReached = [this](int32_t xp) { return static_cast<int32_t>(m_currentExperience) >= xp; };
    if (hasReached(target)) {
        m_timeIncreasingXP = 0;
    } else {
        m_timeIncreasingXP += Time::Delta();
        m_currentProgressSpeed += m_timeIncreasingXP * m_progressAcceleration;
        m_currentExperience += m_currentProgressSpeed * Time::Delta();
        if (hasReached(target)) {
            m_currentExperience = static_cast<float>(target);
            m_currentProgressSpeed = m_initialProgressSpeed;
        }
    }
    m_levelUpPending = hasReached(cap) && cap != ProgressLadderManager::GetMaxXP();
}

// --- Events ---

void XPProgressManager::OnEnable() {
    PQEventDispatch::RegisterInterest(EventNames::OnPauseXP, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPauseCounterReset, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStatePreLoadCompleteCheck, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::DebugXPValueTweaked, this);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemPageClosed, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

// Requests are counted, because several prizes may be revealed at once.
void XPProgressManager::Event_OnPauseXP(bool paused) {
    m_pauseRequestCounter = std::max(m_pauseRequestCounter + (paused ? 1 : -1), 0);
    m_bPaused = m_pauseRequestCounter > 0;
}

void XPProgressManager::Event_OnPauseCounterReset() {
    m_pauseRequestCounter = 0;
    m_bPaused = false;
}

void XPProgressManager::Event_PlayerStateCreated(PlayerStateWriter&) { m_bPaused = false; }

// The ladder may have become shorter since the profile was saved.
void XPProgressManager::Event_PlayerStatePreLoadCompleteCheck(const PlayerState& state) {
    if (state.XP <= ProgressLadderManager::GetMaxXP()) return;
    PlayerStateWriter writer("XP Load Adjusted");
    writer.PlayerState.SetXP(ProgressLadderManager::GetMaxXP());
    const float multiplier = ProgressLadderManager::GetGlobalMultiplierForLevel(state.GetXPLevel());
    if (state.GlobalMultiplier < multiplier) writer.PlayerState.SetGlobalMultiplier(multiplier);
    PQEventDispatch::GenerateEvent(EventNames::OnIncreaseXPLevel);
    writer.Dispose();
}

void XPProgressManager::Event_PlayerStateLoadComplete(const PlayerState& state) {
    m_bPaused = false;
    m_levelUpPending = false;
    m_currentExperience =
        static_cast<float>(std::min(state.ProgressLadderAnimatedXPAmount, ProgressLadderManager::GetMaxXP()));
}

void XPProgressManager::Event_DebugXPValueTweaked() {
    if (const PlayerState* profile = PlayerState::Instance()) Event_PlayerStateLoadComplete(*profile);
}

void XPProgressManager::Event_MenuSystemPageClosed(MenuPage&) {
    const PlayerState* profile = PlayerState::Instance();
    MenuSystem& menus = *MenuSystem::Instance();
    if (!profile || menus.NextPageID() != MenuPageIdentifier::landing) return;
    const int32_t shownLevel = ProgressLadderManager::GetLevelForXp(profile->ProgressLadderAnimatedXPAmount);
    if (shownLevel >= profile->GetXPLevel()) return;
    menus.MoveToPage(MenuPageIdentifier::progressLadder);
    m_levelUpShownSinceLastRun = true;
}

} // namespace Zephrun
