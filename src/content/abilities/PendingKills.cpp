#include "content/abilities/PendingKills.h"

#include "content/placeables/ContactEffect.h"
#include "content/placeables/Enemy.h"

namespace Zephrun {

void PendingKills::Add(TrackPlaceable& target, float delay) {
    const auto found =
        std::ranges::find_if(m_entries, [&](const Entry& entry) { return entry.IsFor(target); });
    if (found == m_entries.end())
        m_entries.push_back({&target, target.SpawnNumber(), delay});
    else
        found->TimeLeft = std::min(found->TimeLeft, delay);
}

bool PendingKills::Contains(const TrackPlaceable& target) const {
    return std::ranges::any_of(m_entries, [&](const Entry& entry) { return entry.IsFor(target); });
}

void PendingKills::Advance(float seconds) {
    for (Entry& entry : m_entries) entry.TimeLeft -= seconds;
}

TrackPlaceable* PendingKills::TakeDue() {
    while (true) {
        const auto next = std::ranges::min_element(m_entries, {}, &Entry::TimeLeft);
        if (next == m_entries.end() || next->TimeLeft > 0) return nullptr;
        const Entry due = *next;
        m_entries.erase(next);
        TrackPlaceable* target = due.Target.Get();
        if (target && due.IsFor(*target) && target->Owner().IsActiveInHierarchy()) return target;
    }
}

float KillWave::DelayFor(const Component& target) const {
    return Duration / Reach * glm::distance(Origin, target.Owner().Position());
}

// --- Enemies ---

void PendingEnemyKills::Kill(Enemy& enemy, std::string_view effect) {
    if (!enemy.Owner().IsActiveInHierarchy()) return;
    if (const Object* point = enemy.GetExplosionPoint()) ContactEffect::Play(effect, *point);
    enemy.Kill();
}

void PendingEnemyKills::Add(Enemy& enemy, float delay) { m_pending.Add(*enemy.Get<TrackPlaceable>(), delay); }

void PendingEnemyKills::Add(const KillWave& wave) {
    Enemy::GetEnemyWithinDistance(wave.Origin, wave.Reach, TrackPiece::Lane::Any, m_found);
    for (Enemy* enemy : m_found) Add(*enemy, wave.DelayFor(*enemy));
}

bool PendingEnemyKills::Contains(const Enemy& enemy) const {
    return m_pending.Contains(*enemy.Get<TrackPlaceable>());
}

void PendingEnemyKills::Update(float seconds, std::string_view effect) {
    m_pending.Advance(seconds);
    while (const TrackPlaceable* target = m_pending.TakeDue()) Kill(*target->Get<Enemy>(), effect);
}

} // namespace Zephrun
