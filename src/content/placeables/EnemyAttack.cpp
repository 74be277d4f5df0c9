/*
 * Shows an attack for a limited time. Spawn sets the timer, and OnFrame counts it down and then
 * deactivates the attack's object, which Enemy::OnFrame reads as not attacking.
 */
#include "content/placeables/EnemyAttack.h"

#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(EnemyAttack, Component, m_attackDuration, m_attackPreLoadTime, m_attackRepresentation)

void EnemyAttack::Spawn() {
    if (m_attackRepresentation) m_attackRepresentation->SetActive(true);
    m_timer = m_attackDuration;
}

void EnemyAttack::Kill() {
    if (m_attackRepresentation) m_attackRepresentation->SetActive(false);
}

void EnemyAttack::OnFrame() {
    m_timer -= Time::Delta();
    // With the default duration, the largest float, subtracting a frame's time changes nothing, so
    // the attack does not time out.
    if (m_timer >= 0) return;
    Owner().SetActive(false);
    Kill();
}

} // namespace Zephrun
