#include "track/supply/TrackGeneratorTemplates.h"

#include "core/log/PQOutput.h"
#include "track/supply/TrackGenerator.h"

namespace Zephrun {

DESCRIBE(TrackGeneratorTemplates, Component, m_group)

void TrackGeneratorTemplates::OnStart() {
    if (std::optional<TemplateGroups::TemplateSectionList> list = TemplateGroups::Load(m_group))
        m_list = std::move(*list);
    else
        PQOutput::LogError("There are no section templates \"Track/" + std::string(EnumName(m_group)) + "\"");
    m_isLoaded = true;
}

bool TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(std::string_view trackParameter,
                                                                 TrackGenerator& generator) {
    const std::optional<TemplateGroups::Group> group =
        TemplateGroups::TryGetGroupForParameter(trackParameter);
    return group && TryLoadTrackTemplatesIntoGenerator(*group, generator);
}

bool TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(TemplateGroups::Group group,
                                                                 TrackGenerator& generator) {
    if (group == TemplateGroups::Group::Main) return false;
    const std::optional<TemplateGroups::TemplateSectionList> list = TemplateGroups::Load(group);
    if (list) generator.OverrideTemplates(*list, true);
    return list.has_value();
}

} // namespace Zephrun
