#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class MenuPage;
class PlayerState;
class PlayerStateWriter;

// Animates the player's XP for the pages that show it. The number climbs towards the player's XP, but stops
// at each new level until the ladder's page has celebrated it. The manager opens that page when the player
// returns to the landing page.
class XPProgressManager : public MonoSingleton<XPProgressManager> {
    REFLECTED
public:
    // --- Score multipliers as texts. The profile must be loaded. ---

    // 25 for 1.25. The fraction is cut off, so 1.15, which is slightly less as a float, gives 14.
    static int32_t LevelMultiplierAsPercentageInt(float multiplier);
    // "+50%" for 1.5.
    static std::string LevelMultiplierAsPercentageString(float multiplier);
    static std::string GlobalMultiplierAsPercentageString();
    // "x1.5" for 1.5.
    static std::string LevelMultiplierAsMultiplierString(float multiplier);
    static std::string GlobalMultiplierAsMultiplierString();

    // True if the ladder's page was opened for a new level since the last run started. Pop-ups then wait.
    static bool LevelUpShownSinceLastRun() { return NotNull() && Instance()->m_levelUpShownSinceLastRun; }

    // True while a new level waits for the ladder's page.
    bool LevelUpPending() const { return m_levelUpPending; }
    // The XP that the pages show.
    float ProgressBarCurrentExperience() const { return m_currentExperience; }
    // The shown part of the level, from 0 to 1. It is 1 while a new level waits, and at the end of the
    // ladder.
    float ProgressBarValue() const;

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void Event_OnPauseXP(bool paused);
    void Event_OnPauseCounterReset();
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStatePreLoadCompleteCheck(const PlayerState& state);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_DebugXPValueTweaked();
    void Event_MenuSystemPageClosed(MenuPage& page);
    void Event_StartRunning() { m_levelUpShownSinceLastRun = false; }

    // In XP per second. The speed grows during a climb.
    float m_initialProgressSpeed = 50;
    float m_progressAcceleration = 50;
    float m_currentProgressSpeed = 1;
    float m_currentExperience = 0;
    float m_timeIncreasingXP = 0;
    bool m_bPaused = false;
    int32_t m_pauseRequestCounter = 0;
    bool m_levelUpPending = false;
    bool m_levelUpShownSinceLastRun = false;
};

} // namespace Zephrun
