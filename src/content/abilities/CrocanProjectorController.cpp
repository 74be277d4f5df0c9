#include "content/abilities/CrocanProjectorController.h"

#include "content/abilities/RunnerWithAbility.h"
#include "content/placeables/ContactEffect.h"
#include "content/placeables/Enemy.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(CrocanProjectorController, Component, m_affectDistance, m_affectWaveTime, m_waveDetectionDuration,
         m_arcAngle, m_arcYAxisRotation, m_enemyDeathEffectName, m_enemyMarkEffectName, Event_OnEnterRoll,
         Event_EndRunning)

void CrocanProjectorController::OnStart() {
    m_enemiesInArc.reserve(PendingKills::Capacity);
    PQEventDispatch::RegisterInterest(EventNames::OnEnterRoll, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void CrocanProjectorController::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void CrocanProjectorController::Event_OnEnterRoll() {
    const Character* runner = RunnerWithAbility(*this, CharacterDefines::Type::Crocan);
    if (!runner || runner->MainTrackMovementController().IsRolling()) return;
    m_tracking = true;
    m_waveTimer = 0;
    const KillWave wave{runner->CurrentPosition(), m_affectDistance, m_affectWaveTime};
    for (Enemy* enemy : EnemiesInArc(*runner)) Mark(*enemy, wave.DelayFor(*enemy));
}

void CrocanProjectorController::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    m_tracking = false;
    m_enemiesMarkedForDeath.Clear();
}

void CrocanProjectorController::OnFrame() {
    if (m_tracking) {
        if (const Character* runner = RunnerWithAbility(*this, CharacterDefines::Type::Crocan))
            CatchNewcomers(*runner);
    }
    m_enemiesMarkedForDeath.Update(Time::Delta(), m_enemyDeathEffectName);
}

// The later an enemy enters the arc, the sooner it dies.
void CrocanProjectorController::CatchNewcomers(const Character& runner) {
    m_waveTimer += Time::Delta();
    m_tracking = m_waveTimer < m_waveDetectionDuration;
    const float delay = m_tracking ? m_affectWaveTime * (1 - m_waveTimer / m_waveDetectionDuration) : 0;
    for (Enemy* enemy : EnemiesInArc(runner)) {
        if (!m_enemiesMarkedForDeath.Contains(*enemy)) Mark(*enemy, delay);
    }
}

const std::vector<Enemy*>& CrocanProjectorController::EnemiesInArc(const Character& runner) {
    const Object& body = runner.Owner();
    const glm::vec3 direction = glm::angleAxis(glm::radians(m_arcYAxisRotation), body.Up()) * body.Forward();
    Enemy::GetEnemiesWithinArc(runner.CurrentPosition(), direction, m_arcAngle, m_affectDistance,
                               TrackPiece::Lane::Any, m_enemiesInArc);
    return m_enemiesInArc;
}

void CrocanProjectorController::Mark(Enemy& enemy, float delay) {
    m_enemiesMarkedForDeath.Add(enemy, delay);
    if (const Object* point = enemy.GetExplosionPoint()) ContactEffect::Play(m_enemyMarkEffectName, *point);
}

} // namespace Zephrun
