/*
 * Turns SVG and bitmap files into textured quads. An SVG keeps its source text and gets one raster
 * per pixel size: BuildQuads asks FindRaster for a size, FindRaster queues a missing one on the
 * workers, and a later call finds it drawn and moves its pixels into the atlas or, if they are too
 * large, into a texture of their own. A bitmap has a single raster whose texture exists from the
 * start. A worker and the calling thread share a raster's pixels, and only its IsDrawn flag says
 * when they change hands.
 */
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

// One axis of a nine-slice picture: the position and the texture coordinates of the first border, the middle
// and the second border.
struct Slices {
    struct Part {
        float Min, Max;
        float MinCoordinate, MaxCoordinate;
    };
    std::array<Part, 3> Parts;
};

// For example, an area from 0 to 100 with borders of 10, a length of 40 and 1.5 pixels per unit
// gets borders of 15 pixels and a middle from 10 to 90. The raster is 60 pixels long, so with
// coordinates from 0 to 1 the middle samples 15.5/60 to 44.5/60.
Slices SliceAxis(float min, float max, float minCoordinate, float maxCoordinate, float minBorder,
                 float maxBorder, float length, float pixelsPerUnit) {
    // Borders end on whole pixels of the raster, which keeps them sharp. They shrink if both do not fit.
    const float first = std::round(minBorder * pixelsPerUnit), last = std::round(maxBorder * pixelsPerUnit);
    // In an area of 20 pixels, two borders of 15 shrink by 2/3 to 10 each and leave no middle.
    // Their texture coordinates stay the same, so whole borders are squeezed, not cropped. The
    // lower bound of 1 avoids a division by zero when there are no borders.
    const float shrink = std::min(1.0f, (max - min) * pixelsPerUnit / std::max(first + last, 1.0f));
    const float middleMin = min + first * shrink / pixelsPerUnit;
    const float middleMax = max - last * shrink / pixelsPerUnit;
    const float pixel = (maxCoordinate - minCoordinate) / std::max(std::round(length * pixelsPerUnit), 1.0f);
    // The middle is stretched, so it is inset by half a pixel to keep the borders' colours from bleeding in.
    const float inset = pixel / 2;
    return {{{{min, middleMin, minCoordinate, minCoordinate + first * pixel},
              {middleMin, middleMax, minCoordinate + first * pixel + (first > 0 ? inset : 0),
               maxCoordinate - last * pixel - (last > 0 ? inset : 0)},
              {middleMax, max, maxCoordinate - last * pixel, maxCoordinate}}}};
}

void AddQuad(InterfaceQuads& quads, const Slices::Part& x, const Slices::Part& y, float layer) {
    quads.Vertices.push_back({{x.Min, y.Min}, {x.MinCoordinate, y.MinCoordinate}, layer});
    quads.Vertices.push_back({{x.Min, y.Max}, {x.MinCoordinate, y.MaxCoordinate}, layer});
    quads.Vertices.push_back({{x.Max, y.Max}, {x.MaxCoordinate, y.MaxCoordinate}, layer});
    quads.Vertices.push_back({{x.Max, y.Min}, {x.MaxCoordinate, y.MinCoordinate}, layer});
}

bool FitsAtlas(glm::ivec2 size) { return size.x <= Atlas::LargestItem && size.y <= Atlas::LargestItem; }

// Runs on a worker. An SVG that fails becomes transparent pixels of the requested size, so its
// raster still counts as drawn and is not queued again on later calls.
Pixels Render(const std::string& svg, glm::ivec2 size) {
    std::optional<Pixels> drawn = Pixels::RasterizeSvg(svg, size);
    if (!drawn) {
        Console::LogError("An SVG could not be rasterised: " + svg.substr(0, 200));
        return Pixels(size);
    }
    drawn->Premultiply();
    return std::move(*drawn);
}

} // namespace

// A worker thread rasterises the SVG. The main thread then moves the pixels into a texture.
struct Picture::Raster {
    glm::ivec2 Size;
    std::atomic<bool> IsDrawn = false;
    Pixels Drawn; // empty once the pixels are in a texture
    std::shared_ptr<const platform::Texture> Texture;
    Atlas::Region Region;

    explicit Raster(glm::ivec2 size) : Size(size) {}

