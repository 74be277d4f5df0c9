/*
 * Turns a group into its list of section templates. The group's name gives the resource path, and
 * each child of the loaded object can add its own section or those of an included file.
 */
#include "track/segments/TemplateGroups.h"

#include "platform/data/Resources.h"
#include "platform/text/Unicode.h"
#include "track/segments/TemplateSectionFile.h"

// These names are also the file names under "Track/" and the accepted event parameters, so
// renaming one changes both.
DESCRIBE_ENUM(Zephrun::TemplateGroups::Group, Main, Boss, Grapplex, Rails, Junctions, UmbrikEvent,
              WyndieEvent, FenloEvent, PellaEvent, BrakkaEvent)

namespace Zephrun {

TemplateGroups::TemplateSectionList TemplateGroups::Load(Group group) {
    const Object* root = Resources::LoadObject("Track/" + std::string(EnumName(group)));
    if (!root) return {};
    TemplateSectionList sections;
    for (const auto& child : root->Children()) {
        if (auto* section = child->Get<TemplateSection>()) sections.push_back(section);
        if (const auto* include = child->Get<TemplateSectionFile>()) include->AppendSections(sections);
    }
    return sections;
}

std::optional<TemplateGroups::Group> TemplateGroups::TryGetGroupForParameter(std::string_view parameter) {
    // The whole name must match: "rails" finds Rails, but "rail" finds nothing.
    for (const Enumeration::Member& member : EnumerationOf<Group>().Members()) {
        if (EqualsIgnoringCase(member.Name, parameter)) return static_cast<Group>(member.Value);
    }
    return std::nullopt;
}

} // namespace Zephrun
