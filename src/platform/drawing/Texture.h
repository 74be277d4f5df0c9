#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "platform/drawing/ResourceId.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// One or more layers of premultiplied pixels. Like a mesh it is plain data until it is first drawn. The
// renderer then moves the pixels to the GPU, so that they are not held twice, and moves them back when it is
// destroyed.
class Texture {
public:
    // Use mipmaps for textures that are shown much smaller than their size.
    explicit Texture(Pixels pixels, bool hasMipmaps = false);
    // Creates one transparent layer, to be filled with `Write`.
    explicit Texture(glm::ivec2 size, bool hasMipmaps = false)
        : m_content(std::make_shared<Content>(size, hasMipmaps)) {}

    void AddLayer();
    void Write(Pixels pixels, glm::ivec2 corner, int layer);

    glm::ivec2 Size() const { return m_content->Size; }
    int Layers() const { return m_content->Layers; }

private:
    friend class GpuTexture;
    struct Region {
        platform::Pixels Pixels;
        glm::ivec2 Corner;
        int Layer;
    };
    struct Content {
        const glm::ivec2 Size;
        const bool HasMipmaps;
        std::mutex Mutex; // guards the members below
        int Layers = 1;
        std::vector<Region> Written; // in order, and not yet on the GPU
    };

    ResourceId m_id;
    std::shared_ptr<Content> m_content; // the renderer has a weak reference, which ends with the texture
};

} // namespace platform
