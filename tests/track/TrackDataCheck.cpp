#include "tests/track/TrackDataCheck.h"

#include "platform/data/Resources.h"
#include "platform/data/SceneReader.h"
#include "platform/text/Unicode.h"
#include "shell/SceneNames.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackGeneratorTemplates.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

// The required pools, each with the component class that its template must have.
constexpr std::pair<std::string_view, std::string_view> objectPools[] = {
    {"Ring Streak", "LightWeightRingStreak"},
    {"Spring", "Spring"},
    {"Dashpad", "Dashpad"},
    {"ObjectHoop", "Hoop"},
    {"Splitter", "Splitter"},
    {"Reference", "Reference"},
    {"PowerUp", "PowerUp"},
    {"EnemyBee", "Enemy"},
    {"EnemyCrab", "Enemy"},
    {"EnemyRollgrub", "Enemy"},
    {"EnemyBeeWithAttack", "Enemy"},
    {"OverlayTrigger", "OverlayTrigger"},
    {"RewindCheckpoint", "RewindCheckpoint"},
    {"SlowdownCheckpoint", "SlowdownCheckpoint"},
    {"BossMine", "BossMine"}};

constexpr std::pair<Track::Type, TemplateGroups::Group> tracks[] = {
    {Track::Type::Main, TemplateGroups::Group::Main},
    {Track::Type::Rails, TemplateGroups::Group::Rails},
    {Track::Type::Grapplex, TemplateGroups::Group::Grapplex}};

// The groups that replace the main track's sections in some runs.
constexpr TemplateGroups::Group replacements[] = {
    TemplateGroups::Group::Boss,        TemplateGroups::Group::UmbrikEvent,
    TemplateGroups::Group::WyndieEvent, TemplateGroups::Group::FenloEvent,
    TemplateGroups::Group::PellaEvent,  TemplateGroups::Group::BrakkaEvent};

template <class T>
T* FindIn(const Scene& scene) {
    for (const auto& root : scene.Roots()) {
        if (T* found = root->GetInSubtree<T>(Object::Include::Inactive)) return found;
    }
    return nullptr;
}

// Returns the component that the scene sets in a field.
template <class T>
T* GetReference(Component& owner, std::string_view field) {
    return static_cast<const Ref<T>*>(owner.Class().FindField(field)->FieldOf(&owner))->Get();
}

std::size_t SizeOfList(Component& owner, std::string_view field) {
    const Member& list = *owner.Class().FindField(field);
    return list.Field->List->Size(list.FieldOf(&owner));
}

} // namespace

std::vector<std::string> TrackDataCheck::FindFaults() {
    TrackDataCheck check;
    check.CheckScene();
    for (const auto& [track, group] : tracks) check.CheckList(group, track);
    check.CheckList(Group::Junctions, Track::Type::Main);
    for (const Group group : replacements) check.CheckList(group, Track::Type::Main);
    check.CheckZones();
    return std::move(check.m_faults);
}

void TrackDataCheck::AddFault(const std::string& fault) {
    std::string line = m_file + ": " + fault;
    if (std::ranges::find(m_faults, line) == m_faults.end()) m_faults.push_back(std::move(line));
}

const Object* TrackDataCheck::Read(const std::string& file) {
    m_file = file;
    const std::optional<std::filesystem::path> path = Resources::FindFile(file);
    if (!Expect(path.has_value(), "is missing")) return nullptr;
    try {
        return &SceneReader::ReadObject(*path, m_scene);
    } catch (const std::exception& error) {
        AddFault(error.what());
        return nullptr;
    }
}

// --- The scene ---

