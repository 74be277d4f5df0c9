#pragma once

#include "platform/interface/Graphic.h"

namespace platform {

// A picture that fills its rectangle, or without one a plain area.
class Image : public Graphic {
    REFLECTED
public:
    std::shared_ptr<Picture> sprite;
    // How much of it shows, from 0 to 1. A picture with ends that are not stretched keeps them, any other is
    // cut.
    float fillAmount = 1;
    bool fillsUpwards = false; // from the left otherwise

    const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;
    bool IsWaitingForPicture() const override { return !m_isFinal && m_quads.Vertices.empty(); }
    Picture::Edge BottomEdge() const override { return sprite ? sprite->BottomEdge() : Picture::Edge(); }

private:
    // What the shape was made of.
    struct Source {
        std::shared_ptr<Picture> Sprite;
        glm::vec2 Size{0};
        glm::vec2 Filled{0};
        float PixelsPerUnit = 0;
        std::shared_ptr<const platform::Texture> Texture; // of small pictures; may begin anew
        bool operator==(const Source&) const = default;
    };

    Source m_source;
    InterfaceQuads m_quads;
    bool m_isFinal = false; // the picture may still be drawn in this size
};

} // namespace platform
