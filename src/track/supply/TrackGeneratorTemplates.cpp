/*
 * Supplies section templates to the TrackGenerator in two ways. At start the component loads its
 * own group into a list that the generator reads, and the static methods load another group
 * straight into a given generator.
 */
#include "track/supply/TrackGeneratorTemplates.h"

#include "core/log/PQOutput.h"
#include "track/supply/TrackGenerator.h"

namespace Zephrun {

DESCRIBE(TrackGeneratorTemplates, Component, m_group)

void TrackGeneratorTemplates::OnStart() {
    m_list = TemplateGroups::Load(m_group);
    if (m_list.empty())
        PQOutput::LogError("There are no section templates \"Track/" + std::string(EnumName(m_group)) + "\"");
    // Set even when the list is empty: it means that loading has been tried.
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
    const TemplateGroups::TemplateSectionList list = TemplateGroups::Load(group);
    // An empty group leaves the generator's sections as they were. Otherwise the normal list is
    // rebuilt at once.
    if (!list.empty()) generator.OverrideTemplates(list, true);
    return !list.empty();
}

} // namespace Zephrun
