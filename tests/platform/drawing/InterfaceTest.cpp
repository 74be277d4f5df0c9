/*
 * Draws pictures, text and bitmaps to an offscreen target and checks single pixels of the result;
 * further tests cover the packing of the texture atlas and the reading and writing of images. In
 * the fixture, Add() turns a picture into quads on m_list, and Draw() renders that list and reads
 * the screen back into m_picture. The list is kept between draws, so a test that wants to start
 * afresh has to clear it. One unit is one pixel, counted from the bottom left.
 */
#include "platform/drawing/Renderer.h"
#include "platform/drawing/fonts/TextLayout.h"
#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/window/Offscreen.h"
#include "tests/AllocationCount.h"
#include "tests/platform/drawing/TestColors.h"

#include <glm/gtc/matrix_transform.hpp>

#include <random>

namespace platform {
namespace {

constexpr glm::mat3x2 Identity{{1, 0}, {0, 1}, {0, 0}};
constexpr Color Black{0, 0, 0};

class Interface : public testing::Test {
protected:
    void Add(Picture& picture, glm::vec2 low, glm::vec2 high, Color tint = {},
             const Material* material = nullptr) {
        InterfaceQuads quads;
        // The first attempt can fail while workers still prepare the picture; after Wait() it has
        // to succeed.
        if (!picture.BuildQuads(low, high, 1, quads)) {
            Workers::Get().Wait();
            ASSERT_TRUE(picture.BuildQuads(low, high, 1, quads));
        }
        m_list.Add(quads, Identity, tint, true, material);
    }

    void Draw() {
        m_renderer->BeginFrame(m_screen.Size());
        // No world has been drawn before, which leaves the given black as the background.
        m_renderer->DrawLastWorld(Black);
        m_renderer->DrawInterface(m_list, glm::ortho(0.0f, 100.0f, 0.0f, 80.0f));
        m_picture = m_renderer->ReadScreen();
    }

