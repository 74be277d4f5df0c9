#pragma once

#include "track/segments/TemplateSection.h"

namespace Zephrun {

// The lists of section templates that the tracks are laid from. A group's list is the file "Track/NAME". It
// holds sections (see TemplateSection.h) and can include other files of sections:
//
//     <object>
//       <include File="Track/Main/Rings"/>
//       <section name="Extra"> ... </section>
//     </object>
//
// The list has the sections in the order written. An included file cannot include further files.
class TemplateGroups {
public:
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

    // Returns an empty list if the group has no file. A broken included file is logged and skipped.
    static TemplateSectionList Load(Group group);
    // Finds the group that an event's track parameter names, ignoring case.
    static std::optional<Group> TryGetGroupForParameter(std::string_view parameter);
};

} // namespace Zephrun
