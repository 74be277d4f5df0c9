/*
 * Turns loaded models into object pools. AddModels goes through the children of a data object,
 * prepares each one, creates a pool from DescribePool's settings and stores the pool's identifier
 * on the model. DeletePools undoes this from the end of a list. Pieces, obstacles and scenery
 * share the templates and differ in pool size, preparation and work per frame.
 */
#include "track/supply/TrackResourcesManager.h"

#include "platform/objects/Layers.h"
#include "platform/text/Unicode.h"
#include "platform/world/ModelColors.h"
#include "shell/LayerNames.h"
#include "shell/device/SupportedFeatures.h"
#include "track/supply/BoundsExtender.h"
#include "track/supply/MissingContent.h"

namespace Zephrun {
namespace {

// Rounds upwards for numbers of zero or more: 25 divided by 3 gives (25 + 2) / 3 = 9.
int RoundUp(int number, int divisor) { return (number + divisor - 1) / divisor; }

// --- Initial pool sizes: estimates of how many copies of a model are in use at once ---

int GuesstimatePoolSize(const TrackPiece& piece) {
    const TrackPiece::Type type = piece.PieceType();
    // Later rules override earlier ones, so their order matters. A straight piece for one lane
    // gets 9, and one for any lane gets 8 * 3 = 24, or 12 on the second level unless it is a rail.
    int size = 8;
    if (TrackPiece::IsSlope(type, false)) size = 4;
    if (TrackPiece::IsTurn(type)) size = 1;
    // A whole lane can consist of one model, and it holds one segment more than is visible.
    const bool fitsAnyLane = piece.PieceLane() == TrackPiece::Lane::Any;
    if (type == TrackPiece::Type::Tunnel || (type == TrackPiece::Type::Straight && !fitsAnyLane)) size = 9;
    if (fitsAnyLane) size *= 3;
    // The second level is rare, except for the high rails, which all lie on it.
    return piece.Variant().SecondLevel && !piece.IsRail() ? RoundUp(size, 2) : size;
}

int GuesstimatePoolSize(const TrackObstacle& obstacle) {
    const int size = [&] {
        switch (obstacle.m_type) {
        case TrackObstacle::Type::Block:
        case TrackObstacle::Type::Low:
            return 12;
        case TrackObstacle::Type::Medium:
            return 11;
        case TrackObstacle::Type::High:
            return 8;
        case TrackObstacle::Type::Trap:
        case TrackObstacle::Type::Mine:
            return 25;
        default:
            return 6;
        }
    }();
    // An obstacle bound to one lane needs about a third of the copies: a trap gets 25 for any lane
    // but 9 for one.
    return obstacle.m_lane == TrackPiece::Lane::Any ? size : RoundUp(size, 3);
}

int GuesstimatePoolSize(const ScenicSegment& scenic) {
    return scenic.ScenicType() == ScenicSegment::Type::Straight ? 4 : 1;
}

// For low-end devices: destroys everything except the ground objects and their ancestors.
void ReduceScenery(Object& object, const Object& root) {
    // Children go first, so a parent that has lost all of them counts as empty and is destroyed
    // too. The loop runs backwards because destroying a child shortens the list. The root itself
    // is kept.
    for (std::size_t i = object.Children().size(); i-- > 0;) ReduceScenery(*object.Children()[i], root);
    const auto isOnLayer = [&](std::string_view layer) { return Layers::Find(layer) == object.Layer(); };
    const bool isGround = isOnLayer(LayerNames::ScenicFloor) || isOnLayer(LayerNames::Track) ||
                          isOnLayer(LayerNames::JunctionTrack);
    if (&object != &root && object.Children().empty() && !isGround) Object::DestroyNow(&object);
}

// The general case. Overload resolution prefers the version below for a TrackPiece.
bool CanBeUsed(const Component&) { return true; }

bool CanBeUsed(const TrackPiece& piece) {
    if (!piece.HasPath())
        ReportMissingContent("The piece \"" + piece.Name() + "\" has no path and is skipped");
    return piece.HasPath();
}

using Properties = vxPrefabPool::PoolProperties;

template <class Model>
Properties DescribePool(const Model& model) {
    constexpr bool isScenic = std::is_same_v<Model, ScenicSegment>;
    // Scenery pools are filled in advance even on devices that start the other pools empty.
    const bool startsEmpty = !isScenic && SupportedFeatures::IsFeatureSupported(
                                              SupportedFeatures::FeatureType::EmptyTrackPoolsAtStart);
    Properties properties;
    properties.m_poolName = ToLower(Trim(model.Name()));
    properties.m_prefab = &model.Owner();
    // A size of 0 still works, because the pool expands when it has no free copy.
    properties.m_initialSize = startsEmpty ? 0 : GuesstimatePoolSize(model);
    properties.m_behaviour = Properties::Behaviour::ExpandIfFull;
    if (isScenic) {
        properties.m_behaviour = properties.m_behaviour | Properties::Behaviour::ActiveForOneFrame;
        // Matches ScenicSegment, which hides itself by switching off components while its object
        // stays enabled.
        properties.m_keepObjectsEnabled = true;
    }
    return properties;
}

} // namespace

void TrackResourcesManager::ExtendSceneryBounds() const {
    if (!SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::TrackBendShader)) return;
    // The same list goes to each extender, across all scenery models.
    std::vector<const Mesh*> meshes;
    for (const Ref<ScenicSegment>& scenic : m_scenics) {
        for (const BoundsExtender* extender :
             scenic->Owner().GetAllInSubtree<BoundsExtender>(Object::Include::Inactive))
            extender->ExtendBounds(meshes);
    }
}

