#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class PlayerStateWriter;

// Stops a run for whatever interrupts it: the pause button, a dialog, another window or a hidden game.
// Resumes it after a countdown, and ends it when the player quits.
class PauseSystem : public MonoSingleton<PauseSystem> {
    REFLECTED
public:
    // Stops game time and opens the pause page, below any dialog. Cancels a running countdown. Does nothing
    // outside a run and while a revive is on offer.
    void RequestPause(bool showQuitOption);
    // Pauses a run that the player has left, without offering to quit it. An open page or dialog prevents
    // that, and so does loading, so call this in every frame until the player is back.
    void PauseUnattendedRun();
    // Pauses a run under a dialog. The first dialog that opens causes this by itself. The start of a run
    // calls it too, because a dialog may have opened while the run was loading. Messages and the answers to
    // payments request their own pause, because they may have waited behind the offer of a revive.
    void PauseCoveredRun();
    // Starts the countdown once no dialog is open. Does nothing unless a run is paused and no countdown is
    // running.
    void RequestUnpause();
    // Stops game time for one such countdown. Does not change IsPaused. Revives use this.
    void ForceUnpauseCountdown();
    // Ends the run with the reason "Cancelled". Does nothing during a countdown or outside a run.
    void RequestQuit();

    // Stays true during the countdown that ends a pause.
    bool IsPaused() const { return m_isPaused; }
    // Like IsPaused, but also safe where there is no pause system.
    static bool IsGamePaused() { return NotNull() && Instance()->m_isPaused; }
    // True while a countdown is running or waits for a dialog.
    bool IsUnpausing() const { return m_isUnpausing; }
    bool ShowQuitButton() const { return m_showQuitButton; }
    // The length of the countdown in seconds of real time.
    float UnpauseDuration() const { return m_unpauseDuration; }

protected:
    void OnStart() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OnSuspend(bool pause) override {
        m_isPauseDue |= pause;
        if (pause) PauseUnattendedRun();
    }

private:
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    Routine OpenPausePage();
    bool IsWaitingForResume() const;
    void StopCountdown();
    Routine Unpause();
    Routine RestoreTimeAfterRun();

    float m_unpauseDuration = 1;

    bool m_isPaused = false;
    bool m_isUnpausing = false;
    bool m_isPauseDue = false; // the run could not pause yet when the game was suspended
    bool m_showQuitButton = false;
    RoutineHandle m_unpausing;
};

} // namespace Zephrun
