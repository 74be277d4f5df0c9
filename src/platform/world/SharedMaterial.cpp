#include "platform/world/SharedMaterial.h"

namespace platform {

const Material& SharedMaterial(Material::Shader shader, bool isTransparent, bool isTwoSided) {
    static const auto materials = [] {
        std::array<Material, 32> all;
        for (std::size_t i = 0; i < all.size(); ++i) {
            all[i].Kind = static_cast<Material::Shader>(i / 4);
            all[i].IsTransparent = i & 1;
            all[i].IsTwoSided = i & 2;
        }
        return all;
    }();
    return materials[static_cast<std::size_t>(shader) * 4 + isTransparent + 2 * isTwoSided];
}

} // namespace platform
