#pragma once

#include "track/segments/TemplateSegment.h"
#include "track/segments/Track.h"

namespace Zephrun {

// An ordered run of segment templates, which are its object's children, and when it may come:
//
//     <section name="RingsA" m_difficultyMax="10" m_themes="Rings">
//       <segment name="Straight-01" Lanes="Straight, Straight, Straight"/>
//     </section>
class TemplateSection : public Component {
    REFLECTED
public:
    enum class Themes { Rings = 1, Enemies = 2, Orbs = 4 };

    static void Gather(Object& section);

    Track::Type TrackType() const { return m_type; }
    const std::vector<Ref<TemplateSegment>>& TemplateSegments() const { return m_templateSegments; }
    // False, with a line in the log, when it has no segments.
    bool CanBeLaid() const;
    // Both ends belong to the band.
    bool IsForDifficulty(float difficulty) const {
        return m_difficultyMin <= difficulty && difficulty <= m_difficultyMax;
    }
    float DifficultyMin() const { return m_difficultyMin; }
    float DifficultyMax() const { return m_difficultyMax; }
    Themes SectionThemes() const { return m_themes; }
    // These come only where they are asked for.
    bool IsGroundRails() const { return m_isGroundRails; }
    bool IsTunnelExit() const { return m_isTunnelExit && !m_isGroundRails; }

    // The kind of its first fork, or nothing.
    std::optional<TrackSegment::Type> ContainsJuntion() const;

private:
    Track::Type m_type = Track::Type::Main;
    float m_difficultyMin = 1;
    float m_difficultyMax = 1;
    Themes m_themes{};
    bool m_isGroundRails = false;
    bool m_isTunnelExit = false;
    std::vector<Ref<TemplateSegment>> m_templateSegments;
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::TemplateSection::Themes> = true;