    // Declared before the renderer, so that it is created first and outlives it.
    Offscreen m_screen{{100, 80}};
    std::optional<Renderer> m_renderer{std::in_place};
    InterfaceList m_list;
    Pixels m_picture;
};

TEST_F(Interface, NineSliceStretchesTheMiddleAndKeepsTheCorners) {
    const auto frame = std::static_pointer_cast<Picture>(
        Picture::LoadFile(SOURCE_FOLDER "/tests/platform/drawing/pictures/frame.svg"));
    Add(*frame, {10, 10}, {90, 70});
    Draw();
    // The corners are 10 by 5 pixels: red fills x 10 to 19 and y 65 to 69 at the top left, green x
    // 80 to 89 and y 10 to 14 at the bottom right. Blue is the stretched middle.
    EXPECT_EQ(m_picture.ColorAt(9, 69), Black);
    EXPECT_EQ(m_picture.ColorAt(10, 69), Red);
    EXPECT_EQ(m_picture.ColorAt(19, 65), Red);
    EXPECT_EQ(m_picture.ColorAt(20, 65), Blue);
    EXPECT_EQ(m_picture.ColorAt(19, 64), Blue);
    EXPECT_EQ(m_picture.ColorAt(80, 14), Green);
    EXPECT_EQ(m_picture.ColorAt(79, 14), Blue);
    EXPECT_EQ(m_picture.ColorAt(89, 10), Green);
    EXPECT_EQ(m_picture.ColorAt(90, 10), Black);
}

TEST_F(Interface, StretchesOneColumnOfStripesFromEdgeToEdge) {
    const auto stripes = std::static_pointer_cast<Picture>(
        Picture::LoadFile(SOURCE_FOLDER "/tests/platform/drawing/pictures/stripes.svg"));
    Add(*stripes, {0, 0}, {100, 80});
    Draw();
    for (const int x : {0, 50, 99}) {
        EXPECT_EQ(m_picture.ColorAt(x, 40), Red) << x;
        EXPECT_EQ(m_picture.ColorAt(x, 39), Blue) << x;
    }
}

TEST_F(Interface, DrawsInOrderWithinNestedClipRectangles) {
    Picture& plain = *Picture::White();
    Add(plain, {0, 0}, {100, 80}, Blue);
    m_list.PushClip({20, 20}, {60, 60});
    // Nested clips intersect: x 40 to 60 and y 20 to 50 remain, so (59, 49) is red, while (60, 49)
    // and (59, 50) stay blue.
    m_list.PushClip({40, 0}, {100, 50});
    Add(plain, {0, 0}, {100, 80}, Red);
    Add(plain, {0, 0}, {50, 80}, Green.WithAlpha(0.5f));
    m_list.PopClip();
    m_list.PopClip();
    Add(plain, {0, 0}, {10, 10}, Green);
    Draw();
    EXPECT_EQ(m_picture.ColorAt(39, 30), Blue);
    EXPECT_EQ(m_picture.ColorAt(59, 49), Red);
    EXPECT_EQ(m_picture.ColorAt(60, 49), Blue);
    EXPECT_EQ(m_picture.ColorAt(59, 50), Blue);
    EXPECT_NEAR(m_picture.ColorAt(45, 30).R, 0.5f, 0.01f);
    EXPECT_NEAR(m_picture.ColorAt(45, 30).G, 0.5f, 0.01f);
    EXPECT_EQ(m_picture.ColorAt(5, 5), Green);
}

TEST_F(Interface, DrawsEachQuadFromItsLayerWhileTheTextureGrows) {
    Texture texture(glm::ivec2(1));
    const auto paint = [&](int layer, Color color) {
        Pixels pixel({1, 1});
        pixel.At(0, 0) = color.ToBytes();
        texture.Write(pixel, {0, 0}, layer);
    };
    // The empty owner makes this a pointer that owns nothing; the texture lives on the stack and
    // has to be alive at each Draw().
    InterfaceQuads quads{.Texture = {std::shared_ptr<void>(), &texture}};
    const auto addQuadAndDraw = [&](float layer) {
        // Layer 0 covers x 0 to 10, and layer 1 covers x 10 to 20. The quads add up, so the second
        // call draws both.
        for (const glm::vec2 corner : {glm::vec2(0, 0), {0, 1}, {1, 1}, {1, 0}})
            quads.Vertices.push_back({(corner + glm::vec2(layer, 0)) * 10.0f, corner, layer});
        m_list.Clear();
        m_list.Add(quads, Identity);
        Draw();
    };
    paint(0, Red);
    addQuadAndDraw(0);
    texture.AddLayer();
    paint(1, Green);
    // Layer 0 has been drawn in red before the texture grew; this later write must win over the
    // content carried over.
    paint(0, Blue);
    addQuadAndDraw(1);
    EXPECT_EQ(m_picture.ColorAt(5, 5), Blue);
    EXPECT_EQ(m_picture.ColorAt(15, 5), Green);

    // Only the GPU has the pixels now. They last without being drawn, and move to the next renderer.
    for (int frame = 0; frame < 2000; ++frame) m_renderer->BeginFrame(m_screen.Size());
    m_renderer.reset();
    // Written while there is no renderer: the next one must pick up this change as well as the
    // green layer.
    paint(0, Red);
    m_renderer.emplace();
    Draw();
    EXPECT_EQ(m_picture.ColorAt(5, 5), Red);
    EXPECT_EQ(m_picture.ColorAt(15, 5), Green);
}

TEST(Atlas, PacksItemsDenselyAndApart) {
    constexpr int length = Atlas::LayerSize;
    // The atlas is shared by the whole process and may already hold layers from other tests.
    const std::size_t before = Atlas::Get().CurrentTexture()->Layers();
    std::vector<std::vector<bool>> layers;
    // The default seed gives the same sizes, 10 to 159, in each run.
    std::minstd_rand random;
    double area = 0;
    for (int i = 0; i < 400; ++i) {
        const glm::ivec2 size(10 + random() % 150, 10 + random() % 150);
        area += double(size.x) * size.y / (length * length);
        const Atlas::Region region = Atlas::Get().Add(Pixels(size));
        layers.resize(std::max(layers.size(), std::size_t(region.Layer) + 1),
                      std::vector<bool>(length * length));
        // An item also owns the gap to its left and below it.
        const glm::ivec2 low = region.Min * float(length) - 1.0f, high = region.Max * float(length);
        for (int y = low.y; y < high.y; ++y) {
            for (int x = low.x; x < high.x; ++x) {
                std::vector<bool>::reference pixel = layers[std::size_t(region.Layer)][y * length + x];
                ASSERT_FALSE(pixel) << "item " << i << " overlaps an earlier one";
                pixel = true;
            }
        }
    }
    // The items have to fill the added layers to about 80 percent: an area of 3 layers may take
    // ceil(3.75) = 4.
    EXPECT_LE(double(layers.size() - before), std::ceil(area / 0.8));
}

TEST_F(Interface, DrawsBitmapsUprightAndInGreyscale) {
    Pixels pixels({2, 2});
    pixels.Data = {Red.ToBytes(), Green.ToBytes(), Blue.ToBytes(), Color().ToBytes()}; // bottom row first
    const std::shared_ptr<Picture> picture = Picture::FromPixels(pixels);
    Material grey;
    grey.Kind = Material::Shader::Greyscale;
    Add(*picture, {0, 0}, {40, 40});
    Add(*picture, {40, 0}, {80, 40}, {}, &grey);
    Draw();
    EXPECT_EQ(m_picture.ColorAt(2, 2), Red);
    EXPECT_EQ(m_picture.ColorAt(37, 2), Green);
    EXPECT_EQ(m_picture.ColorAt(2, 37), Blue);
    const Color desaturated = m_picture.ColorAt(42, 2);
    // Red counts for about 0.3 of the brightness; a plain average of the channels would give 0.33
    // and fail.
    EXPECT_NEAR(desaturated.R, 0.3f, 0.01f);
    EXPECT_EQ(desaturated.R, desaturated.B);
}

TEST(Pixels, RasterizesAnSvgAtAnyAspectRatio) {
    const std::optional<Pixels> drawn = Pixels::RasterizeSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30">
               <rect width="15" height="30" fill="#FF0000"/><rect x="15" width="15" height="15" fill="#0000FF"/>
           </svg>)",
        {50, 20});
    ASSERT_TRUE(drawn);
    EXPECT_EQ(drawn->Size, glm::ivec2(50, 20));
    // The drawing of 30 by 30 is stretched to 50 by 20, so its edge at 15 falls on 15 * 50 / 30 =
    // 25. Rows count from the bottom: blue starts at row 10, and the corner below it stays
    // transparent.
    EXPECT_EQ(drawn->ColorAt(24, 0), Red);
    EXPECT_EQ(drawn->ColorAt(25, 10), Blue);
    EXPECT_EQ(drawn->ColorAt(49, 9).A, 0);
    EXPECT_FALSE(Pixels::RasterizeSvg("<svg", {5, 5}));
}

