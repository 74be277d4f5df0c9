#include "track/segments/TemplateGroups.h"

#include "core/objects/Utilities.h"
#include "platform/data/Resources.h"
#include "platform/text/Unicode.h"

DESCRIBE_ENUM(Zephrun::TemplateGroups::Group, Main, Boss, Grapplex, Rails, Junctions, UmbrikEvent,
              WyndieEvent, FenloEvent, PellaEvent, BrakkaEvent)

namespace Zephrun {

TemplateGroups::TemplateSectionList TemplateGroups::Load(Group group) {
    const Object* root = Resources::LoadObject("Track/" + std::string(EnumName(group)));
    if (!root) return {};
    const std::vector<TemplateSection*> sections =
        Utilities::GetComponentsInChildrenNonRecursive<TemplateSection>(*root, true);
    return TemplateSectionList(sections.begin(), sections.end());
}

std::optional<TemplateGroups::Group> TemplateGroups::TryGetGroupForParameter(std::string_view parameter) {
    for (const Enumeration::Member& member : EnumerationOf<Group>().Members()) {
        if (EqualsIgnoringCase(member.Name, parameter)) return static_cast<Group>(member.Value);
    }
    return std::nullopt;
}

} // namespace Zephrun
