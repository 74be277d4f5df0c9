#pragma once

namespace Zephrun {

// Pieces and obstacles come in variants that fit the ground's height. A plain one has none of these.
struct GroundVariant {
    bool OverGround = false;
    bool SecondLevel = false;
    bool Transition = false; // between two levels of ground

    bool operator==(const GroundVariant&) const = default;
};

} // namespace Zephrun
