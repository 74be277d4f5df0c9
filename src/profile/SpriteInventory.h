#pragma once

#include "content/sprites/SpriteBehaviours.h"

namespace Zephrun {

class PlayerStateWriter;

// The companion sprites that the player owns and has equipped.
// PENDING: SpriteInventory. Placeholder: it holds no sprites.
class SpriteInventory {
public:
    // Returns null for an empty slot.
    static SpriteInstance* GetSpriteInSlot(int32_t /*slot*/) { return nullptr; }
    // Returns the sprite that was in the slot when the run began, even if it has been used up since.
    static SpriteInstance* GetRunningSpriteInSlot(int32_t /*slot*/) { return nullptr; }

    // These return null if the database has no matching sprite. The new sprite is not yet in the inventory.
    using NewSprite = std::shared_ptr<SpriteInstance>;
    static NewSprite CreateSpriteInstance(const SpriteDefinition& /*definition*/) { return nullptr; }
    static NewSprite CreateRandomSpriteInstance() { return nullptr; }
    static NewSprite CreateRandomDurableSpriteInstance(int32_t /*level*/) { return nullptr; }
    static NewSprite CreateRandomConsumableSpriteInstance() { return nullptr; }
    static NewSprite CreateRandomConsumableSpriteInstance(int32_t /*rank*/) { return nullptr; }
    static bool Add(NewSprite /*instance*/, PlayerStateWriter& /*writer*/) { return false; }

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
