#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Keeps the tutorial's phase FTUE_Character_Purchase, in which the player buys a second character, from
// becoming a dead end. Like FTUEManager, it belongs in a scene.
class CharacterPurchaseTutorial : public Component {
    REFLECTED
public:
    // Whether the tutorial makes sure that the player can pay this price.
    static bool PaysFor(int32_t cost);
    // Call this before the purchase. The player may have spent the tutorial's premium rings on something
    // else.
    static void TopUpRings(int32_t cost);

protected:
    void OnFrame() override;
};

} // namespace Zephrun
