/*
 * Plays a pooled effect at its object's pose when the PlayContactEffect message reaches the
 * object.
 */
#include "content/placeables/ContactEffectSource.h"

#include "content/placeables/ContactEffect.h"

namespace Zephrun {

DESCRIBE(ContactEffectSource, Component, m_effect, PlayContactEffect)

void ContactEffectSource::PlayContactEffect() { ContactEffect::Play(m_effect, Owner()); }

} // namespace Zephrun
