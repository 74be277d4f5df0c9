#pragma once

#include <array>
#include <filesystem>

#include "platform/data/Asset.h"
#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// An image from the data folder (SVG or PNG) or from pixels in memory. An SVG is rasterised on a worker
// thread at exactly the size at which it is shown, and cached per size.
//
// The root of an SVG can have three extra attributes. data-border="left top right bottom" gives the
// nine-slice borders, which keep their size when the picture is stretched. data-edge="depth color" gives it a
// bottom edge. data-equal-columns="true" marks a vertical gradient or stripes, of which one column is
// rasterised and stretched. The SVG library draws neither text nor filters, and needs gradient ends in
// percent or in user space.
class Picture : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 2> FileExtensions{".svg", ".png"};
    static constexpr std::string_view Folder = "pictures"; // optional in paths: "interface/panel"
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file); // throws an Error
    static std::shared_ptr<Picture> FromPixels(Pixels pixels);
    // The picture for untextured areas.
    static const std::shared_ptr<Picture>& White();

    glm::vec2 Size() const { return m_size; } // in SVG units or pixels
    bool HasBorder() const { return m_border != std::array<float, 4>{}; }

    // A tinted copy of the picture that is drawn behind it and `Depth` lower, so that it looks raised. A
    // depth of 0 means no edge.
    struct Edge {
        float Depth = 0;
        Color Tint;
    };
    const Edge& BottomEdge() const { return m_edge; }

    // Fills `quads` to cover the area from `min` to `max`. `pixelsPerUnit` is the scale at rest; apply
    // scaling effects through the placement in the draw list. Returns false while this size is still being
    // rasterised. `quads` then show another size or nothing, so call it again in the next frame.
    bool BuildQuads(glm::vec2 min, glm::vec2 max, float pixelsPerUnit, InterfaceQuads& quads);

    // Returns the whole picture as a texture of this width, for materials in the world. The texture is
    // transparent until a worker has rasterised it.
    std::shared_ptr<const Texture> MakeTexture(int width) const;

private:
    struct Raster; // the picture rasterised at one size

    void ReadSvg(const std::filesystem::path& file);
    std::shared_ptr<const Raster> FindRaster(glm::ivec2 size);

    glm::vec2 m_size{0};
    std::array<float, 4> m_border{}; // left, top, right, bottom
    Edge m_edge;
    bool m_hasEqualColumns = false;
    std::shared_ptr<const std::string> m_svg;       // the SVG source; null for a bitmap
    std::vector<std::shared_ptr<Raster>> m_rasters; // oldest first
};

} // namespace platform
