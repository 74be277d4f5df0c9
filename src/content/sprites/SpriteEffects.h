#pragma once

#include "content/sprites/DurableSprite.h"

namespace platform {
class ParticleSystem;
}

namespace Zephrun {

// The looks of a sprite in a run, at the root of its effect template. One idle effect is always shown, and
// an active effect is added while the behaviour is in force. The getters return null for a missing entry.
class SpriteEffects : public Component {
    REFLECTED
public:
    ParticleSystem* GetDurableEffect(DurableSprite::Level level) const;
    ParticleSystem* GetDurableActiveEffect(DurableSprite::Level level) const;
    ParticleSystem* GetConsumableEffect() const;
    ParticleSystem* GetConsumableActiveEffect() const;
    void DisableAllEffects();

private:
    // One entry per level. Levels may share a system.
    std::vector<Ref<ParticleSystem>> m_durableEffects;
    std::vector<Ref<ParticleSystem>> m_durableActiveEffects;
    Ref<ParticleSystem> m_consumableEffect;
    Ref<ParticleSystem> m_consumableActiveEffect;
};

} // namespace Zephrun
