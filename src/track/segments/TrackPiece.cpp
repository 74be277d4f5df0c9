/*
 * Takes lane pieces from the track pools and returns them, finds the spline that a piece follows,
 * and derives slopes and turns from the piece type alone. The level change computed here feeds
 * LevelAtEnd() and IsSlope(), so a new sloping type has to be added to its switch.
 */
#include "track/segments/TrackPiece.h"

#include "platform/data/SceneReader.h"
#include "track/splines/LightWeightSpline.h"
#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::TrackPiece::Type, Straight, Gap, Up, Down, TurnLeft, TurnRight, Tunnel, HalfUp,
              HalfDown, TurnLeft2, TurnRight2, DownLeft, DownRight, SteepUp, SteepHalfUp, SteepDown,
              SteepHalfDown, Empty)
DESCRIBE_ENUM(Zephrun::TrackPiece::Lane, Left, Middle, Right, Any)

namespace Zephrun {
namespace {

// The constant exists only so that AddKind() runs during static initialisation.
[[maybe_unused]] const bool hasPieceElement =
    SceneReader::AddKind({"piece", {&TrackPiece::s_class, &LightWeightSpline::s_class}});

} // namespace

DESCRIBE(TrackPiece, Component, m_type, m_lane, m_level, m_isRail, m_isGrapplex, m_isOnlyOverGround,
         m_isOnlySecondLevel, m_isTransitionGround, m_spline)

void TrackPiece::OnCreate() {
    // A spline that is already assigned wins over the search.
    if (!m_spline) m_spline = Owner().GetInSubtree<BaseSpline>(Object::Include::Inactive);
}

TrackPiece* TrackPiece::SpawnPieceLike(const TrackPiece& model) {
    const Object* instance = TrackResourcesManager::TrackPools()->Spawn(model.m_pool);
    return instance ? instance->Get<TrackPiece>() : nullptr;
}

void TrackPiece::Despawn() { TrackResourcesManager::TrackPools()->Despawn(&Owner()); }

bool TrackPiece::HasPath() const {
    // Repeats the search of OnCreate() without storing the result, so the answer does not depend
    // on OnCreate() having run.
    const BaseSpline* spline =
        m_spline ? m_spline.Get() : Owner().GetInSubtree<BaseSpline>(Object::Include::Inactive);
    return spline && spline->KnotCount() >= 2;
}

LightweightTransform TrackPiece::GetEndOfPiece() const {
    return m_spline ? m_spline->GetTailKnot() : LightweightTransform();
}

// A SteepDown that starts at level 1 ends at 1 - 2 = -1. DownLeft and DownRight fall to the
// default, so they count as neither slopes nor, in IsTurn(), as turns.
int TrackPiece::LevelChange(Type type) {
    switch (type) {
    case Type::Up:
    case Type::SteepUp:
        return 2;
    case Type::HalfUp:
    case Type::SteepHalfUp:
        return 1;
    case Type::HalfDown:
    case Type::SteepHalfDown:
        return -1;
    case Type::Down:
    case Type::SteepDown:
        return -2;
    default:
        return 0;
    }
}

bool TrackPiece::IsTurn(Type type) {
    return type == Type::TurnLeft || type == Type::TurnRight || type == Type::TurnLeft2 ||
           type == Type::TurnRight2;
}

} // namespace Zephrun
