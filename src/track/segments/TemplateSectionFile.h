#pragma once

#include "core/Platform.h"

namespace Zephrun {

// An <include> element in a group's list of sections. It stands for the sections of another file; see
// TemplateGroups.h.
class TemplateSectionFile : public Component {
    REFLECTED
public:
    // A resource path without the file extension.
    const std::string& File() const { return m_file; }
    // Throws if there is no such file.
    void SetFile(const std::string& file);

private:
    std::string m_file;
};

} // namespace Zephrun
