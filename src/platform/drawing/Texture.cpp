/*
 * Queues pixel regions, in order and under a lock, until the renderer takes them.
 */
#include "platform/drawing/Texture.h"

namespace platform {

Texture::Texture(Pixels pixels, bool hasMipmaps) : Texture(pixels.Size, hasMipmaps) {
    // No lock is needed, because nothing else can reach the content yet.
    m_content->Written.push_back({std::move(pixels), {0, 0}, 0});
}

void Texture::AddLayer() {
    const std::lock_guard lock(m_content->Mutex);
    ++m_content->Layers;
}

void Texture::Write(Pixels pixels, glm::ivec2 corner, int layer) {
    const std::lock_guard lock(m_content->Mutex);
    m_content->Written.push_back({std::move(pixels), corner, layer});
}

} // namespace platform
