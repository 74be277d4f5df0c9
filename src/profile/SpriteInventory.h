#pragma once

namespace Zephrun {

class GrapplexChanceBehaviour;
class RingMagnetChanceBehaviour;
class ShieldChanceBehaviour;

// Will know the sprites that the player has equipped. So far there are none.
class SpriteInventory {
public:
    // Ends the effect of the equipped sprite that has this behaviour.
    template <class Behaviour>
    static void EndEffect() {}
};

} // namespace Zephrun
