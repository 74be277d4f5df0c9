#pragma once

#include "core/Platform.h"

namespace Zephrun {

class TemplateSection;

// The <include> element, which adds the sections of another file to a list. See TemplateGroups.h.
class TemplateSectionFile : public Component {
    REFLECTED
public:
    // A resource path without the file extension.
    const std::string& File() const { return m_file; }
    // Throws if there is no such file.
    void SetFile(const std::string& file);
    // Appends the file's own sections, not those that it includes. A broken file is logged and skipped.
    void AppendSections(std::vector<Ref<TemplateSection>>& sections) const;

private:
    std::string m_file;
};

} // namespace Zephrun
