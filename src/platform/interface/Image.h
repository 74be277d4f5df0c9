#pragma once

#include "platform/interface/Graphic.h"

namespace platform {

// Fills its rectangle with a picture or, without one, with a solid colour.
class Image : public Graphic {
    REFLECTED
public:
    std::shared_ptr<Picture> sprite;
    // The visible fraction, from 0 to 1. A nine-slice picture is resized and keeps its borders. Any other
    // picture is cropped.
    float fillAmount = 1;
    bool fillsUpwards = false; // otherwise from left to right

    const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;
    bool IsWaitingForPicture() const override { return !m_isFinal && m_quads.Vertices.empty(); }
    Picture::Edge BottomEdge() const override { return sprite ? sprite->BottomEdge() : Picture::Edge(); }

private:
    // The inputs that the cached quads were built from.
    struct Source {
        std::shared_ptr<Picture> Sprite;
        glm::vec2 Size{0};
        glm::vec2 Filled{0};
        float PixelsPerUnit = 0;
        std::shared_ptr<const platform::Texture> Texture; // the atlas texture, which changes on a reset
        bool operator==(const Source&) const = default;
    };

    Source m_source;
    InterfaceQuads m_quads;
    bool m_isFinal = false; // false while the picture is still being rasterised at this size
};

} // namespace platform
