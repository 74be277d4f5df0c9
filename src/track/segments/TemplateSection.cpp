/*
 * Backs the section element of scene files. The scene reader calls CollectChildren, which fills
 * the list of segments that CanBeLaid and ContainsJuntion read later.
 */
#include "track/segments/TemplateSection.h"

#include "core/objects/Utilities.h"
#include "platform/data/SceneReader.h"
#include "track/supply/MissingContent.h"

DESCRIBE_ENUM(Zephrun::TemplateSection::Themes, Rings, Enemies, Orbs)

namespace Zephrun {
namespace {

// The variable exists only for its initializer, which registers the element during static
// initialization.
[[maybe_unused]] const bool hasSectionElement =
    SceneReader::AddKind({"section", {&TemplateSection::s_class}, {}, &TemplateSection::CollectChildren});

} // namespace

DESCRIBE(TemplateSection, Component, m_type, m_difficultyMin, m_difficultyMax, m_themes, m_isTutorial,
         m_groupMask, m_isGroundRails, m_isTunnelExit)

void TemplateSection::CollectChildren(Object& section) {
    section.SetActive(false); // a template is only read, so its components must not run
    std::vector<Ref<TemplateSegment>>& segments = section.Get<TemplateSection>()->m_templateSegments;
    // Only direct children count, and their order here is the order of the section's segments.
    for (TemplateSegment* segment :
         Utilities::GetComponentsInChildrenNonRecursive<TemplateSegment>(section, true)) {
        segments.push_back(segment);
    }
}

bool TemplateSection::CanBeLaid() const {
    if (m_templateSegments.empty())
        ReportMissingContent("The section \"" + Name() + "\" has no segments and is skipped");
    return !m_templateSegments.empty();
}

std::optional<TrackSegment::Type> TemplateSection::ContainsJuntion() const {
    // The first fork decides, so a second one in the same section has no effect on the result.
    for (const Ref<TemplateSegment>& segment : m_templateSegments) {
        if (TrackSegment::IsFork(segment->SegmentType())) return segment->SegmentType();
    }
    return std::nullopt;
}

} // namespace Zephrun
