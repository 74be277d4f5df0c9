#include "platform/world/SharedMaterial.h"

#include <array>

namespace platform {
namespace {

const auto sharedMaterials = [] {
    std::array<Material, 32> all;
    for (std::size_t i = 0; i < all.size(); ++i) {
        all[i].Kind = static_cast<Material::Shader>(i / 4);
        all[i].IsTransparent = i & 1;
        all[i].IsTwoSided = i & 2;
    }
    return all;
}();

} // namespace

const Material& SharedMaterial(Material::Shader shader, bool isTransparent, bool isTwoSided) {
    return sharedMaterials[static_cast<std::size_t>(shader) * 4 + isTransparent + 2 * isTwoSided];
}

} // namespace platform
