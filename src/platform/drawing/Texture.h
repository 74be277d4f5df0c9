#pragma once

#include <mutex>
#include <vector>

#include "platform/drawing/ResourceId.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// Layers of premultiplied pixels that shaders read. Like a mesh it is plain data; the renderer keeps the
// driver's copy and sends it what was written since.
class Texture {
public:
    // `isMinified`: shown far smaller than it is, so smaller versions are kept too.
    explicit Texture(Pixels pixels, bool isMinified = false);
    // One empty layer, to be written to.
    explicit Texture(glm::ivec2 size, bool isMinified = false) : Texture(Pixels(size), isMinified) {}

    void AddLayer();
    void Write(const Pixels& pixels, glm::ivec2 corner, int layer);

    glm::ivec2 Size() const { return m_size; }
    int Layers() const { return static_cast<int>(m_layers.size()); }

private:
    friend class TextureCopy;
    struct Change {
        int Layer;
        glm::ivec2 Min, Max;
    };

    ResourceId m_id;
    glm::ivec2 m_size;
    bool m_isMinified;
    mutable std::mutex m_guard; // of all below
    std::vector<Pixels> m_layers;
    // What was written, in order. A copy remembers how much of the list it has.
    std::vector<Change> m_changes;
};

} // namespace platform