TEST(Pixels, SurviveAPngRoundTrip) {
    Pixels pixels({3, 2});
    // Unsigned multiplication wraps, so the second pixel is 0x00804020. All six values differ,
    // which would reveal swapped pixels.
    for (size_t i = 0; i < pixels.Data.size(); ++i)
        pixels.Data[i] = 0x80402010u * static_cast<uint32_t>(i + 1);
    const std::optional<Pixels> read = Pixels::Decode(pixels.EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Data, pixels.Data);
    EXPECT_FALSE(Pixels::Decode(std::as_bytes(std::span("no picture"))));
}

// Measures the fraction of each glyph's square that has the glyph's colour. A missing glyph is drawn as a
// hollow box, and a broken one as a full or an empty square.
TEST_F(Interface, DrawsChineseAndLatinGlyphsWithAnOutline) {
    TextLayout layout;
    layout.Set("国R", {.Size = 40, .Tint = Red, .Outline = 3, .OutlineTint = Blue, .Alignment = {0, 0}},
               {100, 80});
    // The offset of 5 puts the square of the first glyph at x 5 to 45, and the second glyph starts
    // at 45.
    m_list.Add(layout.Quads(1), {{1, 0}, {0, 1}, {5, 5}});
    Draw();
    const auto share = [&](int from, int to, const Color& color) {
        int hits = 0;
        for (int y = 10; y < 50; ++y) {
            // Blended pixels at the edges match neither colour exactly and are not counted.
            for (int x = from; x < to; ++x) hits += m_picture.ColorAt(x, y) == color;
        }
        return hits / (40.0 * (to - from));
    };
    EXPECT_GT(share(5, 45, Red), 0.12);
    EXPECT_LT(share(5, 45, Red), 0.4);
    EXPECT_GT(share(5, 45, Blue), 0.25);
    EXPECT_GT(share(45, 70, Red), 0.12);
    EXPECT_LT(share(45, 70, Red), 0.4);
    EXPECT_GT(share(45, 70, Blue), 0.2);
}

TEST_F(Interface, DoesNotAllocateForAnUnchangedPage) {
    TextLayout layout;
    InterfaceQuads quads;
    const auto fill = [&] {
        m_list.Clear();
        m_list.PushClip({0, 0}, {50, 50});
        layout.Set("18,450", {.Outline = 2}, {100, 80});
        m_list.Add(layout.Quads(1), Identity);
        Picture::White()->BuildQuads({0, 0}, {10, 10}, 1, quads);
        m_list.Add(quads, Identity);
    };
    // The first call lets the buffers grow. The count starts only after it, since the second call
    // has to manage with that memory.
    fill();
    const AllocationCount allocations;
    fill();
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
} // namespace platform
