/*
 * Builds a segment from a template: first the piece of each lane, then the end points, the
 * obstacles and the objects. For a piece or an obstacle it picks a random zone model of the right
 * type and lane, spawns a pooled copy and records it on the segment. The ground variant, derived
 * from level and slope, only steers that choice. Unless the build is blocking, it pauses until the
 * next frame when the budget is spent, so other code can meet a half-built segment. Missing models
 * are reported and the build goes on.
 */
#include "track/segments/TrackSegment.h"

#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "track/segments/BuildingPace.h"
#include "track/segments/TemplateSegment.h"
#include "track/segments/TrackMovable.h"
#include "track/supply/MissingContent.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

using Piece = TrackPiece::Type;
using Obstacle = TrackObstacle::Type;

// Picks a random model that fits, preferring those of the given variant. Returns null if no model fits.
template <class T, class Fits>
const T* PickModel(const std::vector<Ref<T>>& models, const GroundVariant& variant, const Fits& fits) {
    const auto fitsVariant = [&](const Ref<T>& model) { return fits(*model) && model->Variant() == variant; };
    const auto fitsAnyVariant = [&](const Ref<T>& model) { return fits(*model); };
    // Counts the fitting models, then walks to the nth of them, so no temporary list is needed.
    // With fitting models at indices 1, 4 and 6 and nth = 2, the countdown reaches 0 at index 6.
    // `fitting` must be tested before `nth--`, or models that do not fit would use up the count.
    const auto pick = [&](const auto& fitting) -> const T* {
        const auto count = static_cast<int>(std::ranges::count_if(models, fitting));
        if (count == 0) return nullptr;
        int nth = Random::Range(0, count);
        const auto found =
            std::ranges::find_if(models, [&](const Ref<T>& model) { return fitting(model) && nth-- == 0; });
        return found->Get();
    };
    const T* model = pick(fitsVariant);
    return model ? model : pick(fitsAnyVariant);
}

// At most one flag is set. A slope from -1 to 1 or from 1 to -1 is a transition. Everything at
// level 2 is second level, as are an Up from 0 and any climb from 1. A HalfUp from 0 is over
// ground, and so is a flat piece or a HalfDown at 1. A flat piece at 0 sets no flag.
GroundVariant VariantFor(const TrackPiece& prototype) {
    const int level = prototype.Level();
    const int change = TrackPiece::LevelChange(prototype.PieceType());
    GroundVariant variant;
    variant.Transition = (level == -1 && change == 2) || (level == 1 && change == -2);
    variant.SecondLevel = level == 2 || (level == 1 && change > 0) || (level == 0 && change == 2);
    variant.OverGround = (level == 0 && change == 1) || (level == 1 && change <= 0 && change != -2);
    return variant;
}

// Here the obstacle's type matters as well as the piece below it. A HeightGapBlocker is over
// ground on a HalfUp at level 0, a transition at level 1, and second level at level 2.
GroundVariant VariantFor(Obstacle type, const TrackPiece& on) {
    const int level = on.Level();
    const int change = TrackPiece::LevelChange(on.PieceType());
    const bool isRailEnd =
        type == Obstacle::DecorationNormalToRail || type == Obstacle::DecorationRailToNormal;
    GroundVariant variant;
    if ((level == -1 && change == 2) || (level == 0 && change > 0)) variant.OverGround = !isRailEnd;
    // At level 1 the slope matters only to DecorationNormalEndFall, which gets no flag on a piece
    // that descends two levels.
    if (level == 1) {
        variant.OverGround = type == Obstacle::HalfHeightGapBlocker || isRailEnd ||
                             (type == Obstacle::DecorationNormalEndFall && change != -2);
        variant.Transition = type == Obstacle::HeightGapBlocker;
    }
    if (level == 2) {
        variant.OverGround = type == Obstacle::HalfHeightGapBlocker;
        variant.SecondLevel = !variant.OverGround;
    }
    return variant;
}

void ReportMissing(std::string_view what, std::string_view type, TrackPiece::Lane lane) {
    ReportMissingContent(Format("The zone has no {0} {1} for the lane {2}", what, type, EnumName(lane)));
}

} // namespace

// The prototype is taken by value because the coroutine can be suspended: the copy lives in its
// frame, while a reference could outlast the caller's variable.
Routine TrackSegment::SetSegmentLike(Ref<TemplateSegment> prototype, bool restrictGaps, bool blocking) {
    m_template = prototype;
    for (const TrackPiece::Lane lane :
         {TrackPiece::Lane::Left, TrackPiece::Lane::Middle, TrackPiece::Lane::Right}) {
        const TrackPiece* piece = prototype->Piece(lane);
        if (!piece) continue;
        PlacePieceLike(*piece, lane, restrictGaps);
        // `blocking` is tested first, so a blocking build neither spends budget nor waits for a
        // frame here.
        if (!blocking && BuildingPace::SpendBudget()) co_await NextFrame();
    }
    // Must be set before SetObjects() runs, because FinishObject() reads m_type to decide whether
    // objects hang below a beam.
    m_type = prototype->SegmentType();
    m_suppressScoring = prototype->SuppressScoring();
    GenerateEndPoints();
    Routine obstacles = SetObstacles(prototype, blocking);
    co_await obstacles;
    Routine objects = SetObjects(prototype, blocking);
    co_await objects;
}

