#pragma once

namespace Zephrun {

class GrapplexChanceBehaviour;
class RingMagnetChanceBehaviour;
class ShieldChanceBehaviour;

// Will know the sprites that the player has equipped. So far there are none.
class SpriteInventory {
public:
    // Switches the effect of the equipped sprite with this behaviour off.
    template <class Behaviour>
    static void EndEffect() {}
};

} // namespace Zephrun
