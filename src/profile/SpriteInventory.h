#pragma once

namespace Zephrun {

// PENDING: GrapplexChanceBehaviour, RingMagnetChanceBehaviour, ShieldChanceBehaviour. Only declared.
class GrapplexChanceBehaviour;
class RingMagnetChanceBehaviour;
class ShieldChanceBehaviour;

// The companion sprites that the player owns and has equipped.
// PENDING: SpriteInventory. Placeholder: it holds no sprites.
class SpriteInventory {
public:
    // Ends the effect of the equipped sprite that has this behaviour.
    template <class Behaviour>
    static void EndEffect() {}
};

} // namespace Zephrun