Routine TrackSegment::SetObstacles(Ref<TemplateSegment> prototype, bool blocking) {
    // The index and the fresh size() stay usable if the list grows during a wait, which iterators
    // might not.
    for (std::size_t i = 0; i < prototype->Obstacles().size(); ++i) {
        PlaceObstacleLike(*prototype->Obstacles()[i], *prototype);
        if (!blocking && BuildingPace::SpendBudget()) co_await NextFrame();
    }
}

Routine TrackSegment::SetObjects(Ref<TemplateSegment> prototype, bool blocking) {
    for (std::size_t i = 0; i < prototype->Objects().size(); ++i) {
        PlaceObjectLike(*prototype->Objects()[i]);
        if (!blocking && BuildingPace::SpendBudget()) co_await NextFrame();
    }
}

void TrackSegment::PlacePieceLike(const TrackPiece& prototype, TrackPiece::Lane lane, bool restrictGaps) {
    // A restricted gap is laid as a Straight. VariantFor() still sees the Gap, but neither type
    // changes the level, so the variant is the same.
    const bool fillsGap = restrictGaps && prototype.PieceType() == Piece::Gap;
    const Piece type = fillsGap ? Piece::Straight : prototype.PieceType();
    const std::vector<Ref<TrackPiece>>& models = TrackResourcesManager::Instance()->Pieces();
    const TrackPiece* model = PickModel(models, VariantFor(prototype), [&](const TrackPiece& piece) {
        return piece.Matches({type, lane, prototype.IsRail(), prototype.IsGrapplex()});
    });
    if (!model) {
        ReportMissing("track piece", EnumName(type), lane);
        // The substitute is a Straight for the same lane that is neither rail nor Grapplex, as
        // both flags of the requirement default to false.
        model = PickModel(models, {}, [&](const TrackPiece& piece) {
            return piece.Matches({Piece::Straight, lane});
        });
    }
    TrackPiece* piece = model ? TrackPiece::SpawnPieceLike(*model) : nullptr;
    if (!piece) return;
    Object& object = piece->Owner();
    object.SetParent(&Owner(), Object::Keep::LocalPose);
    object.SetLocalPosition(prototype.Owner().LocalPosition());
    object.SetLocalRotation(prototype.Owner().LocalRotation());
    // The model's own lane may be `Any`, so the copy is told its actual lane. The same value is
    // the index into m_pieces, from 0 for Left to 2 for Right.
    piece->SetPieceLane(lane);
    piece->SetLevel(prototype.Level());
    m_pieces[static_cast<std::size_t>(lane)] = piece;
}

void TrackSegment::PlaceObstacleLike(const TrackObstacle& prototype, const TemplateSegment& segment) {
    const TrackPiece::Lane lane = prototype.LaneOnSegment();
    // The piece is looked up in the template, so the variant follows the template even where
    // another shape was laid.
    const TrackPiece* on = segment.Piece(lane);
    if (!on) {
        return ReportMissingContent(
            Format("The segment \"{0}\" has no piece below its obstacle in the lane {1}", segment.Name(),
                   EnumName(lane)));
    }
    TrackObstacle* obstacle =
        SpawnObstacle(prototype.m_type, prototype.m_placement, lane, *on, prototype.Owner().LocalPosition(),
                      prototype.Owner().LocalRotation());
    if (!obstacle) return;
    obstacle->CopyMovability(prototype.Get<TrackMovable>());
    // Comes after the spawn has set the local position, from which a lane of `Any` is resolved.
    obstacle->SetLaneLike(prototype);
}

void TrackSegment::AddObstacleByParametersOnRuntime(TrackObstacle::Type type,
                                                    TrackObstacle::Placement placement, TrackPiece::Lane lane,
                                                    const glm::vec3& position, const TrackPiece& on) {
    // The obstacle is not rotated: this is the identity quaternion, with w first.
    SpawnObstacle(type, placement, lane, on, position, {1, 0, 0, 0});
}

TrackObstacle* TrackSegment::SpawnObstacle(TrackObstacle::Type type, TrackObstacle::Placement placement,
                                           TrackPiece::Lane lane, const TrackPiece& on,
                                           const glm::vec3& position, const glm::quat& rotation) {
    const std::vector<Ref<TrackObstacle>>& models = TrackResourcesManager::Instance()->Obstacles();
    const TrackObstacle* model = PickModel(models, VariantFor(type, on), [&](const TrackObstacle& obstacle) {
        return obstacle.Matches(type, placement, lane);
    });
    if (!model) {
        // Unlike a missing piece, a missing obstacle gets no substitute.
        ReportMissing("obstacle", EnumName(type), lane);
        return nullptr;
    }
    TrackObstacle* obstacle = TrackObstacle::SpawnAndPlaceObstacleLike(*model, Owner(), position, rotation);
    // The spawn gives null for a model without a pool, and such a result is not listed.
    if (obstacle) m_obstacles.push_back(obstacle);
    return obstacle;
}

} // namespace Zephrun
