/*
 * Holds the data of a sprite bundle: its texts, its price and currency, and its contents, which
 * are a list of fixed sprites plus a number of random ones. The four classes after it add no
 * members of their own beyond the reflection data.
 */
#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Describes a bundle of sprites. The store sells sprites as VendorProducts, so nothing in the game reads this
// class or the others in this file.
class SpritePack : public Component {
    REFLECTED
public:
    enum class PackPaymentTypes : int32_t { Free, Rings, KorrinRings, Money };
    enum class PackValues : int32_t { Low, Med, High };

    int32_t GetSpritePackManagerIndex() const { return m_spritePackManagerIndex; }
    void SetSpritePackManagerIndex(int32_t index) { m_spritePackManagerIndex = index; }
    // Random and fixed sprites add up: 1 random and 3 predefined ones give 4, while the default
    // values give 1.
    int32_t GetNumberOfSpritesInPack() const {
        return NumberOfRandomisedSprites + static_cast<int32_t>(PreDefinedSprites.size());
    }

    std::string PackName = "Test Pack";
    std::string PackDescription = "Contains multiple sprites";
    bool AvailableInStore = true;
    PackPaymentTypes PackCurrency = PackPaymentTypes::Free;
    int32_t PackCost = 10;
    int32_t NumberOfRandomisedSprites = 1;
    float DurableConsumeableRatio = 0.5f;
    PackValues PackValue = PackValues::Low;
    std::vector<SpriteDefinition> PreDefinedSprites;

private:
    // Stays -1 until SetSpritePackManagerIndex is called.
    int32_t m_spritePackManagerIndex = -1;
};

class SpritePackManager : public MonoSingleton<SpritePackManager> {
    REFLECTED
};
class SpritePackButtonBinding : public Component {
    REFLECTED
};
class SpriteColourHelper : public Component {
    REFLECTED
};
class SpriteColourModifierHelper : public Component {
    REFLECTED
};

} // namespace Zephrun
