/*
 * Backs the include element. SetFile checks and keeps the path, and AppendSections loads that file
 * and adds its sections to the caller's list.
 */
#include "track/segments/TemplateSectionFile.h"

#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/data/SceneReader.h"
#include "track/segments/TemplateSection.h"

namespace Zephrun {
namespace {

[[maybe_unused]] const bool isIncludeKindRegistered =
    SceneReader::AddKind({"include", {&TemplateSectionFile::s_class}});

} // namespace

DESCRIBE(TemplateSectionFile, Component, SetFile)

void TemplateSectionFile::SetFile(const std::string& file) {
    // Checked before the assignment, so a wrong path leaves the old one in place.
    if (!Resources::FindFile(file)) throw FormatError("there is no section file \"" + file + "\"");
    m_file = file;
}

void TemplateSectionFile::AppendSections(std::vector<Ref<TemplateSection>>& sections) const {
    const Object* root = Resources::LoadObject(m_file);
    if (!root) return;
    for (const auto& child : root->Children()) {
        // Nested include elements are passed over, so two files that name each other cannot cause
        // endless loading.
        if (auto* section = child->Get<TemplateSection>()) sections.push_back(section);
    }
}

} // namespace Zephrun
