#include "presentation/boss/BossVorbekBehaviour.h"

#include "content/scoring/Scoring.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "presentation/boss/BossMovementController.h"
#include "presentation/boss/BossVorbekAnimationController.h"
#include "presentation/boss/BossVorbekEffectsController.h"
#include "presentation/boss/BossVorbekWeaponController.h"
#include "presentation/world/ZoneLighting.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(BossVorbekBehaviour, Component, m_offsetFromTrack, m_splineOffsetFromCharacter, m_movementSpeed,
         m_vorbekRenderable, m_stormLighting, m_introStartOffset, m_introTauntOffset, m_introInitialPause,
         StartBehaviour, OnMineHit, Event_StartRunning)

void BossVorbekBehaviour::OnCreate() {
    m_movementController = Get<BossMovementController>();
    m_animationController = Get<BossVorbekAnimationController>();
    m_weaponController = Get<BossVorbekWeaponController>();
    m_effectsController = Get<BossVorbekEffectsController>();
    // After all others, so that the runner is ready for the intro.
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Lowest);
}

BossVorbekWeaponController* BossVorbekBehaviour::WeaponController() const { return m_weaponController.Get(); }

BossMovementController* BossVorbekBehaviour::MovementController() const { return m_movementController.Get(); }

BossVorbekEffectsController* BossVorbekBehaviour::EffectsController() const {
    return m_effectsController.Get();
}

void BossVorbekBehaviour::OnStart() {
    m_movementController->SetEnabled(false);
    m_weaponController->SetEnabled(false);
    m_vorbekRenderable->SetActive(false);
}

void BossVorbekBehaviour::StartBehaviour() {
    if (!m_behaviour.IsRunning()) m_behaviour = StartRoutine(Behave());
}

Routine BossVorbekBehaviour::Behave() {
    while (!Team::RunningCharacter()) co_await NextFrame();
    Routine intro = FlyIn();
    co_await intro;

    m_weaponController->SetEnabled(true);
    m_movementController->LookAtCharacter();
    while (true) {
        m_movementController->MoveTo(m_splineOffsetFromCharacter, m_offsetFromTrack, m_movementSpeed);
        co_await NextFrame();
    }
}

Routine BossVorbekBehaviour::FlyIn() {
    // The runner speeds up while the boss is still out of sight.
    PQEventDispatch::GenerateEvent(EventNames::CutsceneFinished);
    if (m_stormLighting) m_stormLighting->Activate();
    co_await Seconds{m_introInitialPause};

    m_movementController->MoveToImmediate(0, m_introStartOffset);
    m_movementController->LookAtCharacter();
    m_movementController->SetEnabled(true);
    co_await NextStep(); // a frame can have no physics step, and only a step moves the boss
    m_vorbekRenderable->SetActive(true);
    m_effectsController->TriggerIntroStartEffects();

    do {
        m_movementController->MoveTo(0, m_introTauntOffset, m_movementSpeed);
        co_await NextFrame();
    } while (!m_movementController->IsAtDestination(0.1f));
    m_movementController->LookAtCharacter();
    m_animationController->TriggerIntro();
}

void BossVorbekBehaviour::OnMineHit() {
    m_animationController->TriggerTakeHit(Random::Range(0, 9999));
    m_effectsController->TriggerTakeHit();

    // A companion sprite can make a hit count several times in the statistics, but not in the score.
    const int32_t hits = SpriteInventory::GetEquippedFactor(&BossDamageMultiplier::GetMultiplier, 1);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::VorbekHit, hits);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::BossHit, hits);
    Scoring::AddScore(Scoring::ScoreCriteria::BossMine, 1);
}

} // namespace Zephrun
