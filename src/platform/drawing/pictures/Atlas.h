#pragma once

#include <memory>

#include "platform/drawing/Texture.h"

namespace platform {

// Packs all small pictures and glyphs into one texture, so that a page needs few draw calls.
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

    // The pixels must be premultiplied and at most `LargestItem` wide and high.
    Region Add(Pixels pixels);
    // A region becomes invalid when the atlas is reset.
    bool IsValid(const Region& region) const { return region.Generation == m_generation; }
    // A white texel for untextured quads.
    const Region& White() const { return m_white; }
    const std::shared_ptr<const Texture>& CurrentTexture() const { return m_sheet; }

    // Call this between frames. It starts a new generation when the atlas has too many layers, for example
    // after many window resizes. Whatever is still shown is then rasterised again.
    void ResetIfFull();

private:
    // How high each column of a layer is filled.
    using Skyline = std::array<int, LayerSize>;

    Atlas() { Reset(); }
    void Reset();
    static std::optional<glm::ivec2> TakeRoom(Skyline& skyline, glm::ivec2 size);

    std::shared_ptr<Texture> m_texture;
    std::shared_ptr<const Texture> m_sheet;
    std::vector<Skyline> m_skylines; // one for each layer
    Region m_white;
    uint32_t m_generation = 0;
};

} // namespace platform
