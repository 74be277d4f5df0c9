#pragma once

#include "content/placeables/PowerUp.h"
#include "core/systems/MonoSingleton.h"
#include "core/time/PQTime.h"

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;

// Decides at random which power-ups spawn. It also caps the premium rings (KRR), counts them, and pays the
// collected ones into the profile.
class PowerUpManager : public MonoSingleton<PowerUpManager> {
    REFLECTED
public:
    // Both rolls return nothing when no pick-up is to be placed.
    std::optional<PowerUp::Type> PickRandomPowerUp(bool isMainTrack, const PowerUp& source) const;
    std::optional<PowerUp::Type> PickKRROrBundles();
    // A fixed placement passes the same roll as a random one, so it appears with the chance of its own type.
    bool CanSpawnNoRandomPowerUp(PowerUp::Type newType, bool isMainTrack, const PowerUp& source);

    // These do nothing in a scene without the manager.
    static void KRRSpawned();
    static void KRRDespawned();
    static void KRRCollected();

    // Pays the premium rings that have been collected since the last payment, if there are any.
    void BankNewKorrinRings(PlayerStateWriter& writer);
    int KRRCollectedToday() const { return m_numKRRCollectedToday; }

    int m_krrMaxPerDay = 10;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_ResetRunning();
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_OnPlayerDeath(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    bool IsKRRCapReached() const;
    void StartNewDayIfDue();
    void BankKorrinRings(PlayerStateWriter& writer);

    float m_basePowerUpChancePercent = 5;
    float m_krrBaseChancePercent = 5;
    float m_ringsBigBundleChancePercent = 10;
    float m_ringsSmallBundleChancePercent = 15;
    int m_krrMaxPerRun = 2;
    int m_krrMaxPerSession = 5;

    int m_numKRRSOnTrack = 0;               // a collected one counts until its segment despawns
    PQTime::PQDateTime m_lastDaySpawnedKRR; // the start of the current 24 hours
    int m_numKRRCollectedToday = 0;
};

} // namespace Zephrun
