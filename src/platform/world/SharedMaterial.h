#pragma once

#include "platform/drawing/Material.h"

namespace platform {

// Renderers without their own material share one per combination of settings, so that they can be batched.
const Material& SharedMaterial(Material::Shader shader, bool isTransparent, bool isTwoSided);

} // namespace platform
