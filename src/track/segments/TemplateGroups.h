#pragma once

#include "track/segments/TemplateSection.h"

namespace Zephrun {

// The lists of section templates that the tracks are laid from. Each is a resource "Track/" with its name,
// whose root holds the sections.
class TemplateGroups {
public:
    // PENDING: BossLoader, EventsController. The groups for bosses and events have no data files.
    enum class Group {
        Main = 0,
        Boss = 1,
        Grapplex = 2,
        Rails = 3,
        Junctions = 4,
        UmbrikEvent = 5,
        WyndieEvent = 6,
        FenloEvent = 7,
        PellaEvent = 8,
        BrakkaEvent = 9
    };
    using TemplateSectionList = std::vector<Ref<TemplateSection>>;

    // Empty when there is no such resource.
    static TemplateSectionList Load(Group group);
    // An event's track parameter names a group in any letter case.
    static std::optional<Group> TryGetGroupForParameter(std::string_view parameter);
};

} // namespace Zephrun
