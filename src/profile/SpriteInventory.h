#pragma once

#include "content/sprites/SpriteBehaviours.h"

namespace Zephrun {

// The companion sprites that the player owns and has equipped.
// PENDING: SpriteInventory. Placeholder: it holds no sprites.
class SpriteInventory {
public:
    // Returns null for an empty slot.
    static SpriteInstance* GetSpriteInSlot(int32_t /*slot*/) { return nullptr; }

    // Returns the behaviour of the run's first sprite that has exactly this class, and sets `instance` to
    // that sprite. Both are null if there is no such sprite.
    template <class Behaviour>
    static Behaviour* GetEquippedBehaviour(SpriteInstance*& instance) {
        instance = nullptr;
        return nullptr;
    }

    // Returns the equipped sprite's factor at its current level, or `neutral` without such a sprite:
    //     GetEquippedFactor(&ComboWindowBehaviour::GetExtraDuration, 0.0f)
    template <class Behaviour, class T>
    static T GetEquippedFactor(T (Behaviour::*factor)(const SpriteInstance*, bool) const, T neutral) {
        SpriteInstance* instance;
        const Behaviour* behaviour = GetEquippedBehaviour<Behaviour>(instance);
        return behaviour ? (behaviour->*factor)(instance, false) : neutral;
    }

    // Switches the effect of the equipped sprite that has this behaviour, if there is one.
    template <class Behaviour>
    static void SetEffectActive(bool active) {
        SpriteInstance* instance;
        if (GetEquippedBehaviour<Behaviour>(instance)) instance->SetEffectActive(active);
    }
};

} // namespace Zephrun
