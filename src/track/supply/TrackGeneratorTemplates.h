#pragma once

#include "track/segments/TemplateGroups.h"

namespace Zephrun {

class TrackGenerator;

// Loads what the generator beside it lays.
class TrackGeneratorTemplates : public Component {
    REFLECTED
public:
    // Gives a generator the sections of another group, for a run with its own. False when the group has none;
    // the main group is never such a one.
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
