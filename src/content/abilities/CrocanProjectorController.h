#pragma once

#include "content/abilities/PendingKills.h"

namespace Zephrun {

class Character;
class PlayerStateWriter;

// Crocan's ability: a new roll marks the enemies in an arc and kills them one after another. For a short
// time it also catches those that enter the arc. It belongs in his object tree.
class CrocanProjectorController : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_OnEnterRoll();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);

    void CatchNewcomers(const Character& runner);
    // The result is valid until the next call.
    const std::vector<Enemy*>& EnemiesInArc(const Character& runner);
    void Mark(Enemy& enemy, float delay);

    float m_affectDistance = 15;
    float m_affectWaveTime = 1; // the seconds in which the wave covers that distance
    float m_waveDetectionDuration = 1;
    float m_arcAngle = 360;       // the largest angle from the arc's direction, in degrees
    float m_arcYAxisRotation = 0; // turns that direction away from the runner's forward direction
    // Pools of ContactEffects. Both may be empty.
    std::string m_enemyDeathEffectName;
    std::string m_enemyMarkEffectName;

    bool m_tracking = false;
    float m_waveTimer = 0;
    PendingEnemyKills m_enemiesMarkedForDeath;
    std::vector<Enemy*> m_enemiesInArc;
};

} // namespace Zephrun
