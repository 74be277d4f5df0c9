#pragma once

#include "content/sprites/DurableSprite.h"
#include "content/sprites/SpriteInstance.h"

namespace Zephrun {

// What a companion sprite does in a run; SpriteBehaviours.h has the subclasses. A behaviour only holds the
// strength of its effect. The code that owns the effect asks SpriteInventory for it.
class SpriteBehaviour : public Component {
    REFLECTED
};

// The strength of an effect, for each level of a durable sprite and for a consumable sprite of any rank.
template <class T>
struct SpriteBehaviourValues {
    std::vector<T> m_durableLevelFactors;
    T m_consumableFactor = 0;

    T GetDurableLevelFactor(DurableSprite::Level level, T neutral = 0) const {
        return DurableSprite::EntryAt(m_durableLevelFactors, level, neutral);
    }
    T GetConsumableFactor() const { return m_consumableFactor; }

    // Returns the factor of this sprite at its current or its next level, or `neutral` without a sprite.
    T GetFactor(const SpriteInstance* instance, bool nextLevel, T neutral = 0) const {
        if (!instance) return neutral;
        if (instance->Type() == SpriteDefines::SpriteType::Consumable) return GetConsumableFactor();
        if (instance->Type() != SpriteDefines::SpriteType::Durable) return neutral;
        const int32_t level = instance->GetAbstractLevel() + (nextLevel ? 1 : 0);
        return GetDurableLevelFactor(DurableSprite::ClampLevel(level), neutral);
    }
};

struct SpriteBehaviourValuesFloat : SpriteBehaviourValues<float> {
    REFLECTED_RECORD
};

struct SpriteBehaviourValuesInt : SpriteBehaviourValues<int32_t> {
    REFLECTED_RECORD
};

// The base classes of the behaviours that have a table of factors.
class FloatSpriteBehaviour : public SpriteBehaviour {
    REFLECTED
public:
    SpriteBehaviourValuesFloat m_behaviourValues;
};

class IntSpriteBehaviour : public SpriteBehaviour {
    REFLECTED
public:
    SpriteBehaviourValuesInt m_behaviourValues;
};

} // namespace Zephrun
