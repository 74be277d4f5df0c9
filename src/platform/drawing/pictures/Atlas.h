#pragma once

#include <memory>

#include "platform/drawing/Texture.h"

namespace platform {

// One texture for all small pictures and letters, so that a whole page is drawn in few calls.
class Atlas {
public:
    struct Region {
        glm::vec2 Min{0}, Max{0}; // texture coordinates
        float Layer = 0;
        uint32_t Generation = 0;
    };
    static constexpr int LayerSize = 1024;
    static constexpr int LargestItem = LayerSize / 2;

    static Atlas& Get();

    // Premultiplied pixels, at most `LargestItem` wide and high.
    Region Add(const Pixels& pixels);
    // What was added in an earlier edition is gone.
    bool IsValid(const Region& region) const { return region.Generation == m_generation; }
    // A spot of white, for plain areas.
    const Region& White() const { return m_white; }
    const std::shared_ptr<const Texture>& CurrentTexture() const { return m_sheet; }

    // Between two frames: begins a new edition when too much has gathered, as after many sizes of the window.
    // Everything is then drawn anew where it is still shown.
    void ResetIfFull();

private:
    // A row of items of about the same height.
    struct Shelf {
        int Layer;
        int Bottom;
        int Height;
        int Used;
    };

    Atlas() { Begin(); }
    void Begin();
    Shelf& FindShelf(glm::ivec2 size);

    std::shared_ptr<Texture> m_texture;
    std::shared_ptr<const Texture> m_sheet;
    std::vector<Shelf> m_shelves;
    int m_top = 0; // of the last layer's shelves
    Region m_white;
    uint32_t m_generation = 0;
};

} // namespace platform
