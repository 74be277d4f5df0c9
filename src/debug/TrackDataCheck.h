#pragma once

#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "track/segments/TemplateGroups.h"
#include "track/supply/ScenicSegment.h"

namespace Zephrun {

class TracksManager;

// Holds what is authored for the road to the rules that its builder relies on: the scene "s_tracks", the
// lists under "Track/" and the ordinary zones. A run gets by with broken data, but not as it was meant; so
// `./test TrackData` and the road's tour refuse it.
class TrackDataCheck {
public:
    // One line for each, with its file and object. Reads the files anew; nothing of them comes alive.
    static std::vector<std::string> FindFaults();

private:
    using Group = TemplateGroups::Group;
    using Sections = std::vector<const TemplateSection*>;

    // What a zone has to offer, with what all zones share.
    struct Models {
        std::vector<const TrackPiece*> Pieces;
        std::vector<const TrackObstacle*> Obstacles;
        std::vector<const ScenicSegment*> Scenics;
    };

    // --- The scene ---
    void CheckScene();
    void CheckBuilder(const TracksManager& builder);
    void CheckPool(const vxPrefabPool* pools, std::string_view name, const ClassInfo& kind);

    // --- Sections ---
    void CheckList(Group group, Track::Type track);
    void CheckListEntry(const Object& entry, Track::Type track, Sections& sections);
    void CheckDifficulties(const Sections& sections, Group group);
    void CheckSection(const TemplateSection& section, Track::Type track);
    void CheckSegment(const TemplateSegment& segment, Track::Type track);
    void CheckObject(const Object& object);
    void CheckStartAndTunnel(const TemplateSection* start, const TemplateSection* tunnel);

    // --- Zones ---
    void CheckZones();
    const Object* ReadModels(const std::string& file, Models& models);
    void CheckPiece(const TrackPiece& piece);
    void CheckObstacle(const TrackObstacle& obstacle);
    void CheckSupply(const Models& models);
    void CheckNames(const Models& models);

    // None, with a fault, when it cannot be read. Faults are then those of this file.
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

    int m_difficulties = 0;
    std::map<std::string, const Object*, std::less<>> m_pooled; // templates by the names of their pools
    std::vector<const TemplateSegment*> m_segments;             // of all sections
    bool m_hasJunctions = false;
};

} // namespace Zephrun
