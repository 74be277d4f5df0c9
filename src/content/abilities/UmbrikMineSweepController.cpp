#include "content/abilities/UmbrikMineSweepController.h"

#include "content/abilities/RunnerWithAbility.h"
#include "content/abilities/UmbrikAttack.h"
#include "content/placeables/ContactEffect.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

constexpr std::string_view sweepAttackPool = "UmbrikMineSweepAttack";
constexpr std::string_view mineExplosionPool = "WaveMineExplosion_PFX";

} // namespace

DESCRIBE(UmbrikMineSweepController, MonoSingleton<UmbrikMineSweepController>, m_mainEffectDistance,
         m_mineExplosionDistance, m_mineExplosionTime, Event_OnEnterRoll, Event_EndRunning, Event_ChangeZone)

void UmbrikMineSweepController::OnStart() {
    m_obstaclesNear.reserve(PendingKills::Capacity);
    PQEventDispatch::RegisterInterest(EventNames::OnEnterRoll, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ChangeZone, this);
}

void UmbrikMineSweepController::OnDestroy() {
    MonoSingleton::OnDestroy();
    PQEventDispatch::UnregisterAllInterests(this);
}

void UmbrikMineSweepController::OnFrame() {
    m_enemies.Update(Time::Delta(), PendingEnemyKills::SmashEffect);
    m_mines.Advance(Time::Delta());
    while (TrackPlaceable* mine = m_mines.TakeDue()) BlastMine(static_cast<TrackObstacle&>(*mine));
}

void UmbrikMineSweepController::CancelAll() {
    m_mines.Clear();
    m_enemies.Clear();
    if (vxPrefabPool* pools = TrackResourcesManager::ObjectPools())
        pools->DespawnPool(pools->GetPool(sweepAttackPool));
}

// --- The projectile ---

void UmbrikMineSweepController::Event_OnEnterRoll() {
    if (RunnerOfType(CharacterDefines::Type::Umbrik)) SpawnAttack();
}

void UmbrikMineSweepController::SpawnAttack() {
    const Character* runner = Team::RunningCharacter();
    if (!runner || !runner->CurrentSegment()) return;
    vxPrefabPool& pools = *TrackResourcesManager::ObjectPools();
    if (const Object* attack = pools.Spawn(pools.GetPool(sweepAttackPool)))
        attack->Get<UmbrikAttack>()->Initialize(m_mainEffectDistance);
}

void UmbrikMineSweepController::DestroyAttack(UmbrikAttack& attack) {
    TrackResourcesManager::ObjectPools()->Despawn(&attack.Owner());
}

// --- What it hits ---

void UmbrikMineSweepController::BlastEnemy(Enemy& enemy) {
    PendingEnemyKills::Kill(enemy, PendingEnemyKills::SmashEffect);
}

void UmbrikMineSweepController::BlastMine(TrackObstacle& mine) {
    if (!mine.Owner().IsActiveInHierarchy()) return;
    ContactEffect::Play(mineExplosionPool, mine.Owner());
    mine.Kill(true);
    const KillWave wave{mine.Owner().Position(), m_mineExplosionDistance, m_mineExplosionTime};
    SetOffMinesNear(mine, wave);
    m_enemies.Add(wave);
}

void UmbrikMineSweepController::SetOffMinesNear(const TrackObstacle& mine, const KillWave& wave) {
    const Character* runner = Team::RunningCharacter();
    const Track* track = runner ? runner->CurrentTrack() : nullptr;
    TrackSegment* segment = mine.Owner().GetInAncestors<TrackSegment>(Object::Include::Inactive);
    if (!track || !segment) return;
    track->GetObstaclesNear(*segment, wave.Origin, {.Distance = wave.Reach}, m_obstaclesNear);
    for (TrackObstacle* obstacle : m_obstaclesNear) {
        if (obstacle->m_type == TrackObstacle::Type::Mine) m_mines.Add(*obstacle, wave.DelayFor(*obstacle));
    }
}

} // namespace Zephrun
