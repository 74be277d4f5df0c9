#pragma once

#include "track/segments/TrackPlaceable.h"

namespace Zephrun {

// An obstacle that the runner jumps over, rolls under, avoids or smashes. Its colliders are in child objects
// named "hardcolliders" and "softcolliders", each with an `ObstacleCollision`.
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
    // Which lanes the obstacle covers. `Single` covers only its own lane.
    enum class Placement { Single = 0, DoubleLeft = 1, DoubleRight = 2, DoubleSides = 3, Triple = 4 };
    static constexpr std::string_view HardCollidersObjectName = "hardcolliders";
    static constexpr std::string_view SoftCollidersObjectName = "softcolliders";

    // Spawns a pooled copy of a zone's model as a child of `parent`. Returns null if the model has no pool.
    static TrackObstacle* SpawnAndPlaceObstacleLike(const TrackObstacle& model, Object& parent,
                                                    const glm::vec3& position, const glm::quat& rotation);
    const vxPrefabPool::PoolIdentifier& Pool() const { return m_pool; }
    void SetPool(const vxPrefabPool::PoolIdentifier& pool) { m_pool = pool; }

    // Called when the runner smashes the obstacle.
    void Kill(bool giveScore);

    // Whether this model can be used for a template obstacle with these properties.
    bool Matches(Type type, Placement placement, TrackPiece::Lane lane) const {
        return m_type == type && m_placement == placement &&
               (m_lane == lane || m_lane == TrackPiece::Lane::Any);
    }
    bool Covers(TrackPiece::Lane lane) const;
    // Whether it is part of the track's shape. Such obstacles are skipped when an area is cleared.
    bool IsPartOfGround() const;
    bool IsThreat() const override { return !IsPartOfGround(); }
    GroundVariant Variant() const { return {m_isOnlyOverGround, m_isOnlySecondLevel, m_isTransitionGround}; }

    Type m_type = Type::Block;
    Placement m_placement = Placement::Single;

protected:
    vxPrefabPool& Pools() const override;

private:
    bool m_isOnlyOverGround = false;
    bool m_isOnlySecondLevel = false;
    bool m_isTransitionGround = false;
    vxPrefabPool::PoolIdentifier m_pool; // set on a model: the pool of its copies
};

} // namespace Zephrun
