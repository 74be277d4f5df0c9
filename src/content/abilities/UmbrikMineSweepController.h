#pragma once

#include "content/abilities/PendingKills.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class PlayerStateWriter;
class TrackObstacle;
class UmbrikAttack;

// Umbrik's ability: every roll sends a projectile down the lane. It kills the first enemy that it meets, or
// sets off a mine, whose explosion spreads to the mines and enemies nearby.
class UmbrikMineSweepController : public MonoSingleton<UmbrikMineSweepController> {
    REFLECTED
public:
    void SpawnAttack();

    // The projectile calls these.
    void BlastEnemy(Enemy& enemy);
    void BlastMine(TrackObstacle& mine);
    void DestroyAttack(UmbrikAttack& attack);

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_OnEnterRoll();
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { CancelAll(); }
    void Event_ChangeZone() { CancelAll(); }

    void SetOffMinesNear(const TrackObstacle& mine, const KillWave& wave);
    void CancelAll();

    float m_mainEffectDistance = 15; // the projectile's range
    float m_mineExplosionDistance = 15;
    float m_mineExplosionTime = 1; // the seconds in which an explosion covers that distance

    PendingKills m_mines;
    PendingEnemyKills m_enemies;
    std::vector<TrackObstacle*> m_obstaclesNear; // kept for its memory
};

} // namespace Zephrun
