#include "platform/drawing/pictures/Picture.h"

#include <atomic>

#include "platform/Errors.h"
#include "platform/data/DataFile.h"
#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"

namespace platform {

DESCRIBE_ASSET(Picture, Asset)

namespace {

// One side of a picture that is cut into edge, middle and edge: where each part lies, and what of the texture
// it shows.
struct Cuts {
    struct Part {
        float Min, Max;
        float LowCoordinate, HighCoordinate;
    };
    std::array<Part, 3> Parts;
};

Cuts CutSide(float low, float high, float lowCoordinate, float highCoordinate, float lowEdge, float highEdge,
             float length, float pixelsPerUnit) {
    // Edges end on whole pixels of the drawing, which keeps them sharp; where there is no room for both they
    // shrink.
    const float first = std::round(lowEdge * pixelsPerUnit), last = std::round(highEdge * pixelsPerUnit);
    const float shrink = std::min(1.0f, (high - low) * pixelsPerUnit / std::max(first + last, 1.0f));
    const float middleLow = low + first * shrink / pixelsPerUnit;
    const float middleHigh = high - last * shrink / pixelsPerUnit;
    const float pixel = (highCoordinate - lowCoordinate) / std::max(std::round(length * pixelsPerUnit), 1.0f);
    // The middle is stretched, so it stays half a pixel away from the edges' colours.
    const float inset = pixel / 2;
    return {{{{low, middleLow, lowCoordinate, lowCoordinate + first * pixel},
              {middleLow, middleHigh, lowCoordinate + first * pixel + (first > 0 ? inset : 0),
               highCoordinate - last * pixel - (last > 0 ? inset : 0)},
              {middleHigh, high, highCoordinate - last * pixel, highCoordinate}}}};
}

void AddQuad(InterfaceQuads& quads, const Cuts::Part& x, const Cuts::Part& y, float layer) {
    quads.Vertices.push_back({{x.Min, y.Min}, {x.LowCoordinate, y.LowCoordinate}, layer});
    quads.Vertices.push_back({{x.Min, y.Max}, {x.LowCoordinate, y.HighCoordinate}, layer});
    quads.Vertices.push_back({{x.Max, y.Max}, {x.HighCoordinate, y.HighCoordinate}, layer});
    quads.Vertices.push_back({{x.Max, y.Min}, {x.HighCoordinate, y.LowCoordinate}, layer});
}

bool FitsAtlas(glm::ivec2 size) { return size.x <= Atlas::LargestItem && size.y <= Atlas::LargestItem; }

Pixels Render(const std::string& drawing, glm::ivec2 size) {
    std::optional<Pixels> drawn = Pixels::RasterizeSvg(drawing, size);
    if (!drawn) {
        Console::LogError("A picture's SVG is damaged: " + drawing.substr(0, 200));
        return Pixels(size);
    }
    drawn->Premultiply();
    return std::move(*drawn);
}

} // namespace

// A worker draws it; the main thread then gives it a place in a texture.
struct Picture::Version {
    glm::ivec2 Size;
    std::atomic<bool> IsDrawn = false;
    Pixels Drawn; // until it has its place
    std::shared_ptr<const platform::Texture> Texture;
    Atlas::Region Region;

    explicit Version(glm::ivec2 size) : Size(size) {}

    void Draw(const std::string& drawing) {
        Drawn = Render(drawing, Size);
        IsDrawn = true;
    }

    bool IsLost() const { return Texture && FitsAtlas(Size) && !Atlas::Get().IsValid(Region); }

