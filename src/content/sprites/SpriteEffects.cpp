/*
 * Hands out a sprite's particle systems by level or for a consumable, and can switch them all off.
 * DisableAllEffects gives a clean start from which the wanted effects can be turned on.
 */
#include "content/sprites/SpriteEffects.h"

#include "platform/particles/ParticleSystem.h"

namespace Zephrun {

DESCRIBE(SpriteEffects, Component, m_durableEffects, m_durableActiveEffects, m_consumableEffect,
         m_consumableActiveEffect)

ParticleSystem* SpriteEffects::GetDurableEffect(DurableSprite::Level level) const {
    return DurableSprite::EntryAt(m_durableEffects, level).Get();
}

ParticleSystem* SpriteEffects::GetDurableActiveEffect(DurableSprite::Level level) const {
    return DurableSprite::EntryAt(m_durableActiveEffects, level).Get();
}

ParticleSystem* SpriteEffects::GetConsumableEffect() const { return m_consumableEffect.Get(); }
ParticleSystem* SpriteEffects::GetConsumableActiveEffect() const { return m_consumableActiveEffect.Get(); }

void SpriteEffects::DisableAllEffects() {
    // Entries may be null, hence the test. A system shared by several levels is switched off once
    // per entry, with the same result.
    const auto disable = [](const Ref<ParticleSystem>& effect) {
        if (effect) effect->Owner().SetActive(false);
    };
    std::ranges::for_each(m_durableEffects, disable);
    std::ranges::for_each(m_durableActiveEffects, disable);
    disable(m_consumableEffect);
    disable(m_consumableActiveEffect);
}

} // namespace Zephrun
