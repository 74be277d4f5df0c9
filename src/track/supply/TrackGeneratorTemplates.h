#pragma once

#include "track/segments/TemplateGroups.h"

namespace Zephrun {

class TrackGenerator;

// Loads the section templates for the TrackGenerator on the same object.
class TrackGeneratorTemplates : public Component {
    REFLECTED
public:
    // Replaces a generator's sections with those of another group, for a boss or event run. Returns false for
    // an unknown or empty group, and for the main group.
    static bool TryLoadTrackTemplatesIntoGenerator(std::string_view trackParameter,
                                                   TrackGenerator& generator);
    static bool TryLoadTrackTemplatesIntoGenerator(TemplateGroups::Group group, TrackGenerator& generator);

    TemplateGroups::Group Group() const { return m_group; }
    bool IsLoaded() const { return m_isLoaded; }
    const TemplateGroups::TemplateSectionList& TemplateSections() const { return m_list; }

protected:
    void OnStart() override;

private:
    TemplateGroups::Group m_group = TemplateGroups::Group::Main;
    TemplateGroups::TemplateSectionList m_list;
    bool m_isLoaded = false;
};

} // namespace Zephrun
