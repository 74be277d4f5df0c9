#pragma once

#include <array>
#include <filesystem>

#include "platform/data/Asset.h"
#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/pictures/Pixels.h"

namespace platform {

// A drawing of the data folder (SVG, PNG), or one from pixels. Drawings are made on worker threads in the
// very size in which they are shown, and kept by size.
//
// An SVG may say which of its edges keep their size when it is stretched, data-border="left top right
// bottom", and that it stands on an edge, data-edge="depth colour". Gradients end in percent or in user
// space, and there is neither text nor filters: the library draws none.
class Picture : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 2> FileExtensions{".svg", ".png"};
    static constexpr std::string_view Folder = "pictures"; // paths may leave it out: "interface/panel"
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file); // raises an Error
    static std::shared_ptr<Picture> FromPixels(Pixels pixels);
    // White, for plain areas.
    static const std::shared_ptr<Picture>& White();

    glm::vec2 Size() const { return m_size; } // in its own units
    bool HasBorder() const { return m_border != std::array<float, 4>{}; }

    // The picture once more, to be seen below itself: its colours multiplied by this one. Without depth there
    // is none.
    struct Edge {
        float Depth = 0;
        Color Tint;
    };
    const Edge& BottomEdge() const { return m_edge; }

    // Covers the area from `low` to `high`. `pixelsPerUnit` is the size at rest: effects that scale belong in
    // the list's placement. False while the picture is not drawn in this size: `pieces` then show another
    // size or nothing, and the caller asks again in the next frame.
    bool BuildQuads(glm::vec2 low, glm::vec2 high, float pixelsPerUnit, InterfaceQuads& quads);

    // For materials of the world: the whole picture, this many pixels wide. It is empty until a worker has
    // drawn it.
    std::shared_ptr<const Texture> MakeTexture(int width) const;

private:
    struct Version; // the picture in one size

    void ReadDrawing(const std::filesystem::path& file);
    std::shared_ptr<const Version> FindVersion(glm::ivec2 size);

    glm::vec2 m_size{0};
    std::array<float, 4> m_border{}; // left, top, right, bottom
    Edge m_edge;
    std::shared_ptr<const std::string> m_drawing;     // the SVG's text; none for pixels
    std::vector<std::shared_ptr<Version>> m_versions; // the newest last
};

} // namespace platform
