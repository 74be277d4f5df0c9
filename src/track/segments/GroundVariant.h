#pragma once

namespace Zephrun {

// Pieces and obstacles come in variants for different ground heights. The plain variant has no flag set.
struct GroundVariant {
    bool OverGround = false;
    bool SecondLevel = false;
    bool Transition = false; // joins two ground levels

    bool operator==(const GroundVariant&) const = default;
};

} // namespace Zephrun
