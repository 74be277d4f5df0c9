#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

namespace Zephrun {

// Tints the particle system on its object with one of a sprite's two colours. Every change also removes the
// live particles, including those of the systems below it.
class SpriteColourModifier : public Component {
    REFLECTED
public:
    enum class UseColour : int32_t { Primary = 0, Secondary = 1 };

    UseColour SelectedColour() const { return m_useColour; }
    void SetSelectedColour(UseColour colour) { m_useColour = colour; }

    void SetColours(Color primary, Color secondary);
    void ApplyParticleSystemColour();
    // Restores the colour that the system was authored with.
    void ResetColours();

protected:
    void OnCreate() override { ApplyParticleSystemColour(); }

private:
    void SetStartColour(Color colour);

    UseColour m_useColour = UseColour::Primary;
    // Recorded at the first change, which comes before OnCreate if the object is inactive.
    std::optional<Color> m_originalStartColour;
    Color m_primaryColour;
    Color m_secondaryColour;
};

} // namespace Zephrun
