#include "track/segments/TemplateGroups.h"

#include "platform/data/Resources.h"
#include "platform/text/Unicode.h"
#include "track/segments/TemplateSectionFile.h"

DESCRIBE_ENUM(Zephrun::TemplateGroups::Group, Main, Boss, Grapplex, Rails, Junctions, UmbrikEvent,
              WyndieEvent, FenloEvent, PellaEvent, BrakkaEvent)

namespace Zephrun {

TemplateGroups::TemplateSectionList TemplateGroups::Load(Group group) {
    const Object* root = Resources::LoadObject("Track/" + std::string(EnumName(group)));
    if (!root) return {};
    TemplateSectionList sections;
    const auto add = [&](const Object& object) {
        if (auto* section = object.Get<TemplateSection>()) sections.push_back(section);
    };
    for (const auto& child : root->Children()) {
        add(*child);
        const auto* include = child->Get<TemplateSectionFile>();
        if (const Object* included = include ? Resources::LoadObject(include->File()) : nullptr) {
            for (const auto& section : included->Children()) add(*section);
        }
    }
    return sections;
}

std::optional<TemplateGroups::Group> TemplateGroups::TryGetGroupForParameter(std::string_view parameter) {
    for (const Enumeration::Member& member : EnumerationOf<Group>().Members()) {
        if (EqualsIgnoringCase(member.Name, parameter)) return static_cast<Group>(member.Value);
    }
    return std::nullopt;
}

} // namespace Zephrun