    void Draw(const std::string& svg) {
        Drawn = Render(svg, Size);
        // Must come after the pixels are stored: MoveToTexture reads this flag before it touches
        // them.
        IsDrawn = true;
    }

    // Only a region in the atlas can expire. A larger raster owns its texture, and one without a
    // texture has not been placed yet.
    bool IsStale() const { return Texture && FitsAtlas(Size) && !Atlas::Get().IsValid(Region); }

    // Moves finished pixels into a texture. Returns true if the raster can be shown.
    bool MoveToTexture() {
        if (Texture) return true;
        if (!IsDrawn) return false;
        if (FitsAtlas(Size)) {
            Region = Atlas::Get().Add(std::move(Drawn));
            Texture = Atlas::Get().CurrentTexture();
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
        picture->ReadSvg(file);
        return picture;
    }
    const std::optional<std::string> content = Files::ReadWhole(file.string());
    std::optional<Pixels> pixels;
    if (content) pixels = Pixels::Decode(std::as_bytes(std::span(*content)));
    if (!pixels) throw Error(file.string() + " could not be read as an image");
    return FromPixels(std::move(*pixels));
}

// Expects colours that are not premultiplied yet. The source stays null, which marks a bitmap, and
// the texture is set at once, so MoveToTexture does not wait for IsDrawn.
std::shared_ptr<Picture> Picture::FromPixels(Pixels pixels) {
    auto picture = std::make_shared<Picture>();
    picture->m_size = pixels.Size;
    pixels.Premultiply();
    auto raster = std::make_shared<Raster>(pixels.Size);
    raster->Texture = std::make_shared<Texture>(std::move(pixels), true);
    raster->Region = {{0, 0}, {1, 1}, 0, 0};
    picture->m_rasters.push_back(std::move(raster));
    return picture;
}

// Has neither a source nor rasters, which makes BuildQuads use the atlas's white texel. That is
// looked up on each call, because a reset of the atlas replaces it.
const std::shared_ptr<Picture>& Picture::White() {
    static const std::shared_ptr<Picture> s_white = std::make_shared<Picture>();
    return s_white;
}

void Picture::ReadSvg(const std::filesystem::path& file) {
    const DataFile parsed(file);
    const pugi::xml_node root = parsed.Root();
    m_size = {root.attribute("width").as_float(), root.attribute("height").as_float()};
    std::array<float, 4> box{};
    // If either length is missing, both come from the box: a width of 40 without a height and a
    // box of "0 0 24 24" give 24 x 24.
    if (ParseFloats(root.attribute("viewBox").value(), box) && (m_size.x <= 0 || m_size.y <= 0)) {
        m_size = {box[2], box[3]};
    }
    if (m_size.x <= 0 || m_size.y <= 0) parsed.Fail(root, "an SVG needs a width and a height");
    if (const pugi::xml_attribute border = root.attribute("data-border")) {
        if (!ParseFloats(border.value(), m_border))
            parsed.Fail(root, "data-border must be \"left top right bottom\"");
    }
    if (const pugi::xml_attribute edge = root.attribute("data-edge")) {
        const std::string_view text = edge.value();
        // Without a blank this is the text's length, so that the second substr gets an empty rest
        // instead of throwing.
        const std::size_t blank = std::min(text.find(' '), text.size());
        m_edge.Depth = ParseNumber<float>(text.substr(0, blank)).value_or(0);
        if (m_edge.Depth <= 0 || !FromText(Trim(text.substr(blank)), m_edge.Tint))
            parsed.Fail(root, "data-edge must be \"depth #RRGGBB\"");
    }
    m_hasEqualColumns = root.attribute("data-equal-columns").as_bool();
    // Shared with the jobs, which may still need the source after the picture is gone.
    m_svg = std::make_shared<const std::string>(Files::ReadWhole(file.string()).value_or(""));
}

bool Picture::BuildQuads(glm::vec2 min, glm::vec2 max, float pixelsPerUnit, InterfaceQuads& quads) {
    quads.Vertices.clear();
    const auto& [left, top, right, bottom] = m_border;
    // With borders the raster has the picture's natural size and the slices do the stretching, so
    // one raster serves areas of any size at this scale.
    const glm::vec2 drawn = HasBorder() ? m_size : max - min;
    glm::ivec2 size = glm::clamp(glm::ivec2(glm::round(drawn * pixelsPerUnit)), 1, 4096);
    if (m_hasEqualColumns) size.x = 1;

    Atlas::Region region;
    bool isFinal = true;
    if (m_rasters.empty() && !m_svg) {
        region = Atlas::Get().White();
        quads.Texture = Atlas::Get().CurrentTexture();
    } else {
        const std::shared_ptr<const Raster> raster = FindRaster(size);
        if (!raster) return false;
        region = raster->Region;
        quads.Texture = raster->Texture;
        // A bitmap has no other size to wait for, so its only raster is final.
        isFinal = raster->Size == size || !m_svg;
    }
    // Only the column's centre is sampled. Its edges would blend with the neighbours in the atlas.
    if (m_hasEqualColumns) region.Min.x = region.Max.x = (region.Min.x + region.Max.x) / 2;

    const Slices x =
        SliceAxis(min.x, max.x, region.Min.x, region.Max.x, left, right, m_size.x, pixelsPerUnit);
    // The bottom border comes first, because y and the rows of a bitmap both run upwards.
    const Slices y =
        SliceAxis(min.y, max.y, region.Min.y, region.Max.y, bottom, top, m_size.y, pixelsPerUnit);
    for (const Slices::Part& row : y.Parts) {
        for (const Slices::Part& column : x.Parts) {
            // Skips empty parts: a picture without borders needs just the middle quad, not nine.
            if (column.Min < column.Max && row.Min < row.Max) AddQuad(quads, column, row, region.Layer);
        }
    }
    return isFinal;
}

// Returns the raster of this size or, while that is being rasterised, the closest size. Returns null if no
// raster is ready yet.
std::shared_ptr<const Picture::Raster> Picture::FindRaster(glm::ivec2 size) {
    constexpr size_t maxRasters = 16; // limits the cache when the window is resized often
    std::shared_ptr<const Raster> nearest;
    int nearestDistance = std::numeric_limits<int>::max();

    // Bitmaps are left out: their region has generation 0, so a small one would look stale, and
    // without a source it could not be rasterised again.
    if (m_svg) std::erase_if(m_rasters, [](const auto& raster) { return raster->IsStale(); });
    for (const std::shared_ptr<Raster>& raster : m_rasters) {

        // Differences in width and height are added: for 60 x 40, a raster of 50 x 40 is 10 away
        // and one of 60 x 80 is 40 away.
        const int distance = std::abs(raster->Size.x - size.x) + std::abs(raster->Size.y - size.y);
        // The distance is tested first, so that a raster that would not be chosen anyway is not
        // moved to a texture here.
        if (distance >= nearestDistance || !raster->MoveToTexture()) continue;
        nearest = raster;
        nearestDistance = distance;
    }
    // The frame waits for the first raster, so a large picture starts with a low-resolution preview.
    if (!nearest && !FitsAtlas(size)) size = glm::max(size / 4, 1);
    // For 1200 x 800 the first call queues 300 x 200. Until that is drawn, further calls reduce
    // the size again and find it in the list, so no job is queued twice. Once it can be shown, the
    // full size is queued.
    if (m_svg && std::ranges::find(m_rasters, size, &Raster::Size) == m_rasters.end()) {
        // The oldest raster goes, even if it is in use or not drawn yet: its job and `nearest`
        // hold their own references.
        if (m_rasters.size() == maxRasters) m_rasters.erase(m_rasters.begin());
        const auto& raster = m_rasters.emplace_back(std::make_shared<Raster>(size));
        Workers::Get().Run([raster, svg = m_svg] { raster->Draw(*svg); });
    }
    return nearest;
}

std::shared_ptr<const Texture> Picture::MakeTexture(int width) const {
    if (!m_svg) return m_rasters.empty() ? nullptr : m_rasters.front()->Texture;
    // ReadSvg has made sure that the size is above 0. A 40 x 30 picture at width 256 becomes 192
    // high.
    const glm::ivec2 size(width, std::max(1, int(std::lround(width * m_size.y / m_size.x))));
    const auto texture = std::make_shared<Texture>(size, true);
    // This raster bypasses the cache, so each call for an SVG makes a new texture and a new job.
    Workers::Get().Run([texture, size, svg = m_svg] { texture->Write(Render(*svg, size), {0, 0}, 0); });
    return texture;
}

} // namespace platform