    // Whether it can be shown.
    bool Settle() {
        if (Texture) return true;
        if (!IsDrawn) return false;
        if (FitsAtlas(Size)) {
            Region = Atlas::Get().Add(Drawn);
            Texture = Atlas::Get().CurrentTexture();
            Drawn = {};
        } else {
            Region.Max = {1, 1};
            Texture = std::make_shared<platform::Texture>(std::move(Drawn));
        }
        return true;
    }
};

std::shared_ptr<Asset> Picture::LoadFile(const std::filesystem::path& file) {
    if (file.extension() == ".svg") {
        auto picture = std::make_shared<Picture>();
        picture->ReadDrawing(file);
        return picture;
    }
    const std::optional<std::string> content = Files::ReadWhole(file.string());
    std::optional<Pixels> pixels;
    if (content) pixels = Pixels::Decode(std::as_bytes(std::span(*content)));
    if (!pixels) throw Error(file.string() + " is no picture that can be read");
    return FromPixels(std::move(*pixels));
}

std::shared_ptr<Picture> Picture::FromPixels(Pixels pixels) {
    auto picture = std::make_shared<Picture>();
    picture->m_size = pixels.Size;
    pixels.Premultiply();
    auto version = std::make_shared<Version>(pixels.Size);
    version->Texture = std::make_shared<Texture>(std::move(pixels), true);
    version->Region = {{0, 0}, {1, 1}, 0, 0};
    picture->m_versions.push_back(std::move(version));
    return picture;
}

const std::shared_ptr<Picture>& Picture::White() {
    static const std::shared_ptr<Picture> s_plain = std::make_shared<Picture>();
    return s_plain;
}

void Picture::ReadDrawing(const std::filesystem::path& file) {
    const DataFile parsed(file);
    const pugi::xml_node root = parsed.Root();
    m_size = {root.attribute("width").as_float(), root.attribute("height").as_float()};
    std::array<float, 4> box{};
    if (ParseFloats(root.attribute("viewBox").value(), box) && (m_size.x <= 0 || m_size.y <= 0)) {
        m_size = {box[2], box[3]};
    }
    if (m_size.x <= 0 || m_size.y <= 0) parsed.Fail(root, "a drawing needs a width and a height");
    if (const pugi::xml_attribute border = root.attribute("data-border")) {
        if (!ParseFloats(border.value(), m_border))
            parsed.Fail(root, "data-border is \"left top right bottom\"");
    }
    if (const pugi::xml_attribute edge = root.attribute("data-edge")) {
        const std::string_view text = edge.value();
        const std::size_t blank = std::min(text.find(' '), text.size());
        m_edge.Depth = ParseNumber<float>(text.substr(0, blank)).value_or(0);
        if (m_edge.Depth <= 0 || !FromText(Trim(text.substr(blank)), m_edge.Tint))
            parsed.Fail(root, "data-edge is \"depth #RRGGBB\"");
    }
    m_drawing = std::make_shared<const std::string>(Files::ReadWhole(file.string()).value_or(""));
}

bool Picture::BuildQuads(glm::vec2 low, glm::vec2 high, float pixelsPerUnit, InterfaceQuads& quads) {
    quads.Vertices.clear();
    const auto& [left, top, right, bottom] = m_border;
    const glm::vec2 drawn = HasBorder() ? m_size : high - low;
    const glm::ivec2 size = glm::clamp(glm::ivec2(glm::round(drawn * pixelsPerUnit)), 1, 4096);

    Atlas::Region place;
    bool isFinal = true;
    if (m_versions.empty() && !m_drawing) {
        place = Atlas::Get().White();
        quads.Texture = Atlas::Get().CurrentTexture();
    } else {
        const std::shared_ptr<const Version> version = FindVersion(size);
        if (!version) return false;
        place = version->Region;
        quads.Texture = version->Texture;
        isFinal = version->Size == size || !m_drawing;
    }

    const Cuts x = CutSide(low.x, high.x, place.Min.x, place.Max.x, left, right, m_size.x, pixelsPerUnit);
    const Cuts y = CutSide(low.y, high.y, place.Min.y, place.Max.y, bottom, top, m_size.y, pixelsPerUnit);
    for (const Cuts::Part& row : y.Parts) {
        for (const Cuts::Part& column : x.Parts) {
            if (column.Min < column.Max && row.Min < row.Max) AddQuad(quads, column, row, place.Layer);
        }
    }
    return isFinal;
}

// The version of this size, or the one nearest to it as long as it is being drawn; none when there is nothing
// yet.
std::shared_ptr<const Picture::Version> Picture::FindVersion(glm::ivec2 size) {
    constexpr size_t mostKept = 16; // sizes of the window that came and went
    std::shared_ptr<const Version> nearest;
    int nearestDistance = std::numeric_limits<int>::max();

    if (m_drawing) std::erase_if(m_versions, [](const auto& version) { return version->IsLost(); });
    for (const std::shared_ptr<Version>& version : m_versions) {

        const int distance = std::abs(version->Size.x - size.x) + std::abs(version->Size.y - size.y);
        if (distance >= nearestDistance || !version->Settle()) continue;
        nearest = version;
        nearestDistance = distance;
    }
    // A frame waits for the first version, so that of a large picture is a sketch.
    if (!nearest && !FitsAtlas(size)) size = glm::max(size / 4, 1);
    if (m_drawing && std::ranges::find(m_versions, size, &Version::Size) == m_versions.end()) {
        if (m_versions.size() == mostKept) m_versions.erase(m_versions.begin());
        const auto& version = m_versions.emplace_back(std::make_shared<Version>(size));
        Workers::Get().Run([version, drawing = m_drawing] { version->Draw(*drawing); });
    }
    return nearest;
}

std::shared_ptr<const Texture> Picture::MakeTexture(int width) const {
    if (!m_drawing) return m_versions.empty() ? nullptr : m_versions.front()->Texture;
    const glm::ivec2 size(width, std::max(1, int(std::lround(width * m_size.y / m_size.x))));
    const auto texture = std::make_shared<Texture>(size, true);
    Workers::Get().Run([texture, size, drawing = m_drawing] {
        texture->Write(Render(*drawing, size), {0, 0}, 0);
    });
    return texture;
}

} // namespace platform
