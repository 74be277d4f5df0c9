#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class PlayerStateWriter;

// The dash meter and the dash. Orbs fill the meter, a double tap starts the dash, and the dash drains the
// meter. A dash pauses on turns and in tunnels, and ends only on safe ground.
class Dashing : public MonoSingleton<Dashing> {
    REFLECTED
public:
    enum class State : int32_t { Filling = 0, Charged = 1, Dashing = 2 };
    static constexpr float ChargeLimit = 100;

    // Also true while the dash is paused. False without an instance.
    static bool IsDashing() { return Instance() && Instance()->m_state == State::Dashing; }
    // True from the moment the meter is full until the dash starts. False without an instance.
    static bool IsCharged() { return Instance() && Instance()->m_state == State::Charged; }
    // A dash pauses on turns and in tunnels.
    bool IsPaused() const { return m_dashPausedAt != 0; }
    State CurrentState() const { return m_state; }
    float GetChargeProgress() const { return m_dashCharge / ChargeLimit; }
    // Whether a double tap would be accepted in the runner's current state.
    bool CanDash() const;
    // Whether a double tap would start a dash: the meter is full, and the runner's state and place allow it.
    bool IsReadyToDash() const;

    // Adds nothing unless the meter is filling. Returns the charge.
    float IncreaseCharge(float amount);
    void FillDashMeter();
    // Ends a dash at once and empties the meter. Unlike at the normal end of a dash, the enemies and
    // obstacles ahead stay, because a lesson needs them. Does nothing without a dash.
    void CancelDash();
    void DepleteDashMeter();
    void ResetState();

    // The dash starts as soon as the meter is full and the runner can dash.
    void RequestDash() { m_dashRequested = true; }
    // Also forgets a double tap of the last frame.
    void CancelRequest() { m_dashRequested = false; }
    // Also fills the meter.
    void RequestInstantDash() { m_instantDashRequested = true; }
    // Sprites do not extend these two kinds of dash. The final dash starts at the next revive.
    void RequestHeadStart() { m_doHeadStart = m_instantDashRequested = true; }
    void RequestFinalDash() { m_doFinalDash = true; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_StartRunning() { ResetState(); }
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { ResetState(); }
    void Event_ExitTunnel();
    void Event_StartTeamSwap();
    void Event_TeamSwapCharacterSelected();
    void Event_OnRevive();

    bool IsForcedStopNeeded() const;
    void UpdateCharged();
    void StartDash();
    void Drain();
    void Resume();
    void EndDash();
    void StopDash();
    bool UsesSprite() const { return !m_doFinalDash && !m_doHeadStart; }
    bool CanStartDashingAndClearRequestIfNeeded();
    bool IsSafeToStopDashing() const;

    float m_gracePeriodTime = 0; // seconds of safe ground that must lie ahead when the dash ends
    float m_lowChargeRemainingWarningThreshold = 0;
    float m_progressOnTurnBeforePausingDash = 0.15f;
    float m_extraChargeAwardedWhenPaused = 15;

    State m_state = State::Filling;
    float m_dashCharge = 0;
    float m_dashPausedAt = 0; // the charge with which the dash was paused, or 0
    bool m_dashRequested = false;
    bool m_instantDashRequested = false;
    bool m_doFinalDash = false;
    bool m_doHeadStart = false;
};

} // namespace Zephrun
