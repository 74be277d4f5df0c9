#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "platform/drawing/ResourceId.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// One or more layers of premultiplied pixels. Like a mesh it is plain data until it is first drawn. The
// renderer then moves the pixels to the GPU, so that they are not held twice, and moves them back when it is
// destroyed. Always create a texture with std::make_shared.
class Texture : public std::enable_shared_from_this<Texture> {
public:
    // Use mipmaps for textures that are shown much smaller than their size.
    explicit Texture(Pixels pixels, bool hasMipmaps = false);
    // Creates one transparent layer, to be filled with `Write`.
    explicit Texture(glm::ivec2 size, bool hasMipmaps = false) : m_size(size), m_hasMipmaps(hasMipmaps) {}

    void AddLayer();
    void Write(Pixels pixels, glm::ivec2 corner, int layer);

    glm::ivec2 Size() const { return m_size; }
    int Layers() const { return m_layers; }

private:
    friend class GpuTexture;
    struct Region {
        Pixels Content;
        glm::ivec2 Corner;
        int Layer;
    };

    ResourceId m_id;
    glm::ivec2 m_size;
    bool m_hasMipmaps;
    mutable std::mutex m_mutex; // guards the members below
    int m_layers = 1;
    mutable std::vector<Region> m_written; // in order, and not yet on the GPU
};

} // namespace platform
