/*
 * Switches the timed power-up modes on and off and counts them down. A mode is a bit in m_flags
 * plus a timer: its setter changes the flag, the equipped sprite's effect and the animation, and
 * on activation loads the timer. UpdateModeTimers() then lowers the timer each frame and calls the
 * setter again when time is up. ExpireModes() and BreakShield() shorten timers and leave the
 * ending to that same path.
 */
#include "runner/character/Character.h"

#include "content/abilities/Magnetizer.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "profile/SpriteInventory.h"

namespace Zephrun {

void Character::UpdateModeTimers() {
    // Lowers the timer through the reference, so asking also counts down. The test is strict: a
    // timer at 0 ends its mode with a frame time of 0.02, as it becomes -0.02, but not with a
    // frame time of 0.
    const auto runsOut = [](float& timer) {
        timer -= Time::Delta();
        return timer < 0;
    };
    // The flag is tested first, so the timer of an inactive mode stands still and its leftover
    // value does no harm.
    if (IsInMagnetMode() && runsOut(m_magnetModeTimer)) {
        SetMagnetMode(false, MagneticObject::All);
        // SetMagnetMode() announces the start but not the end, so the end is announced here.
        PQEventDispatch::GenerateEvent(EventNames::OnMagnetEnded);
    }
    if (IsInShieldMode() && runsOut(m_shieldModeTimer)) SetShieldMode(false);
    if (IsInScoreDoublerMode() && runsOut(m_scoreDoublerModeTimer)) SetScoreDoublerMode(false);
}

// The flags stay set, so each active mode ends in the next frame with its usual events.
void Character::ExpireModes() {
    m_magnetModeTimer = 0;
    m_shieldModeTimer = 0;
    m_scoreDoublerModeTimer = 0;
    m_scoreDoublerModeMaxTimeInverse = 0;
}

// The replaced instance is destroyed, so nothing else would turn off its magnet or its sprites.
void Character::TakeModesOf(const Character& runner) {
    m_flags = runner.m_flags;
    m_magnetModeTimer = runner.m_magnetModeTimer;
    m_shieldModeTimer = runner.m_shieldModeTimer;
    m_scoreDoublerModeTimer = runner.m_scoreDoublerModeTimer;
    // Copied with the timer, or the remaining fraction would jump: 4 seconds left of 10 give 4 *
    // 0.1 = 0.4 before and after the swap.
    m_scoreDoublerModeMaxTimeInverse = runner.m_scoreDoublerModeMaxTimeInverse;
    SetShieldActive(IsInShieldMode());
    if (IsInMagnetMode()) m_animationController.MagnetCollect();
    if (IsInShieldMode()) m_animationController.ShieldCollect();
    if (IsInScoreDoublerMode()) m_animationController.ScoreDoublerCollect();
    m_animationController.Reset(); // cancels the effects and sounds of picking them up
    // The flags have been copied by now, so for another character the next UpdateModeTimers()
    // finds expired modes and ends them.
    if (GetCharacterType() != runner.GetCharacterType()) ExpireModes();
}

void Character::SetMagnetMode(bool activate, MagneticObject magnetType) {
    SpriteInventory::SetEffectActive<RingMagnetDurationBehaviour>(activate);
    m_flags.Set(MagnetMode, activate);
    if (!activate) return m_animationController.MagnetExpire();
    m_animationController.MagnetCollect();
    PQEventDispatch::GenerateEvent(EventNames::OnMagnetActivated, magnetType);
    // Assigned, not added: a second magnet during the first restarts the full duration.
    m_magnetModeTimer =
        m_parameters->m_magnetModeDuration +
        SpriteInventory::GetEquippedFactor(&RingMagnetDurationBehaviour::GetExtraDuration, 0.0f);
}

void Character::SetShieldMode(bool activate) {
    SpriteInventory::SetEffectActive<ShieldDurationBehaviour>(activate);
    m_flags.Set(ShieldMode, activate);
    SetShieldActive(activate);
    if (!activate) return m_animationController.ShieldExpire();
    m_animationController.ShieldCollect();
    m_shieldModeTimer = m_parameters->m_shieldModeDuration +
                        SpriteInventory::GetEquippedFactor(&ShieldDurationBehaviour::GetExtraDuration, 0.0f);
}

void Character::SetShieldActive(bool active) {
    if (m_shieldObject) m_shieldObject->SetActive(active);
}

void Character::BreakShield() {
    // The minimum can only shorten the time. With a break time of 0.5, a shield with 5 seconds
    // left drops to 0.5, and one with 0.2 left keeps 0.2.
    m_shieldModeTimer = std::min(m_shieldModeTimer, m_parameters->m_shieldBreakTime);
}

void Character::SetScoreDoublerMode(bool activate) {
    using Behaviour = TwoTimesMultiplierDurationBehaviour;
    SpriteInventory::SetEffectActive<Behaviour>(activate);
    m_flags.Set(ScoreDoublerMode, activate);
    if (!activate) {
        m_animationController.ScoreDoublerExpire();
        PQEventDispatch::GenerateEvent(EventNames::DoubleScoreModeEnded);
        return;
    }
    m_animationController.ScoreDoublerCollect();
    m_scoreDoublerModeTimer = m_parameters->m_scoreDoublerModeDuration +
                              SpriteInventory::GetEquippedFactor(&Behaviour::GetDurationFactor, 0.0f);
    // Needs the full duration, so it follows the timer. A duration of 8 gives 0.125, and with 2
    // seconds left ScoreDoublerModeRemaining() returns 0.25.
    m_scoreDoublerModeMaxTimeInverse = 1 / m_scoreDoublerModeTimer;
    PQEventDispatch::GenerateEvent(EventNames::DoubleScoreModeStarted);
}

} // namespace Zephrun
