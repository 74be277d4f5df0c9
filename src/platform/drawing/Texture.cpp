#include "platform/drawing/Texture.h"

namespace platform {

Texture::Texture(Pixels pixels, bool hasMipmaps) : m_size(pixels.Size), m_hasMipmaps(hasMipmaps) {
    m_layers.push_back(std::move(pixels));
}

void Texture::AddLayer() {
    const std::lock_guard lock(m_mutex);
    m_layers.emplace_back(m_size);
}

void Texture::Write(const Pixels& pixels, glm::ivec2 corner, int layer) {
    const std::lock_guard lock(m_mutex);
    Pixels& target = m_layers.at(layer);
    for (int y = 0; y < pixels.Size.y; ++y) {
        std::copy_n(&pixels.Data[size_t(y) * pixels.Size.x], pixels.Size.x,
                    &target.At(corner.x, corner.y + y));
    }
    m_changes.push_back({layer, corner, corner + pixels.Size});
}

} // namespace platform
