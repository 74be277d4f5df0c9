/*
 * Turns the settings of a template streak into a list of rings, which the base class writes into
 * the spawned streak.
 */
#include "content/rings/EditorRingStreak.h"

#include "content/rings/Sequence.h"
#include "content/rings/Settings.h"

namespace Zephrun {

DESCRIBE(EditorRingStreak, LightWeightRingStreak, m_springArcRingCount, m_springArcPattern,
         m_overrideRingSpacing, m_ringSpacing, SetLength)

void EditorRingStreak::WriteRings(std::vector<Ring>& rings) const {
    constexpr glm::vec3 up(0, 1, 0), start(0);
    const Sequence* sequence = Get<Sequence>();
    const Ring::Type type = sequence ? sequence->Type() : Ring::Type::Gold;
    rings.clear();

    // These rings need no offsets, since the spring layout derives each place from the ring's
    // index.
    if (m_ownerSpring) {
        const std::vector<Ring::Type>& pattern = m_springArcPattern;
        for (int i = 0; i < m_springArcRingCount; ++i)
            rings.emplace_back(pattern.empty() ? type : pattern[i % pattern.size()], start, up, start);
        return;
    }
    const float spacing = m_overrideRingSpacing && m_ringSpacing > 0 ? m_ringSpacing : Settings::Spacing();
    // A length of 11 with spacing 2.5 gives 4 gaps of 2.75 and 5 rings. A zero length gives one
    // ring.
    const float gaps = std::round(glm::length(m_endPointOffset) / spacing);
    for (float i = 0; i <= gaps; ++i)
        rings.emplace_back(type, m_endPointOffset * (i / std::max(gaps, 1.0f)), up, start);
}

} // namespace Zephrun
