#include "platform/drawing/Texture.h"

namespace platform {

Texture::Texture(Pixels pixels, bool hasMipmaps) : Texture(pixels.Size, hasMipmaps) {
    m_written.push_back({std::move(pixels), {0, 0}, 0});
}

void Texture::AddLayer() {
    const std::lock_guard lock(m_mutex);
    ++m_layers;
}

void Texture::Write(Pixels pixels, glm::ivec2 corner, int layer) {
    const std::lock_guard lock(m_mutex);
    m_written.push_back({std::move(pixels), corner, layer});
}

} // namespace platform
