#pragma once

#include "core/motion/SpeedDescriptor.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "track/segments/TemplateGroups.h"
#include "track/supply/ScenicSegment.h"

namespace Zephrun {

class TracksManager;

// Validates the track data against the rules that the builder relies on: the scene "s_tracks", the section
// lists under "Track/" and the normal zones. A run survives broken data but does not play as intended, so
// `./test TrackData` rejects it.
class TrackDataCheck {
public:
    // Returns one line per fault, with its file and object. Reads fresh, inactive copies of the files.
    static std::vector<std::string> FindFaults();

private:
    using Group = TemplateGroups::Group;
    using Sections = std::vector<const TemplateSection*>;

    static constexpr float SegmentLength = 30; // rings, landing zones and scenery assume this length

    // A zone's models, including the common ones.
    struct Models {
        std::vector<const TrackPiece*> Pieces;
        std::vector<const TrackObstacle*> Obstacles;
        std::vector<const ScenicSegment*> Scenics;
    };

    // All positions below count from the start of the section.
    struct Hazard {
        float Distance;
        int Lane;
        bool IsBarrier = false; // neither a jump nor a roll helps
    };
    static std::vector<Hazard> FindHazards(const TemplateSection& section);
    static std::vector<Hazard> FindBarriers(const TemplateSection& section);
    struct Row {
        glm::vec3 First, Last; // rings
        int Lane;              // of the last ring
    };
    static std::vector<Row> FindRows(const TemplateSection& section);
    // Names a place as the author of the section knows it: "Maze/Walls-02" at 10
    static std::string PlaceIn(const TemplateSection& section, float distance);
    // The speeds at this difficulty, from the scene's ladder, which must not be empty.
    const SpeedDescriptor::SpeedHolder& LevelOf(float difficulty) const;

    // --- The scene ---
    void CheckScene();
    void CheckBuilder(TracksManager& builder);
    void CheckPool(const vxPrefabPool* pools, std::string_view name, const ClassInfo& kind);

    // --- Sections ---
    void CheckList(Group group, Track::Type track);
    void CheckListEntry(const Object& entry, Track::Type track, Sections& sections);
    void CheckDifficulties(const Sections& sections, Group group);
    void CheckOpening(const TemplateSection& section);
    void CheckSection(const TemplateSection& section, Track::Type track);
    void CheckSegment(const TemplateSegment& segment, Track::Type track);
    void CheckJunctions(const Sections& sections);
    void CheckJunction(const TemplateSection& section);
    void CheckFork(const TemplateSegment& segment);
    void CheckObject(const Object& object);
    void CheckStartAndTunnel(const TemplateSection* start, const TemplateSection* tunnel);

    // --- Rows of rings ---
    static bool CanLeaveLane(const TemplateSection& section, int lane, float distance, float neededRoom);
    static bool LeadsIntoBarrier(const TemplateSection& section, const Row& row);
    void CheckRows(const TemplateSection& section);

    // --- The pace ---
    void CheckWaysAroundBarriers(const TemplateSection& section);
    void CheckPauses(const TemplateSection& section);

    // --- Rails ---
    void CheckRails(const TemplateSegment& segment, Track::Type track, const std::string& name);
    void CheckRoadBehindRails(const TemplateSection& section);
    void CheckRailsSprings(const TemplateSection& section);

    // --- The boss ---
    void CheckBossSection(const TemplateSection& section);
    void CheckBossMine(const TemplateSegment& segment, const Object& marker, const std::string& section);
    void CheckHasNoBossMine(const TemplateSection& section);

    // --- Zones ---
    void CheckZones();
    const Object* ReadModels(const std::string& file, Models& models);
    void CheckPiece(const TrackPiece& piece);
    void CheckObstacle(const TrackObstacle& obstacle);
    void CheckRequiredModels(const Models& models);
    void CheckNames(const Models& models);

    // Returns null and adds a fault if the file cannot be read. Later faults are attributed to this file.
    const Object* Read(const std::string& file);

    template <class... A>
    bool Expect(bool holds, std::string_view otherwise, const A&... arguments) {
        if (!holds) AddFault(Format(otherwise, arguments...));
        return holds;
    }
    void AddFault(const std::string& fault);

    Scene m_scene{"check"};
    std::string m_file;
    std::vector<std::string> m_faults;

    std::vector<SpeedDescriptor::SpeedHolder> m_ladder;         // one level for each difficulty
    std::map<std::string, const Object*, std::less<>> m_pooled; // the pools' templates, by pool name
    std::vector<const TemplateSegment*> m_segments;             // from all sections
    bool m_hasJunctions = false;
};

} // namespace Zephrun
