#pragma once

#include "core/pooling/vxPrefabPool.h"
#include "track/segments/GroundVariant.h"
#include "track/splines/BaseSpline.h"

namespace Zephrun {

// One lane of a segment: its ground and its spline. A zone provides the models that are copied, and a segment
// template names the type that it needs.
class TrackPiece : public Component {
    REFLECTED
public:
    enum class Type {
        Straight = 0,
        Gap = 1,
        Up = 2,
        Down = 3,
        TurnLeft = 4,
        TurnRight = 5,
        Tunnel = 6,
        HalfUp = 7,
        HalfDown = 8,
        TurnLeft2 = 9,
        TurnRight2 = 10,
        DownLeft = 11,
        DownRight = 12,
        SteepUp = 13,
        SteepHalfUp = 14,
        SteepDown = 15,
        SteepHalfDown = 16,
        Empty = 17
    };
    enum class Lane { Left = 0, Middle = 1, Right = 2, Any = 3 };
    static constexpr float Width = 1.6f; // the distance between two lanes
    // The x offset of a lane's centre from the middle of the road.
    static float LaneOffset(Lane lane) { return Width * (static_cast<float>(lane) - 1); }

    // Spawns a pooled copy of a zone's model, which the caller returns with Despawn(). Null if the model has
    // no pool.
    static TrackPiece* SpawnPieceLike(const TrackPiece& model);
    void Despawn();
    const vxPrefabPool::PoolIdentifier& Pool() const { return m_pool; }
    void SetPool(const vxPrefabPool::PoolIdentifier& pool) { m_pool = pool; }

    Type PieceType() const { return m_type; }
    void SetPieceType(Type type) { m_type = type; }
    Lane PieceLane() const { return m_lane; } // `Any` for a model that fits every lane
    void SetPieceLane(Lane lane) { m_lane = lane; }
    int Level() const { return m_level; } // the height level at the piece's start
    void SetLevel(int level) { m_level = level; }
    int LevelAtEnd() const { return m_level + LevelChange(m_type); }
    bool IsRail() const { return m_isRail; }
    void SetIsRail(bool isRail) { m_isRail = isRail; }
    bool IsGrapplex() const { return m_isGrapplex; }
    void SetIsGrapplex(bool isGrapplex) { m_isGrapplex = isGrapplex; }
    GroundVariant Variant() const { return {m_isOnlyOverGround, m_isOnlySecondLevel, m_isTransitionGround}; }

    // What a template's lane requires of a model.
    struct Requirement {
        Type Shape;
        Lane RequiredLane;
        bool IsRail = false;
        bool IsGrapplex = false;
    };
    bool Matches(const Requirement& required) const {
        return m_type == required.Shape && (m_lane == required.RequiredLane || m_lane == Lane::Any) &&
               m_isRail == required.IsRail && m_isGrapplex == required.IsGrapplex;
    }
    // Whether all zones share this kind of piece.
    bool IsCommon() const {
        return m_type == Type::Tunnel || m_type == Type::Empty || m_isRail || m_isGrapplex;
    }

    BaseSpline* Spline() const { return m_spline.Get(); }
    // Whether the piece has a spline with at least two knots. Also works on an inactive model.
    bool HasPath() const;
    // Returns an all-zero pose if there is no spline.
    LightweightTransform GetEndOfPiece() const;

    // The number of levels that a piece of this type climbs; negative if it descends.
    static int LevelChange(Type type);
    static bool IsSlope(Type type, bool onlyUp) {
        return onlyUp ? LevelChange(type) > 0 : LevelChange(type) != 0;
    }
    static bool IsTurn(Type type);

protected:
    void OnCreate() override;

private:
    Type m_type = Type::Straight;
    Lane m_lane = Lane::Left;
    int m_level = 0;
    bool m_isRail = false;
    bool m_isGrapplex = false;
    bool m_isOnlyOverGround = false;
    bool m_isOnlySecondLevel = false;
    bool m_isTransitionGround = false;
    Ref<BaseSpline> m_spline;
    vxPrefabPool::PoolIdentifier m_pool; // set on a model: the pool of its copies
};

} // namespace Zephrun
