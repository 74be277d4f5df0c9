#pragma once

#include "core/pooling/vxPrefabPool.h"
#include "track/segments/GroundVariant.h"
#include "track/splines/BaseSpline.h"

namespace Zephrun {

// What one lane of a segment stands on. A zone brings models to copy; templates name the kind that they want.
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
    static constexpr float Width = 1.6f; // from lane to lane
    // From the middle of the road to that of a lane.
    static float Across(Lane lane) { return Width * (static_cast<float>(lane) - 1); }

    // An instance of a zone's model, to be given back with Despawn(); none when the model has no pool.
    static TrackPiece* SpawnPieceLike(const TrackPiece& model);
    void Despawn();
    const vxPrefabPool::PoolIdentifier& Pool() const { return m_pool; }
    void SetPool(const vxPrefabPool::PoolIdentifier& pool) { m_pool = pool; }

    Type PieceType() const { return m_type; }
    void SetPieceType(Type type) { m_type = type; }
    Lane PieceLane() const { return m_lane; } // `Any` for a model that fits them all
    void SetPieceLane(Lane lane) { m_lane = lane; }
    int Level() const { return m_level; } // at the start
    void SetLevel(int level) { m_level = level; }
    int LevelAtEnd() const { return m_level + LevelChange(m_type); }
    bool IsRail() const { return m_isRail; }
    void SetIsRail(bool isRail) { m_isRail = isRail; }
    bool IsGrapplex() const { return m_isGrapplex; }
    void SetIsGrapplex(bool isGrapplex) { m_isGrapplex = isGrapplex; }
    GroundVariant Variant() const { return {m_isOnlyOverGround, m_isOnlySecondLevel, m_isTransitionGround}; }

    // What a lane of a template asks of a model.
    struct Need {
        Type Shape;
        Lane In;
        bool IsRail = false;
        bool IsGrapplex = false;
    };
    bool Serves(const Need& need) const {
        return m_type == need.Shape && (m_lane == need.In || m_lane == Lane::Any) &&
               m_isRail == need.IsRail && m_isGrapplex == need.IsGrapplex;
    }
    // Of a kind that all zones share.
    bool IsCommon() const {
        return m_type == Type::Tunnel || m_type == Type::Empty || m_isRail || m_isGrapplex;
    }

    BaseSpline* Spline() const { return m_spline.Get(); }
    // A spline with a curve to run along; also to be asked of a model.
    bool HasPath() const;
    // All zero without a spline.
    LightweightTransform GetEndOfPiece() const;

    // Levels gained along a piece of the type.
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
    vxPrefabPool::PoolIdentifier m_pool; // of a model's instances
};

} // namespace Zephrun
