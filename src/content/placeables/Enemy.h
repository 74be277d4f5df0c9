#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"
#include "track/segments/TrackPiece.h"

namespace platform {
class Animator;
}

namespace Zephrun {

class EnemyAttack;
class TrackMovable;
class TrackObject;

// An enemy on the track. It hurts the runner on contact, and the runner can kill it. The static queries
// search the enemies that are alive, in spawn order. They replace the content of the caller's list.
class Enemy : public Component, public Visitable {
    REFLECTED
public:
    enum class Kind { Bee = 0, Crab = 1, Rollgrub = 2, BeeWithAttack = 3 };
    struct Closest {
        Enemy* Found = nullptr;
        float Distance = 0; // huge if none was found
    };

    static Enemy* Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent);
    // The name of the pool for this kind of enemy.
    std::string_view PoolName() const { return PoolOf(m_kind).Name(); }
    // Called while the runner is within the activation distance. Starts the animation that lets it move.
    void DistanceActivated();
    // Scores and counts the kill, and hides the enemy. Call it once for each enemy.
    void Kill();
    // Unregisters the enemy before it returns to its pool.
    void Clear();
    // Where kill effects are placed. May be null.
    Object* GetExplosionPoint() const;

    // No query finds an enemy that is hidden, for example after a revive or below the tether.
    // These two leave out an enemy that is exactly `distance` away. KillOverDistance returns its kill count.
    static int KillOverDistance(const glm::vec3& charPosition, float distance);
    static void GetEnemyWithinDistance(const glm::vec3& charPosition, float distance, TrackPiece::Lane lane,
                                       std::vector<Enemy*>& enemies);
    // These three include it. The angle is measured from `arcDir`; a zero direction accepts every angle.
    static void GetEnemiesWithinArc(const glm::vec3& charPosition, const glm::vec3& arcDir,
                                    float arcAngleDegrees, float distance, TrackPiece::Lane lane,
                                    std::vector<Enemy*>& enemies);
    static Closest GetClosestEnemyOfTypeInArc(const glm::vec3& charPosition, const glm::vec3& arcDir,
                                              float arcAngle, float distance, Kind enemyKind,
                                              TrackPiece::Lane lane);
    static Closest GetClosestEnemyOfType(const glm::vec3& charPosition, float distance, Kind enemyKind,
                                         TrackPiece::Lane lane);

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Kind m_kind = Kind::Bee;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    static PlaceablePool& PoolOf(Kind kind);
    static std::vector<Ref<Enemy>>& LiveEnemies();

    void PlayContactEffect();
    void Unregister();
    void ReportPassing();
    void StartAttackWhenNear();
    bool IsWithinArc(const glm::vec3& from, const glm::vec3& direction, float degrees, float distance,
                     TrackPiece::Lane lane) const;
    bool PassesFilters(TrackPiece::Lane lane) const;
    float SquaredDistanceTo(const glm::vec3& position) const;

    static inline PlaceablePool s_beePool{"EnemyBee"};
    static inline PlaceablePool s_crabPool{"EnemyCrab"};
    static inline PlaceablePool s_rollgrubPool{"EnemyRollgrub"};
    static inline PlaceablePool s_beeWithAttackPool{"EnemyBeeWithAttack"};

    Ref<Object> m_smashExplosionPoint;
    std::string m_deathEffect; // the pool of a ContactEffect; may be empty

    Ref<TrackMovable> m_movable;
    bool m_previousMovableWasMovingAwayFromCharater = false;
    Ref<TrackObject> m_trackObject;
    Ref<platform::Animator> m_animator;
    bool m_animatorStarted = false;
    Ref<EnemyAttack> m_eAttack;
};

} // namespace Zephrun
