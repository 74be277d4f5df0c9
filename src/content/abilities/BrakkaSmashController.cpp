#include "content/abilities/BrakkaSmashController.h"

#include "content/abilities/RunnerWithAbility.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(BrakkaSmashController, Component, m_affectDistance, m_affectWaveTime, Event_OnGroundSlam,
         Event_EndRunning)

void BrakkaSmashController::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::OnGroundSlam, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void BrakkaSmashController::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void BrakkaSmashController::Event_OnGroundSlam() {
    if (const Character* runner = RunnerWithAbility(*this, CharacterDefines::Type::Brakka))
        m_kills.Add(KillWave{runner->CurrentPosition(), m_affectDistance, m_affectWaveTime});
}

void BrakkaSmashController::OnFrame() { m_kills.Update(Time::Delta(), PendingEnemyKills::SmashEffect); }

} // namespace Zephrun
