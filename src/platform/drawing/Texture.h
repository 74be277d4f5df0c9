#pragma once

#include <mutex>
#include <vector>

#include "platform/drawing/ResourceId.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// One or more layers of premultiplied pixels. Like a mesh it is plain data: the renderer keeps the GPU
// texture and uploads the regions that have changed.
class Texture {
public:
    // Use mipmaps for textures that are shown much smaller than their size.
    explicit Texture(Pixels pixels, bool hasMipmaps = false);
    // Creates one transparent layer, to be filled with `Write`.
    explicit Texture(glm::ivec2 size, bool hasMipmaps = false) : Texture(Pixels(size), hasMipmaps) {}

    void AddLayer();
    void Write(const Pixels& pixels, glm::ivec2 corner, int layer);

    glm::ivec2 Size() const { return m_size; }
    int Layers() const { return static_cast<int>(m_layers.size()); }

private:
    friend class GpuTexture;
    struct Change {
        int Layer;
        glm::ivec2 Min, Max;
    };

    ResourceId m_id;
    glm::ivec2 m_size;
    bool m_hasMipmaps;
    mutable std::mutex m_mutex; // guards the members below
    std::vector<Pixels> m_layers;
    // Every region that was written, in order. A `GpuTexture` remembers how many of them it has uploaded.
    std::vector<Change> m_changes;
};

} // namespace platform
