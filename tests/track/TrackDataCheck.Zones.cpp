#include "tests/track/TrackDataCheck.h"

#include "platform/physics/Collider.h"
#include "platform/text/Unicode.h"
#include "platform/world/MeshRenderer.h"
#include "presentation/world/SkyboxController.h"
#include "presentation/world/ZoneLighting.h"
#include "track/builder/TracksManager.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackMovable.h"
#include "track/splines/Knot.h"
#include "track/splines/LightWeightSpline.h"
#include "track/supply/TrackResourcesManager.h"
#include "track/supply/TrackResourcesZoneData.h"

#include <set>

namespace Zephrun {
namespace {

using Lane = TrackPiece::Lane;
using Piece = TrackPiece::Type;
using Obstacle = TrackObstacle::Type;
using Knots = std::vector<LightWeightSpline::LightWeightKnot>;

constexpr Lane checkedLanes[] = {Lane::Left, Lane::Middle, Lane::Right};
constexpr float clearHeight = 1; // a jump clears this height, and a roll fits under it
constexpr float tolerance = 0.01f;

glm::vec3 PositionOf(const LightWeightSpline::LightWeightKnot& knot) { return knot.m_localtransform[3]; }

bool HasLengthTables(const LightWeightSpline& spline) {
    float length = 0;
    for (std::size_t i = 0; i + 1 < spline.Knots().size(); ++i) {
        if (spline.Knots()[i].m_tLut.size() != Knot::numDiv + 1) return false;
        length += spline.Knots()[i].m_length;
    }
    return length > 0 && std::abs(length - spline.TotalLength()) < tolerance;
}

// The automatic jump starts after a quarter of the piece and lands at the third knot.
bool HasGapToJump(const LightWeightSpline& spline) {
    const Knots& knots = spline.Knots();
    const float edge = knots[0].m_length / spline.TotalLength();
    return knots.size() > 3 && knots[1].m_type == KnotTrackType::Type::Gap && edge > 0.25f && edge < 0.5f;
}

bool IsInColliderGroup(const Object& object) {
    return object.Name() == TrackObstacle::HardCollidersObjectName ||
           object.Name() == TrackObstacle::SoftCollidersObjectName ||
           (object.Parent() && IsInColliderGroup(*object.Parent()));
}

} // namespace

void TrackDataCheck::CheckZones() {
    Models common;
    ReadModels("zones/Common_data", common);
    ReadModels("zones/Common_tracks_data", common);
    const std::vector<std::string>& zones = TrackResourcesManager::s_normalZones;
    for (const std::string& zone : std::set(zones.begin(), zones.end())) {
        Models models = common;
        ReadModels("zones/" + zone + "_tracks_data", models);
        ReadModels("zones/" + zone + "_scenic_data", models);
        if (const Object* root = ReadModels("zones/" + zone + "_data", models)) {
            const auto* data = root->Get<TrackResourcesZoneData>();
            Expect(data && data->m_skyboxController && data->m_skyboxController->m_lowSkyboxMaterial,
                   "has no sky");
            Expect(data && data->m_zoneLighting, "has no lighting");
            Expect(data && data->m_normalClip, "has no music");
        }
        m_file = zone;
        CheckNames(models);
        CheckRequiredModels(models);
    }
}

const Object* TrackDataCheck::ReadModels(const std::string& file, Models& models) {
    const Object* root = Read(file);
    if (!root) return nullptr;
    const bool holdsPieces = file.ends_with("_tracks_data");
    const bool holdsScenery = file.ends_with("_scenic_data");
    for (const auto& child : root->Children()) {
        constexpr std::string_view misplaced = "\"{0}\" is never loaded from this file";
        if (const auto* piece = child->Get<TrackPiece>();
            piece && Expect(holdsPieces, misplaced, child->Name())) {
            CheckPiece(*piece);
            Expect(piece->IsCommon() || !file.starts_with("zones/Common"),
                   "\"{0}\" belongs in a zone's file, not in a common one", child->Name());
            models.Pieces.push_back(piece);
        }
        if (const auto* scenic = child->Get<ScenicSegment>();
            scenic && Expect(holdsScenery, misplaced, child->Name()))
            models.Scenics.push_back(scenic);
        if (const auto* obstacle = child->Get<TrackObstacle>();
            obstacle && Expect(!holdsPieces && !holdsScenery, misplaced, child->Name())) {
            CheckObstacle(*obstacle);
            models.Obstacles.push_back(obstacle);
        }
    }
    return root;
}

void TrackDataCheck::CheckPiece(const TrackPiece& piece) {
    const std::string& name = piece.Name();
    const Piece type = piece.PieceType();
    Expect(type == Piece::Empty || piece.Owner().GetInSubtree<MeshRenderer>(Object::Include::Inactive),
           "\"{0}\" has no model", name);
    const auto* spline = piece.Owner().GetInSubtree<LightWeightSpline>(Object::Include::Inactive);
    if (!Expect(spline && HasLengthTables(*spline), "\"{0}\" has no path with its lengths and tables", name))
        return;

    const Knots& knots = spline->Knots();
    const bool isStraight = !TrackPiece::IsTurn(type) && type != Piece::DownLeft && type != Piece::DownRight;
    const float rise = TracksManager::TrackLevelHeight * static_cast<float>(TrackPiece::LevelChange(type));
    Expect(glm::length(PositionOf(knots.front())) < tolerance, "the path of \"{0}\" must begin at \"0 0 0\"",
           name);
    Expect(!isStraight || glm::distance(PositionOf(knots.back()), {0, rise, SegmentLength}) < tolerance,
           "the path of \"{0}\" must end at \"0 {1} {2}\"", name, rise, SegmentLength);

    const auto gaps =
        std::ranges::count(knots, KnotTrackType::Type::Gap, &LightWeightSpline::LightWeightKnot::m_type);
    if (type == Piece::Gap) {
        Expect(
            gaps == 1 && HasGapToJump(*spline),
            "the gap of \"{0}\" must go from its second point to its third, and begin in its second quarter",
            name);
    } else {
        Expect(gaps == 0 || type == Piece::Empty, "\"{0}\" has a gap, but its type is not Gap", name);
    }
}

void TrackDataCheck::CheckObstacle(const TrackObstacle& obstacle) {
    const std::string& name = obstacle.Name();
    const std::vector<Collider*> colliders =
        obstacle.Owner().GetAllInSubtree<Collider>(Object::Include::Inactive);
    const bool isDecoration = obstacle.m_type >= Obstacle::DecorationNormalToRail;
    Expect(isDecoration || !colliders.empty(), "\"{0}\" has no collider", name);
    for (const Collider* collider : colliders) {
        Expect(collider->Get<ObstacleCollision>() && IsInColliderGroup(collider->Owner()),
               "a collider of \"{0}\" needs an ObstacleCollision and must be inside \"{1}\" or \"{2}\"", name,
               TrackObstacle::HardCollidersObjectName, TrackObstacle::SoftCollidersObjectName);
        if (obstacle.IsPartOfGround()) continue;
        const Aabb box = collider->WorldVolume().Bounds();
        const float ground = obstacle.Owner().Position().y;
        if (obstacle.m_type == Obstacle::Medium || obstacle.m_type == Obstacle::High)
            Expect(box.Min.y - ground > clearHeight - tolerance, "\"{0}\" is too low to roll under", name);
        else
            Expect(box.Max.y - ground < clearHeight + tolerance, "\"{0}\" is too high to jump over", name);
    }
}

// Names must be unique, because each model's pool is named after it.
void TrackDataCheck::CheckNames(const Models& models) {
    std::set<std::string> names{"pooledsegment", "pooledsection"};
    const auto add = [&](const auto& list) {
        for (const Component* model : list)
            Expect(names.insert(ToLower(Trim(model->Name()))).second, "the name \"{0}\" is used twice",
                   model->Name());
    };
    add(models.Pieces);
    add(models.Obstacles);
    add(models.Scenics);
}

void TrackDataCheck::CheckRequiredModels(const Models& models) {
    const auto requirePiece = [&](const TrackPiece::Requirement& required) {
        Expect(std::ranges::any_of(models.Pieces,
                                   [&](const TrackPiece* piece) { return piece->Matches(required); }),
               "has no {0}piece {1} for the lane {2}",
               required.IsRail       ? "rail "
               : required.IsGrapplex ? "grapplex "
                                     : "",
               EnumName(required.Shape), EnumName(required.RequiredLane));
    };
    const auto requireObstacle = [&](Obstacle type, TrackObstacle::Placement placement, Lane lane) {
        const auto matches = [&](const TrackObstacle* obstacle) {
            return obstacle->Matches(type, placement, lane);
        };
        Expect(std::ranges::any_of(models.Obstacles, matches), "has no obstacle {0}, {1}, for the lane {2}",
               EnumName(type), EnumName(placement), EnumName(lane));
    };
    const auto requireMovement = [&](const TrackObstacle& prototype) {
        for (const TrackObstacle* model : models.Obstacles) {
            if (!model->Matches(prototype.m_type, prototype.m_placement, prototype.LaneOnSegment())) continue;
            Expect(model->Get<TrackMovable>() && model->Get<SpeedDescriptor>(),
                   "\"{0}\" needs a TrackMovable and a SpeedDescriptor, because a section lets it move",
                   model->Name());
        }
    };
    const auto requireScenery = [&](ScenicSegment::Type type, int minCount) {
        Expect(std::ranges::count(models.Scenics, type, &ScenicSegment::ScenicType) >= minCount,
               "needs at least {0} scenery model(s) of the type {1}", minCount, EnumName(type));
    };

    for (const TemplateSegment* segment : m_segments) {
        for (const Lane lane : checkedLanes) {
            if (const TrackPiece* prototype = segment->Piece(lane))
                requirePiece({prototype->PieceType(), lane, prototype->IsRail(), prototype->IsGrapplex()});
        }
        for (const Ref<TrackObstacle>& prototype : segment->Obstacles()) {
            requireObstacle(prototype->m_type, prototype->m_placement, prototype->LaneOnSegment());
            if (prototype->Get<TrackMovable>()) requireMovement(*prototype);
        }
    }
    // The track adds these decorations automatically.
    for (const Lane lane : checkedLanes) {
        for (const Obstacle type : {Obstacle::DecorationNormalToRail, Obstacle::DecorationRailToNormal,
                                    Obstacle::DecorationNormalEndFall})
            requireObstacle(type, TrackObstacle::Placement::Single, lane);
    }
    requireScenery(ScenicSegment::Type::Start, 1);
    requireScenery(ScenicSegment::Type::Straight, 2);
    if (!m_hasJunctions) return;
    for (const auto type :
         {ScenicSegment::Type::TurnLeft, ScenicSegment::Type::TurnRight, ScenicSegment::Type::Fork})
        requireScenery(type, 1);
}

} // namespace Zephrun
