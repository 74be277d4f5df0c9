#include "runner/collision/JumpDetectionController.h"

#include "content/placeables/Enemy.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "track/segments/ObstacleCollision.h"

namespace Zephrun {

DESCRIBE(JumpDetectionController, Component, m_collider, OnContactEnd)

void JumpDetectionController::OnStart() {
    using Stat = PlayerStats::GenericStat;
    m_character = Owner().GetInAncestors<Character>();
    m_nearVisitor.AddVisitor<Enemy>(
        [](Enemy&, Visitor&) { PlayerStats::IncreaseStatBy(Stat::JumpedEnemy, 1); });
    m_nearVisitor.AddVisitor<ObstacleCollision>(
        [](ObstacleCollision&, Visitor&) { PlayerStats::IncreaseStatBy(Stat::JumpedObstacle, 1); });
    m_radius = m_collider->radius();
}

void JumpDetectionController::OnFrame() {
    const TrackRunner* runner = m_character ? m_character->TrackRunner() : nullptr;
    if (!runner) return;
    // Taken from the character, because this object's own x and z would drift whenever the character tilts.
    const glm::vec3 position = m_character->CurrentPosition();
    Owner().SetPosition({position.x, runner->Position().y + m_radius, position.z});
}

void JumpDetectionController::OnContactEnd(Collider& other) {
    const Character* character = m_character.Get();
    if (!character || character != Team::RunningCharacter()) return;
    if (!character->EnableInput() || character->IsDebugInvincible()) return;
    if (Visitable* hazard = Visitable::Find(other.Owner())) hazard->Accept(m_nearVisitor);
}

} // namespace Zephrun
