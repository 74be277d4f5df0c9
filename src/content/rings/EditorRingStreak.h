#pragma once

#include "content/rings/LightWeightRingStreak.h"

namespace Zephrun {

// A streak in a section template. Instead of listing its rings, it spaces them evenly from its start to its
// end point. They are gold unless its object has a Sequence. See data/templates/track/rings.xml.
class EditorRingStreak : public LightWeightRingStreak {
    REFLECTED
public:
    // Sets the z of the end point. Templates use it as the attribute `Length`.
    void SetLength(float length) { m_endPointOffset.z = length; }

protected:
    void WriteRings(std::vector<Ring>& rings) const override;

private:
    // For a streak that follows a spring. The pattern of types repeats, and overrides the Sequence.
    int m_springArcRingCount = 20;
    std::vector<Ring::Type> m_springArcPattern;
    // Without the override, Settings::Spacing applies.
    bool m_overrideRingSpacing = false;
    float m_ringSpacing = 2.5f;
};

} // namespace Zephrun
