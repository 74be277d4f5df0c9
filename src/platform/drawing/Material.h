#pragma once

#include <memory>

#include "platform/drawing/ShaderValues.h"
#include "platform/drawing/Texture.h"

namespace platform {

// How a mesh or a piece of the interface is drawn.
struct Material {
    enum class Shader {
        Lit,      // two tones, haze, bend
        Unlit,    // its colours as they are, haze, bend
        Glow,     // adds light to what is behind it
        Backdrop, // for models of the sky: its colours as they are, behind all else, neither haze nor bend
        Sky,      // fills what no mesh covers: `View::Sky`, or a thing without a mesh
        Interface,
        Greyscale, // interface, without its colours
        Chevrons,  // interface: stripes that run along the second texture channel by _ScrollOffset
    };

    Shader Kind = Shader::Lit;
    Color Tint;
    std::shared_ptr<const platform::Texture> Texture; // none: plain colours
    bool IsTransparent = false;                       // blended by its opacity, the farthest first
    bool IsTwoSided = false;
    int SortingOrder = 0; // of transparent things: the higher, the later
    ShaderValues Values;
};

} // namespace platform