// Applying the palette rebuilds a model's mesh, and a landscape has many times the triangles of a piece.
template <class Model>
Routine TrackResourcesManager::AddModels(std::vector<Ref<Model>> TrackResourcesManager::*models,
                                         Ref<Object> data, bool blocking) {
    constexpr bool isScenic = std::is_same_v<Model, ScenicSegment>;
    constexpr std::size_t modelsPerFrame = isScenic ? 1 : 4;
    // The data and its child count are read again in each pass, because the routine may have
    // waited a frame since the last one. Null data adds no models.
    for (std::size_t i = 0; data && i < data->Children().size(); ++i) {
        // Waits before child 0 and then before each further batch: 0, 4, 8 for pieces and
        // obstacles, and each child for scenery. A blocking call does not wait here.
        if (i % modelsPerFrame == 0 && !blocking) co_await NextFrame();
        Object& object = *data->Children()[i];
        // Comes before the palette and the pool, so that no work is spent on parts that are
        // removed and the pool is made from the reduced model.
        if (isScenic && !SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::DenseScenics))
            ReduceScenery(object, object);
        // The palette sits on the data object and applies to all its models.
        if (const ModelColors* colors = data->Get<ModelColors>()) colors->ApplyTo(object);
        Model* model = object.Get<Model>();
        if (!model || !CanBeUsed(*model)) continue;
        // A model enters the list only once it has its pool, so DeletePools can rely on the
        // identifier of each entry it removes.
        model->SetPool(m_trackPools->AddPool(DescribePool(*model)));
        (this->*models).push_back(model);
    }
}

template <class Model>
void TrackResourcesManager::DeletePools(std::vector<Ref<Model>>& models, std::size_t from) {
    // Keeps the first `from` models. With 10 models and a value of 7, the entries 9, 8 and 7 go.
    // The pool is deleted before the entry is dropped, since the identifier is read from the
    // model.
    while (models.size() > from) {
        m_trackPools->DeletePool(models.back()->Pool());
        models.pop_back();
    }
}

// The template bodies are defined in this source file, so other source files can link only to the
// versions instantiated here. A further model type needs its own lines for AddModels and
// DeletePools.
template Routine TrackResourcesManager::AddModels(std::vector<Ref<TrackPiece>> TrackResourcesManager::*,
                                                  Ref<Object>, bool);
template Routine TrackResourcesManager::AddModels(std::vector<Ref<TrackObstacle>> TrackResourcesManager::*,
                                                  Ref<Object>, bool);
template Routine TrackResourcesManager::AddModels(std::vector<Ref<ScenicSegment>> TrackResourcesManager::*,
                                                  Ref<Object>, bool);
template void TrackResourcesManager::DeletePools(std::vector<Ref<TrackPiece>>&, std::size_t);
template void TrackResourcesManager::DeletePools(std::vector<Ref<TrackObstacle>>&, std::size_t);
template void TrackResourcesManager::DeletePools(std::vector<Ref<ScenicSegment>>&, std::size_t);

} // namespace Zephrun
