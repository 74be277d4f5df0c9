#pragma once

#include "core/values/Pair.h"
#include "presentation/boss/BossMineController.h"

#include <array>

namespace Zephrun {

class BossMine;
class BossMovementController;
class BossVorbekAnimationController;
class BossVorbekEffectsController;

// Fires mines at the markers on the track. It primes the markers that come within reach, and tells the
// animator how many there are. The animator decides when a mine leaves; see SMBMineFiring.
class BossVorbekWeaponController : public Component {
    REFLECTED
public:
    // --- Markers ---
    void AddMinePosition(BossMine& marker);
    // Also destroys the mine that was fired at the marker.
    void RemoveMinePosition(BossMine& marker);
    // Lets the mine that was fired at the marker fizzle out, if there is one.
    void FizzleMineOf(const BossMine& marker);
    // The unprimed marker that the runner reaches first, or null.
    BossMine* GetFirstUnprimedMine() const;
    void PrimeFirstForFiring();
    void KillFirstMine();
    bool HasPrimedMineReady() const { return !m_primedMines.empty(); }
    bool HasMultiplePrimedMineReady() const { return m_primedMines.size() > 1; }

    // --- Fired mines ---
    void FirePrimedMine();
    void AddToStagingQueue(BossMineController& mine, TrackPiece::Lane lane);
    void RemoveFromStagingQueue(BossMineController& mine);
    // Returns 0 for a mine that is not in the queue.
    int GetPositionInStagingQueue(const BossMineController& mine, TrackPiece::Lane lane) const;
    // Forgets the mine at once, and destroys its object after `seconds`.
    void DestroyMineController(BossMineController& mine, float seconds = 0);
    // The mine no longer ends with its marker.
    void ReleaseMine(const BossMineController& mine);

    // A marker comes within reach this many seconds before the runner gets to it.
    float RequiredFiringTime() const {
        return m_firingDuration + m_fallToGroundDuration + m_timeToDodgeMine + m_stagingPauseDuration;
    }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    using ActiveMine = Pair<Ref<BossMine>, Ref<BossMineController>>;

    void PrimeMinesWithin(float distance, float runnerZ);
    void DropMinesWithin(float distance, float runnerZ);

    std::vector<Ref<BossMine>> m_minePositions; // unprimed, in the order of their z
    std::vector<Ref<BossMine>> m_primedMines;   // the nearest first
    std::vector<ActiveMine> m_activeMines;
    Ref<BossMovementController> m_movementController;
    Ref<BossVorbekEffectsController> m_effectController;
    Ref<BossVorbekBehaviour> m_bossBehaviour;
    Ref<BossVorbekAnimationController> m_animationController;
    bool m_characterIsMoving = true;
    std::array<std::vector<Ref<BossMineController>>, 3> m_mineStagingQueue; // by lane, in order of arrival

    Ref<Object> m_permanentMine; // templates, like the next one
    Ref<Object> m_interactableMine;
    Ref<Object> m_mineEmittingBone;
    glm::vec3 m_mineEmittingOffset{0};

    // In seconds. BossMineController::Flight explains most of them.
    float m_firingDuration = 1;
    float m_fallToGroundDuration = 0.5f;
    float m_stagingPauseDuration = 1; // a reserve for the animator's delay
    float m_stagingYOffset = 1;
    float m_timeToDodgeMine = 1;
    float m_invalidTimeToDodgeMine = 1; // a marker that is primed for longer is dropped
    glm::vec3 m_firingRotations{0, 1, 0};
    float m_rotationTime = 1;
    Curve m_rotationCurve;
    Curve m_rotationCurve2;
    glm::vec3 m_queueOffset{0};
    float m_queueOffsetSmoothing = 0;
};

} // namespace Zephrun