void TrackDataCheck::CheckScene() {
    m_file = SceneNames::s_tracks;
    try {
        SceneReader::Read(m_file, m_scene);
    } catch (const std::exception& error) {
        return AddFault(error.what());
    }
    auto* resources = FindIn<TrackResourcesManager>(m_scene);
    if (Expect(resources, "has no TrackResourcesManager")) {
        const SpeedDescriptor* ladder = resources->GetSpeedDescriptor();
        if (ladder) m_ladder = ladder->m_speeds;
        Expect(m_ladder.size() == TracksManager::MaxDifficultyLevel,
               "the speed ladder has {0} levels, not {1}", m_ladder.size(),
               TracksManager::MaxDifficultyLevel);
        const vxPrefabPool* track = GetReference<vxPrefabPool>(*resources, "m_trackPools");
        CheckPool(track, "PooledSegment", TrackSegment::s_class);
        CheckPool(track, "PooledSection", TrackSection::s_class);
        const vxPrefabPool* objects = GetReference<vxPrefabPool>(*resources, "m_objectPools");
        for (const auto& [name, kind] : objectPools) {
            CheckPool(objects, name, *ClassInfo::Find(kind));
            CheckPool(objects, name, TrackObject::s_class);
        }
    }
    auto* builder = FindIn<TracksManager>(m_scene);
    if (Expect(builder, "has no TracksManager")) CheckBuilder(*builder);
}

void TrackDataCheck::CheckBuilder(TracksManager& builder) {
    Expect(GetReference<ScenicGenerator>(builder, "m_scenicGenerator"), "the builder has no ScenicGenerator");
    CheckStartAndTunnel(GetReference<TemplateSection>(builder, "m_startSection"),
                        GetReference<TemplateSection>(builder, "m_tunnelSection"));
    for (const TemplateSection* section :
         builder.Owner().GetAllInSubtree<TemplateSection>(Object::Include::Inactive))
        CheckSection(*section, Track::Type::Main);
    if (const auto* tutorial = GetReference<TemplateSection>(builder, "m_bossTutorial"))
        CheckBossSection(*tutorial);

    const bool hasAll = SizeOfList(builder, "m_tracks") == std::size(tracks) &&
                        SizeOfList(builder, "m_trackGenerators") == std::size(tracks) &&
                        SizeOfList(builder, "m_numSegmentsVisible") == std::size(tracks);
    if (!Expect(hasAll, "the builder needs three tracks, generators and visible lengths")) return;
    for (const auto& [type, group] : tracks) {
        const Track* track = builder.GetTrack(type);
        const auto* templates = track ? track->Get<TrackGeneratorTemplates>() : nullptr;
        Expect(templates && track->TrackType() == type && templates->Group() == group &&
                   track->Get<TrackGenerator>() == builder.GetTrackGenerator(type),
               "the track {0} needs its type, its generator and the templates of its group on one object",
               EnumName(type));
        Expect(builder.GetNumSegmentsVisibleForTrack(type) >= 2,
               "the track {0} shows fewer than two segments", EnumName(type));
    }
    const Track* main = builder.GetTrack(Track::Type::Main);
    Expect(!main || main->Owner().ToWorld() == glm::mat4(1),
           "the main track must be at the origin and not rotated");
}

void TrackDataCheck::CheckPool(const vxPrefabPool* pools, std::string_view name, const ClassInfo& kind) {
    using Properties = vxPrefabPool::PoolProperties;
    if (!Expect(pools && pools->InitialisesAutomatically(),
                "needs track pools and object pools that are not OnDemand"))
        return;
    const auto pool = std::ranges::find_if(
        pools->Pools(), [&](const Properties& one) { return EqualsIgnoringCase(one.m_poolName, name); });
    if (!Expect(pool != pools->Pools().end(), "has no pool \"{0}\"", name)) return;
    Expect(HasFlag(pool->m_behaviour, Properties::Behaviour::ExpandIfFull), "the pool \"{0}\" cannot grow",
           name);
    const Object* pooled = pool->m_poolSource == Properties::Source::Resource
                               ? Resources::LoadObject(pool->m_resourceName)
                               : pool->m_prefab.Get();
    if (Expect(pooled && pooled->Get(kind), "the pool \"{0}\" has no template with a {1}", name, kind.Name()))
        m_pooled.emplace(name, pooled);
}

} // namespace Zephrun
