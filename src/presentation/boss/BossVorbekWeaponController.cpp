#include "presentation/boss/BossVorbekWeaponController.h"

#include "core/log/PQOutput.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossMine.h"
#include "presentation/boss/BossMovementController.h"
#include "presentation/boss/BossVorbekAnimationController.h"
#include "presentation/boss/BossVorbekBehaviour.h"
#include "presentation/boss/BossVorbekEffectsController.h"
#include "runner/character/Team.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {
namespace {

constexpr float slowestRun = 0.001f;

float PositionZ(const Ref<BossMine>& marker) { return marker->Owner().Position().z; }

} // namespace

DESCRIBE(BossVorbekWeaponController, Component, m_permanentMine, m_interactableMine, m_mineEmittingBone,
         m_mineEmittingOffset, m_firingDuration, m_fallToGroundDuration, m_stagingPauseDuration,
         m_stagingYOffset, m_timeToDodgeMine, m_invalidTimeToDodgeMine, m_firingRotations, m_rotationTime,
         m_rotationCurve, m_rotationCurve2, m_queueOffset, m_queueOffsetSmoothing)

void BossVorbekWeaponController::OnCreate() {
    m_movementController = Get<BossMovementController>();
    m_effectController = Get<BossVorbekEffectsController>();
    m_bossBehaviour = Get<BossVorbekBehaviour>();
    m_animationController = Get<BossVorbekAnimationController>();
    // More than a track ever holds, so that a run does not allocate.
    constexpr std::size_t capacity = 64;
    m_minePositions.reserve(capacity);
    m_primedMines.reserve(capacity);
    m_activeMines.reserve(capacity);
    for (auto& queue : m_mineStagingQueue) queue.reserve(capacity);
}

void BossVorbekWeaponController::OnDestroy() {
    for (const ActiveMine& mine : m_activeMines) {
        if (mine.Second) Object::Destroy(&mine.Second->Owner());
    }
}

// --- Markers ---

void BossVorbekWeaponController::AddMinePosition(BossMine& marker) {
    const Ref<BossMine> added = &marker;
    m_minePositions.insert(std::ranges::lower_bound(m_minePositions, PositionZ(added), {}, PositionZ), added);
}

