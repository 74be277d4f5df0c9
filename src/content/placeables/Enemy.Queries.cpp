/*
 * Searches the list of live enemies by distance, lane, angle and kind. The static queries walk
 * LiveEnemies and combine a few small tests, with the cheap ones before the angle. Distances are
 * compared as squares, so the closest-enemy search takes a root only for its result.
 * KillOverDistance is the one search that changes the list while it walks it, because Kill
 * unregisters the enemy.
 */
#include "content/placeables/Enemy.h"

#include "track/segments/TrackObject.h"

#include <limits>

namespace Zephrun {
namespace {

// If either vector is zero there is no angle, and the offset counts as inside.
bool IsInArc(const glm::vec3& offset, const glm::vec3& direction, float degrees) {
    // The angle comes from the dot product divided by both lengths, so neither vector has to be
    // normalised. It is measured to either side of the direction: an offset of (1, 0, 1) against
    // (0, 0, 1) gives about 45 degrees, which passes for 60 and fails for 30.
    const float lengths = glm::length(offset) * glm::length(direction);
    if (lengths == 0) return true;
    // Rounding can push the quotient just past 1, where acos returns NaN and the comparison would
    // reject an enemy straight ahead. The clamp prevents that.
    return glm::degrees(std::acos(std::clamp(glm::dot(offset, direction) / lengths, -1.0f, 1.0f))) <= degrees;
}

} // namespace

float Enemy::SquaredDistanceTo(const glm::vec3& position) const {
    const glm::vec3 offset = Owner().Position() - position;
    return glm::dot(offset, offset);
}

bool Enemy::PassesFilters(TrackPiece::Lane lane) const {
    if (!m_trackObject || m_trackObject->m_laneValid || !Owner().IsActiveInHierarchy()) return false;
    return lane == TrackPiece::Lane::Any || m_trackObject->m_lane == lane;
}

bool Enemy::IsWithinArc(const glm::vec3& from, const glm::vec3& direction, float degrees, float distance,
                        TrackPiece::Lane lane) const {
    return PassesFilters(lane) && SquaredDistanceTo(from) <= distance * distance &&
           IsInArc(Owner().Position() - from, direction, degrees);
}

// This search ignores lanes and does not need a TrackObject, unlike those that use PassesFilters.
int Enemy::KillOverDistance(const glm::vec3& charPosition, float distance) {
    const std::vector<Ref<Enemy>>& enemies = LiveEnemies();
    int kills = 0;
    // The index advances only when the enemy survives. A kill moves the next enemy into the same
    // slot, and a range-based loop would be invalidated by the removal.
    for (std::size_t index = 0; index < enemies.size();) {
        Enemy& enemy = *enemies[index];
        if (enemy.Owner().IsActiveInHierarchy() &&
            enemy.SquaredDistanceTo(charPosition) < distance * distance) {
            enemy.Kill(); // removes it from the list
            ++kills;
        } else {
            ++index;
        }
    }
    return kills;
}

void Enemy::GetEnemyWithinDistance(const glm::vec3& charPosition, float distance, TrackPiece::Lane lane,
                                   std::vector<Enemy*>& enemies) {
    enemies.clear();
    for (const Ref<Enemy>& enemy : LiveEnemies()) {
        if (enemy->PassesFilters(lane) && enemy->SquaredDistanceTo(charPosition) < distance * distance)
            enemies.push_back(enemy.Get());
    }
}

void Enemy::GetEnemiesWithinArc(const glm::vec3& charPosition, const glm::vec3& arcDir, float arcAngleDegrees,
                                float distance, TrackPiece::Lane lane, std::vector<Enemy*>& enemies) {
    enemies.clear();
    for (const Ref<Enemy>& enemy : LiveEnemies()) {
        if (enemy->IsWithinArc(charPosition, arcDir, arcAngleDegrees, distance, lane))
            enemies.push_back(enemy.Get());
    }
}

Enemy::Closest Enemy::GetClosestEnemyOfTypeInArc(const glm::vec3& charPosition, const glm::vec3& arcDir,
                                                 float arcAngle, float distance, Kind enemyKind,
                                                 TrackPiece::Lane lane) {
    Enemy* closest = nullptr;
    float closestSquared = std::numeric_limits<float>::max();
    for (const Ref<Enemy>& enemy : LiveEnemies()) {
        if (!enemy->IsWithinArc(charPosition, arcDir, arcAngle, distance, lane)) continue;
        const float squared = enemy->SquaredDistanceTo(charPosition);
        // On a tie the enemy that comes first in the list stays.
        if (enemy->m_kind != enemyKind || squared >= closestSquared) continue;
        closest = enemy.Get();
        closestSquared = squared;
    }
    // If nothing matched, Found is null and Distance is the root of the largest float, about
    // 1.8e19. Callers must check Found.
    return {closest, std::sqrt(closestSquared)};
}

Enemy::Closest Enemy::GetClosestEnemyOfType(const glm::vec3& charPosition, float distance, Kind enemyKind,
                                            TrackPiece::Lane lane) {
    // The zero direction makes IsInArc accept every offset, so the arc of 0 degrees excludes
    // nothing.
    return GetClosestEnemyOfTypeInArc(charPosition, glm::vec3(0), 0, distance, enemyKind, lane);
}

} // namespace Zephrun
