#pragma once

#include <memory>

#include "platform/drawing/ShaderValues.h"
#include "platform/drawing/Texture.h"

namespace platform {

// Defines how a mesh or an interface element is drawn: shader, tint, texture and render state.
struct Material {
    enum class Shader {
        Lit,      // two-tone lighting, fog and world bend
        Unlit,    // no lighting; fog and world bend
        Glow,     // additive blending
        Backdrop, // for sky models: unlit, behind everything else, no fog and no bend
        Sky,      // fills the background; use it as `View::Sky` or on a draw item without a mesh
        Interface,
        Greyscale, // interface, desaturated
        Chevrons,  // interface: stripes on the second UV channel, scrolled by _ScrollOffset
    };

    Shader Kind = Shader::Lit;
    Color Tint;
    std::shared_ptr<const platform::Texture> Texture; // null: vertex colours only
    bool IsTransparent = false;                       // alpha-blended, back to front
    bool IsTwoSided = false;
    int SortingOrder = 0; // among transparent items, higher orders are drawn later
    ShaderValues Values;
};

} // namespace platform
