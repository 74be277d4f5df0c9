/*
 * Tints the particle system along one path: SetColours and ApplyParticleSystemColour choose a
 * colour, ResetColours takes the recorded one, and SetStartColour applies it.
 */
#include "content/sprites/SpriteColourModifier.h"

#include "platform/particles/ParticleSystem.h"

DESCRIBE_ENUM(Zephrun::SpriteColourModifier::UseColour, Primary, Secondary)

namespace Zephrun {

DESCRIBE(SpriteColourModifier, Component, m_useColour, m_primaryColour, m_secondaryColour)

void SpriteColourModifier::SetColours(Color primary, Color secondary) {
    m_primaryColour = primary;
    m_secondaryColour = secondary;
    ApplyParticleSystemColour();
}

void SpriteColourModifier::ApplyParticleSystemColour() {
    SetStartColour(m_useColour == UseColour::Secondary ? m_secondaryColour : m_primaryColour);
}

void SpriteColourModifier::ResetColours() {
    // Without a recorded colour nothing has been tinted, so there is nothing to undo.
    if (m_originalStartColour) SetStartColour(*m_originalStartColour);
}

void SpriteColourModifier::SetStartColour(Color colour) {
    ParticleSystem* particles = Get<ParticleSystem>();
    if (!particles) return;
    // Recorded once, so that a second tint does not replace the authored colour.
    if (!m_originalStartColour) m_originalStartColour = particles->startColor;
    particles->startColor = colour;
    particles->Clear();
}

} // namespace Zephrun