void BossVorbekWeaponController::RemoveMinePosition(BossMine& marker) {
    std::erase(m_minePositions, &marker);
    std::erase(m_primedMines, &marker);
    for (std::size_t i = m_activeMines.size(); i-- > 0;) {
        if (m_activeMines[i].First != &marker) continue;
        if (BossMineController* mine = m_activeMines[i].Second.Get())
            DestroyMineController(*mine);
        else
            m_activeMines.erase(m_activeMines.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void BossVorbekWeaponController::FizzleMineOf(const BossMine& marker) {
    for (const ActiveMine& active : m_activeMines) {
        // A mine that has hit the runner is inactive.
        if (active.First == &marker && active.Second && active.Second->IsActiveAndEnabled())
            return active.Second->FizzleOut();
    }
}

BossMine* BossVorbekWeaponController::GetFirstUnprimedMine() const {
    return m_minePositions.empty() ? nullptr : m_minePositions.front().Get();
}

void BossVorbekWeaponController::PrimeFirstForFiring() {
    m_primedMines.push_back(m_minePositions.front());
    KillFirstMine();
}

void BossVorbekWeaponController::KillFirstMine() { m_minePositions.erase(m_minePositions.begin()); }

void BossVorbekWeaponController::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!character) return;
    const float speed = character->CurrentBaseSpeed();
    const float runnerZ = character->CurrentPosition().z;
    PrimeMinesWithin(speed * RequiredFiringTime(), runnerZ);
    DropMinesWithin(speed * (RequiredFiringTime() - m_invalidTimeToDodgeMine), runnerZ);

    m_characterIsMoving = character->CurrentActualSpeed() > slowestRun;
    m_animationController->SetCanFire(m_characterIsMoving && HasPrimedMineReady());
    m_animationController->SetCanFireMultiple(m_characterIsMoving && HasMultiplePrimedMineReady());
}

void BossVorbekWeaponController::PrimeMinesWithin(float distance, float runnerZ) {
    while (const BossMine* marker = GetFirstUnprimedMine()) {
        const float ahead = marker->Owner().Position().z - runnerZ;
        if (ahead >= distance) return;
        if (ahead < 0)
            KillFirstMine();
        else
            PrimeFirstForFiring();
    }
}

// A mine fired at these markers would land too late for the runner to react.
void BossVorbekWeaponController::DropMinesWithin(float distance, float runnerZ) {
    while (HasPrimedMineReady() && PositionZ(m_primedMines.front()) - runnerZ < std::max(distance, 0.0f))
        m_primedMines.erase(m_primedMines.begin());
}

// --- Fired mines ---

void BossVorbekWeaponController::FirePrimedMine() {
    if (!m_movementController->Runner() || !Team::RunningCharacter() || !HasPrimedMineReady()) return;
    BossMine& marker = *m_primedMines.front();
    m_primedMines.erase(m_primedMines.begin());
    const TrackPiece::Lane lane = marker.Get<TrackObject>()->LaneOnSegment();
    if (static_cast<std::size_t>(lane) >= m_mineStagingQueue.size())
        return PQOutput::LogError("A boss mine's marker is on no lane, and gets no mine");

    const bool isInteractable = marker.Type() == BossMine::MineType::Interactable;
    const Object& source = isInteractable ? *m_interactableMine : *m_permanentMine;
    Object& object = source.Copy(BossLoader::ProjectilesHolder());
    object.PrepareSubtree();
    object.SetPose(m_mineEmittingBone->Position(), {1, 0, 0, 0});
    object.SetActive(true);
    BossMineController& mine = *object.Get<BossMineController>();
    AddToStagingQueue(mine, lane);
    mine.MineDestination = LightweightTransform(marker.Owner());
    mine.SourceBoss = m_mineEmittingBone;
    mine.SourceBossOffset = m_mineEmittingOffset;
    mine.BossBehaviour = m_bossBehaviour;
    mine.Lane = lane;
    mine.StartFiring({.FiringDuration = m_firingDuration,
                      .StagingHeight = m_stagingYOffset,
                      .FallToGroundDuration = m_fallToGroundDuration,
                      .TimeToDodgeMine = m_timeToDodgeMine,
                      .FiringRotations = m_firingRotations,
                      .RotationTime = m_rotationTime,
                      .RotationCurve1 = m_rotationCurve,
                      .RotationCurve2 = m_rotationCurve2,
                      .StagingQueueOffset = m_queueOffset,
                      .StagingQueueSmoothingTime = m_queueOffsetSmoothing});
    m_activeMines.push_back({&marker, &mine});
    m_effectController->TriggerFiringEffects();
}

void BossVorbekWeaponController::AddToStagingQueue(BossMineController& mine, TrackPiece::Lane lane) {
    m_mineStagingQueue[static_cast<std::size_t>(lane)].push_back(&mine);
}

void BossVorbekWeaponController::RemoveFromStagingQueue(BossMineController& mine) {
    for (auto& queue : m_mineStagingQueue) std::erase(queue, &mine);
}

int BossVorbekWeaponController::GetPositionInStagingQueue(const BossMineController& mine,
                                                          TrackPiece::Lane lane) const {
    const auto& queue = m_mineStagingQueue[static_cast<std::size_t>(lane)];
    const auto found = std::ranges::find(queue, &mine, &Ref<BossMineController>::Get);
    return found == queue.end() ? 0 : static_cast<int>(found - queue.begin());
}

void BossVorbekWeaponController::DestroyMineController(BossMineController& mine, float seconds) {
    ReleaseMine(mine);
    RemoveFromStagingQueue(mine);
    Object::Destroy(&mine.Owner(), seconds);
}

void BossVorbekWeaponController::ReleaseMine(const BossMineController& mine) {
    std::erase_if(m_activeMines, [&](const ActiveMine& active) { return active.Second.Get() == &mine; });
}

} // namespace Zephrun
