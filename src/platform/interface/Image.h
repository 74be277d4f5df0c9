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

    const InterfacePieces& Shape(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;
    bool IsBeingDrawn() const override { return !m_isFinal && m_shape.Vertices.empty(); }
    Picture::Edge Edge() const override { return sprite ? sprite->StandsOn() : Picture::Edge(); }

private:
    // What the shape was made of.
    struct Source {
        std::shared_ptr<Picture> Sprite;
        glm::vec2 Size{0};
        glm::vec2 Filled{0};
        float PixelsPerUnit = 0;
        std::shared_ptr<const Texture> Sheet; // of small pictures; may begin anew
        bool operator==(const Source&) const = default;
    };

    Source m_source;
    InterfacePieces m_shape;
    bool m_isFinal = false; // the picture may still be drawn in this size
};

} // namespace platform
