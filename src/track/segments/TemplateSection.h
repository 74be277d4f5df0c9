#pragma once

#include "core/flags/BitFlags32.h"
#include "track/segments/TemplateSegment.h"
#include "track/segments/Track.h"

namespace Zephrun {

// A sequence of segment templates (see TemplateSegment.h), with the difficulties and themes for which the
// generator may choose it:
//
//     <section name="RingsA" m_difficultyMax="10" m_themes="Rings">
//       <segment name="Plain-01"/>
//       <segment name="Gap-01" Lanes="Straight, Gap, Straight"/>
//     </section>
class TemplateSection : public Component {
    REFLECTED
public:
    enum class Themes { Rings = 1, Enemies = 2, Orbs = 4 };

    // Called by the scene reader. Collects the segments among the children.
    static void CollectChildren(Object& section);

    Track::Type TrackType() const { return m_type; }
    const std::vector<Ref<TemplateSegment>>& TemplateSegments() const { return m_templateSegments; }
    // Logs an error and returns false if the section has no segments.
    bool CanBeLaid() const;
    // Both bounds are inclusive.
    bool IsForDifficulty(float difficulty) const {
        return m_difficultyMin <= difficulty && difficulty <= m_difficultyMax;
    }
    float DifficultyMin() const { return m_difficultyMin; }
    float DifficultyMax() const { return m_difficultyMax; }
    Themes SectionThemes() const { return m_themes; }
    void SetSectionThemes(Themes themes) { m_themes = themes; }
    // Sections of these two kinds are laid only on request.
    bool IsGroundRails() const { return m_isGroundRails; }
    bool IsTunnelExit() const { return m_isTunnelExit && !m_isGroundRails; }

    // Two notes of the author, which decide nothing: whether the section teaches, and to which of the
    // TemplateGroups it belongs. The mask has a bit for each group.
    bool IsTutorial() const { return m_isTutorial; }
    BitFlags32 GroupMask() const { return m_groupMask; }
    bool IsInGroup(int32_t group) const { return m_groupMask.IsIndexSet(group); }

    // The type of the first fork segment, if there is one.
    std::optional<TrackSegment::Type> ContainsJuntion() const;

private:
    Track::Type m_type = Track::Type::Main;
    float m_difficultyMin = 1;
    float m_difficultyMax = 1;
    Themes m_themes{};
    bool m_isTutorial = false;
    BitFlags32 m_groupMask;
    bool m_isGroundRails = false;
    bool m_isTunnelExit = false;
    std::vector<Ref<TemplateSegment>> m_templateSegments;
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::TemplateSection::Themes> = true;
