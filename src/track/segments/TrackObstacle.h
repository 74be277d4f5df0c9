#pragma once

#include "track/segments/TrackPlaceable.h"

namespace Zephrun {

// What stands in the runner's way: to be jumped, rolled under, avoided or smashed. Its colliders stand in
// child objects called "hardcolliders" and "softcolliders", each with an `ObstacleCollision`.
class TrackObstacle : public TrackPlaceable {
    REFLECTED
public:
    enum class Type {
        Block = 0,
        Low = 1,
        Medium = 2,
        High = 3,
        Trap = 4,
        HeightGapBlocker = 5,
        HalfHeightGapBlocker = 6,
        Mine = 7,
        DecorationNormalToRail = 8,
        DecorationRailToNormal = 9,
        DecorationNormalEndFall = 10
    };
    // The lanes that it covers beside its own.
    enum class Placement { Single = 0, DoubleLeft = 1, DoubleRight = 2, DoubleSides = 3, Triple = 4 };
    static constexpr std::string_view HardCollidersObjectName = "hardcolliders";
    static constexpr std::string_view SoftCollidersObjectName = "softcolliders";

    // An instance of a zone's model below the parent; none when the model has no pool.
    static TrackObstacle* SpawnAndPlaceObstacleLike(const TrackObstacle& model, Object& parent,
                                                    const glm::vec3& position, const glm::quat& rotation);
    const vxPrefabPool::PoolIdentifier& Pool() const { return m_pool; }
    void SetPool(const vxPrefabPool::PoolIdentifier& pool) { m_pool = pool; }

    // Smashed by the runner.
    void Kill(bool giveScore);

    // As a model, for a template's obstacle.
    bool Serves(Type type, Placement placement, TrackPiece::Lane lane) const {
        return m_type == type && m_placement == placement &&
               (m_lane == lane || m_lane == TrackPiece::Lane::Any);
    }
    bool Covers(TrackPiece::Lane lane) const;
    // Part of the track's shape: never cleared away.
    bool BelongsToTheGround() const;
    GroundVariant Variant() const { return {m_isOnlyOverGround, m_isOnlySecondLevel, m_isTransitionGround}; }

    Type m_type = Type::Block;
    Placement m_placement = Placement::Single;

protected:
    vxPrefabPool& Pools() const override;

private:
    bool m_isOnlyOverGround = false;
    bool m_isOnlySecondLevel = false;
    bool m_isTransitionGround = false;
    vxPrefabPool::PoolIdentifier m_pool; // of a model's instances
};

} // namespace Zephrun
