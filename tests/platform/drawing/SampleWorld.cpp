/*
 * Builds one fixed scene, a road with scenery and a runner, and draws it with an interface page on
 * top. The constructor fills the meshes and materials once and lists them in m_things as pointers
 * with a place and a tint. Draw turns that list into m_items for each frame, adds the rings, which
 * alone move with the time, and hands the items to the renderer before the page. DrawPage sets
 * m_isSettled and Show clears it while a picture is not yet final, which is what Settle waits for.
 */
#include "tests/platform/drawing/SampleWorld.h"

#include "platform/drawing/MeshBuilder.h"
#include "platform/drawing/pictures/Workers.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {
namespace {

constexpr float RoadWidth = 6;
constexpr float TileLength = 2;
constexpr int RoadRows = 130;
constexpr int RingCount = 400;

// A point is scaled first, then turned about the y axis by degrees, then moved, because glm
// multiplies each new step on the right.
glm::mat4 At(float x, float y, float z, float scale = 1, float turn = 0) {
    const glm::mat4 moved = glm::translate(glm::mat4(1), {x, y, z});
    return glm::scale(glm::rotate(moved, glm::radians(turn), {0, 1, 0}), glm::vec3(scale));
}

glm::mat4 Tilted(glm::mat4 place, float degrees, glm::vec3 axis) {
    return glm::rotate(place, glm::radians(degrees), axis);
}

// Always the same, so that the picture is too.
float Chance(int seed) {
    // Unsigned arithmetic wraps around, so a large seed cannot overflow in an undefined way. Seed
    // 0 stays 0 through all the steps and gives exactly 0.
    uint32_t bits = seed * 2654435761u;
    bits ^= bits >> 15;
    bits *= 2246822519u;
    // The shift binds tighter than the xor. 16 bits divided by 65535 give 0 to 1, both included.
    return float((bits ^ bits >> 13) & 0xFFFF) / 0xFFFF;
}

std::shared_ptr<Picture> Load(const std::string& name) {
    return std::static_pointer_cast<Picture>(
        Picture::LoadFile(SOURCE_FOLDER "/tests/platform/drawing/pictures/" + name + ".svg"));
}

} // namespace

// m_things and m_view.Sky keep addresses of this object's own members, so a copied or moved world
// would still point into the old one.
SampleWorld::SampleWorld()
    : m_panel(Load("panel")), m_pill(Load("pill")), m_pause(Load("pause")), m_button(Load("gold_button")) {
    BuildMeshes();
    PlaceRoad();
    PlaceScenery();
    PlaceRunner();

    m_view.Position = {0, 5.6f, -10.5f};
    m_view.Rotation = glm::angleAxis(glm::radians(5.0f), glm::vec3(1, 0, 0));
    m_view.FieldOfView = 58;
    // Must reach past the farthest mountains, 300 units from the origin and so up to 310.5 from
    // the camera.
    m_view.Far = 400;
    m_view.ClearMode = View::Clear::Sky;
    m_view.Sky = &m_sky;
    // The bend grows with the square of the distance: 100 units away things shift by 4 to the left
    // and 10 down, 50 units away by 1 and 2.5. It needs the keyword set below.
    m_globals.Set(ShaderName("_Bend"), glm::vec4(-4, -10, 1 / 100.0f, 0));
    m_globals.SetKeyword(ShaderName("TRACKBEND_ON"), true);
    // Fog begins 45 units away and is full at 45 + 170 = 215, which hides the end of the road at z
    // = 259.
    m_globals.Set(ShaderName("_FogParameters"), glm::vec4(45, 1 / 170.0f, 0, 0));
    m_globals.Set(ShaderName("_FogColor"), Colour::Rgb(0xC3E2DC));
}

void SampleWorld::BuildMeshes() {
    // A box stands on its origin, so lowering it by its height puts the road's surface at y = 0.
    // The kerb's top comes to 0.1 and the meadow's to -0.1.
    MeshBuilder().Place(At(0, -0.3f, 0)).Box({1.98f, 0.3f, TileLength}).Build(m_tile);
    MeshBuilder().Place(At(0, -0.3f, 0)).Box({0.5f, 0.4f, TileLength}).Build(m_kerb);
    MeshBuilder().Place(At(0, -0.5f, 0)).Box({70, 0.4f, TileLength}).Build(m_meadow);
    MeshBuilder().Box({1.7f, 1, 0.9f}).Build(m_box);

    MeshBuilder tree;
    tree.Paint(Colour::Rgb(0x8A5A36)).Prism(5, 0.16f, 0.12f, 0.7f);
    // Each tier starts below the top of the part under it, such as the next one at 1.4 against 0.6
    // + 1.2 = 1.8, so no gap shows.
    tree.Paint(Colour::Rgb(0x2E7D62)).Place(At(0, 0.6f, 0)).Prism(7, 1.05f, 0.25f, 1.2f);
    tree.Paint(Colour::Rgb(0x348A6C)).Place(At(0, 1.4f, 0, 1, 20)).Prism(7, 0.85f, 0.15f, 1.1f);
    tree.Paint(Colour::Rgb(0x3B9776)).Place(At(0, 2.15f, 0, 1, 40)).Prism(7, 0.6f, 0, 1.1f);
    tree.Build(m_tree);

    MeshBuilder lamp;
    lamp.Paint(Colour::Rgb(0x7A4B2A)).Prism(6, 0.07f, 0.06f, 3);
    lamp.Place(At(0.35f, 2.9f, 0)).Box({0.8f, 0.09f, 0.09f});
    lamp.Paint(Colour::Rgb(0xFF9A5C)).Place(glm::scale(At(0.7f, 2.4f, 0), {1, 1.25f, 1})).Ball(0.3f, 10);
    lamp.Paint(Colour::Rgb(0x5E2B20)).Place(At(0.7f, 2.72f, 0)).Prism(6, 0.14f, 0.14f, 0.1f);
    lamp.Place(At(0.7f, 2.0f, 0)).Prism(6, 0.14f, 0.14f, 0.08f);
    lamp.Build(m_lamp);

    MeshBuilder mill;
    mill.Paint(Colour::Rgb(0xF4EAD5)).Prism(8, 1.7f, 1, 11);
    mill.Paint(Colour::Rgb(0xC8643C)).Place(At(0, 11, 0)).Prism(8, 1.25f, 0, 1.6f);
    mill.Build(m_mill);
    MeshBuilder sails;
    sails.Paint(Colour::Rgb(0x7A4B2A)).Place(Tilted(At(0, 0, 0), -90, {1, 0, 0})).Prism(8, 0.5f, 0.5f, 0.6f);
    sails.Paint(Colour::Rgb(0xEF6F5B));
    for (int i = 0; i < 4; ++i) {
        sails.Place(Tilted(glm::mat4(1), 90.0f * i + 20, {0, 0, 1}));
        sails.Quad({0.1f, 0.3f, -0.5f}, {0.2f, 6, -0.7f}, {1.9f, 5.7f, -0.3f}, {0.7f, 0.3f, -0.4f});
    }
    sails.Build(m_sails);

    MeshBuilder().Prism(9, 1, 0.35f, 0.5f).Place(At(0, 0.5f, 0)).Prism(9, 0.35f, 0, 0.08f).Build(m_hill);
    MeshBuilder().Prism(20, 1, 1, 0.001f).Build(m_disc);

    // Three rows of mountains around the camera: each face is lighter or darker than the next.
    MeshBuilder mountains;
    const uint32_t tones[3][2] = {{0x9BD0CF, 0x8FC7C9}, {0x7FC3B5, 0x72B8AC}, {0x6CB8A6, 0x5FAE9F}};
    for (int row = 0; row < 3; ++row) {
        const float distance = 300 - 40.0f * row;
        constexpr int peaks = 48;
        const auto top = [&](int i, float height) {
            // The remainder makes peak 48 the same as peak 0, so the last face closes the circle.
            // The height does likewise, or the two edges would differ there.
            const float angle = (i % peaks) * glm::radians(360.0f) / peaks;
            return glm::vec3(std::sin(angle) * distance, height, std::cos(angle) * distance);
        };
        const auto height = [&](int i) {
            // The farthest row has peaks from 10.5 to 30 units high, the nearest from 4.9 to 14,
            // so the rows behind can show above those in front.
            return (30 - 8.0f * row) * (0.35f + 0.65f * Chance(i % peaks + row * 100));
        };
        for (int i = 0; i < peaks; ++i) {
            mountains.Paint(Colour::Rgb(tones[row][i % 2]));
            mountains.Quad(top(i, -60), top(i, height(i)), top(i + 1, height(i + 1)), top(i + 1, -60));
        }
    }
    mountains.Build(m_mountains);

    std::vector<uint32_t> triangles;
    for (uint32_t corner = 0; corner < RingCount * 4; corner += 4) {
        triangles.insert(triangles.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    }
    // The corners are rewritten for each frame, and bounds without limits keep the rings from
    // being culled by outdated ones.
    m_rings.SetBounds(Bounds::Everywhere());
    m_rings.SetTriangles(triangles);

    m_gold.Kind = Material::Shader::Unlit;
    m_gold.Picture = Load("ring")->MakeTexture(128);
    m_gold.IsTransparent = true;
    m_glow.Kind = Material::Shader::Glow;
    m_backdrop.Kind = Material::Shader::Backdrop;
    m_shadow.Kind = Material::Shader::Unlit;
    m_shadow.IsTransparent = true;
    m_shadow.Tint = Colour::Rgb(0x4A3A1E, 0.28f);
    m_sky.Kind = Material::Shader::Sky;
    m_sky.Picture = Load("clouds")->MakeTexture(1600);
}

void SampleWorld::PlaceRoad() {
    for (int row = -4; row < RoadRows; ++row) {
        const float z = row * TileLength;
        for (int lane = -1; lane <= 1; ++lane) {
            // A negative odd row gives a remainder of -1, which still counts as true, so the
            // stripes go on unbroken below row 0.
            const uint32_t stone =
                lane == 0 ? (row % 2 ? 0xF0E2BC : 0xE8D8AE) : (row % 2 ? 0xDFCDA2 : 0xD3BF92);
            m_things.push_back({&m_tile, &m_lit, At(lane * 2.0f, 0, z), Colour::Rgb(stone)});
        }
        for (const float side : {-1.0f, 1.0f}) {
            const Colour kerb = Colour::Rgb(row % 2 ? 0xF7EEDC : 0xC8643C);
            // A centre at 3.25 and a width of 0.5 let the kerb fill 3 to 3.5, where the meadow
            // begins: 38.5 - 70 / 2 = 3.5.
            m_things.push_back({&m_kerb, &m_lit, At(side * (RoadWidth / 2 + 0.25f), 0, z), kerb});
            const Colour grass = Colour::Rgb(row % 2 ? 0x57A676 : 0x4E9C6D);
            m_things.push_back({&m_meadow, &m_lit, At(side * (RoadWidth / 2 + 35.5f), 0, z), grass});
        }
    }
}

void SampleWorld::PlaceScenery() {
    for (int i = 0; i < 260; ++i) {
        const float side = i % 2 ? 1.0f : -1.0f;
        // The product of two chances is mostly small, so the trees crowd near the road, 7 to 37
        // units from its middle. Seeds 1000 apart keep place, size and turn unrelated.
        const float away = 7 + 30 * Chance(i) * Chance(i + 1000);
        const float scale = 0.7f + 0.6f * Chance(i + 2000);
        m_things.push_back(
            {&m_tree, &m_lit, At(side * away, -0.1f, 4 + i * 0.9f, scale, 360 * Chance(i + 3000)), {}});
    }
    for (int i = 0; i < 12; ++i) {
        const float side = i % 2 ? 1.0f : -1.0f;
        // The lamp's arm points along positive x, so those on the right are turned round to reach
        // towards the road too.
        m_things.push_back(
            {&m_lamp, &m_lit, At(side * 4.4f, -0.1f, 9 + i * 11.0f, 1, side > 0 ? 180 : 0), {}});
    }
    for (int i = 0; i < 26; ++i) {
        const float side = i % 2 ? 1.0f : -1.0f;
        const glm::mat4 place = At(side * (26 + 20 * Chance(i + 50)), -0.4f, 20 + i * 9.0f);
        const float size = 9 + 8 * Chance(i + 60);
        const Colour green = Colour::Rgb(i % 3 ? 0x4A9D83 : 0x57A676);
        m_things.push_back({&m_hill, &m_lit, glm::scale(place, {size, size * 0.8f, size}), green});
    }
    m_things.push_back({&m_mill, &m_lit, At(-15, -1, 56), {}});
    m_things.push_back({&m_sails, &m_lit, At(-15, 10, 54.4f), {}});
    m_things.push_back({&m_box, &m_lit, At(-2, 0, 13), Colour::Rgb(0x2F6FD6)});
    m_things.push_back({&m_box, &m_lit, At(-2, 0, 24), Colour::Rgb(0xC8643C)});
    m_things.push_back({&m_box, &m_lit, At(2, 0, 30), Colour::Rgb(0xE2004F)});
    m_things.push_back({&m_mountains, &m_backdrop, At(0, -8, 0), {}});
}

void SampleWorld::PlaceRunner() {
    MeshBuilder body;
    const Colour blue = Colour::Rgb(0x2F5FC6), cream = Colour::Rgb(0xF7EFDD), coral = Colour::Rgb(0xEF476F);
    body.Paint(Colour::Rgb(0x1E2340)).Place(At(-0.2f, 0.05f, 0.1f)).Box({0.26f, 0.35f, 0.36f});
    body.Place(At(0.2f, 0.2f, -0.15f)).Box({0.26f, 0.35f, 0.36f});
    body.Paint(blue).Place(glm::scale(At(0, 0.75f, 0), {1, 1.05f, 0.85f})).Ball(0.48f, 14);
    body.Paint(Colour::Rgb(0x7FA3F0)).Place(At(-0.6f, 0.8f, 0.1f)).Ball(0.17f, 10);
    body.Place(At(0.6f, 0.72f, -0.1f)).Ball(0.17f, 10);
    body.Paint(cream).Place(glm::scale(At(0, 1.65f, 0), {1, 0.9f, 1})).Ball(0.78f, 18);
    // A radius just above the head's 0.78 keeps the band outside the ball.
    body.Paint(blue).Place(At(0, 1.58f, 0)).Prism(18, 0.785f, 0.785f, 0.16f);
    body.Paint(coral).Place(At(0, 1.0f, 0)).Prism(14, 0.46f, 0.46f, 0.18f);
    body.Place(Tilted(At(-0.12f, 1.1f, -0.4f), 24, {1, 0, 0}));
    body.Quad({-0.22f, -1.2f, -0.3f}, {-0.16f, 0, 0}, {0.16f, 0, 0}, {0.1f, -1.3f, -0.2f});
    body.Paint(Colour::Rgb(0xD13258))
        .Quad({0.12f, -1.3f, -0.1f}, {0.1f, 0, 0}, {0.36f, 0, 0}, {0.42f, -1.1f, -0.25f});
    body.Build(m_runner);

    MeshBuilder pinwheel;
    for (int i = 0; i < 4; ++i) {
        pinwheel.Place(Tilted(glm::mat4(1), 90.0f * i + 15, {0, 0, 1}));
        pinwheel.Paint(blue).Triangle({0, 0, -0.1f}, {0.02f, 0.62f, 0}, {0.42f, 0.4f, 0});
        pinwheel.Paint(Colour::Rgb(0x1F459C)).Triangle({0, 0, -0.1f}, {0.42f, 0.4f, 0}, {0.34f, 0.05f, 0});
    }
    pinwheel.Paint(cream).Place(At(0, 0, -0.15f)).Ball(0.08f, 8);
    pinwheel.Build(m_pinwheel);

    m_things.push_back({&m_runner, &m_lit, At(0, 0.1f, 0.6f), {}});
    m_things.push_back({&m_pinwheel, &m_lit, At(0, 2.75f, 0.6f), {}});
    // Lies 0.02 above the road, as two surfaces at the same height would flicker.
    m_things.push_back({&m_disc, &m_shadow, glm::scale(At(0, 0.02f, 0.6f), {0.95f, 1, 0.5f}), {}});
}

// All the rings share one mesh and so make a single item. It is appended to m_items, which Draw
// has to clear before.
void SampleWorld::DrawRings(float seconds) {
    static std::vector<glm::vec3> positions(RingCount * 4);
    static std::vector<glm::vec2> corners(RingCount * 4);
    const glm::vec3 right = m_view.Rotation * glm::vec3(0.42f, 0, 0),
                    up = m_view.Rotation * glm::vec3(0, 0.42f, 0);
    for (int i = 0; i < RingCount; ++i) {
        // Transparent triangles within one mesh blend in the order of their indices, so nearer
        // rings have to come later.
        const int row = RingCount - 1 - i; // the farthest first
        // Whole-number division changes the lane after 12 rings: row 30 gives 30 / 12 = 2 and so
        // lane 1, at x = 2. The first 12 rings stay in the middle regardless.
        const float lane = row / 12 % 3 - 1.0f;
        const glm::vec3 centre(row < 12 ? 0 : lane * 2, 0.9f + 0.08f * std::sin(seconds * 4 + row),
                               9 + row * 1.7f);
        positions[4 * i] = centre - right - up;
        positions[4 * i + 1] = centre - right + up;
        positions[4 * i + 2] = centre + right + up;
        positions[4 * i + 3] = centre + right - up;
        corners[4 * i] = {0, 0};
        corners[4 * i + 1] = {0, 1};
        corners[4 * i + 2] = {1, 1};
        corners[4 * i + 3] = {1, 0};
    }
    m_rings.SetPositions(positions);
    m_rings.SetTextureCoordinates(corners);
    m_items.push_back({&m_rings, &m_gold});
}

void SampleWorld::Draw(Renderer& renderer, glm::ivec2 size, float seconds) {
    m_items.clear();
    for (const Thing& thing : m_things) m_items.push_back({thing.Shape, thing.Look, thing.Place, thing.Tint});
    DrawRings(seconds);
    renderer.BeginFrame(size);
    renderer.DrawWorld(m_view, m_globals, m_items);
    DrawPage(size);
    const glm::mat4 toClip = glm::ortho(0.0f, float(size.x), 0.0f, float(size.y));
    renderer.DrawInterface(m_page, toClip);
}

// Waiting comes first because a draw may start work on pictures, which the next round then finds
// finished. At least one draw is needed to learn whether a picture is still missing.
void SampleWorld::Settle(Renderer& renderer, glm::ivec2 size, float seconds) {
    do {
        Workers::Get().Wait();
        Draw(renderer, size, seconds);
    } while (!m_isSettled);
}

void SampleWorld::DrawPage(glm::ivec2 size) {
    m_page.Clear();
    m_piecesUsed = 0;
    m_isSettled = true;
    m_view.Background = {};
    // The page is laid out for 720 by 1280 units, and the smaller ratio makes it fit both ways:
    // 360 by 1280 pixels give min(0.5, 1) = 0.5.
    const float scale = std::min(size.x / 720.0f, size.y / 1280.0f);
    m_scale = scale;

    Show(m_pill, {24, 1196}, {158, 52});
    Write(m_coins, "87", {.Size = 28, .IsBold = true, .Alignment = {1, 0.5f}}, {60, 1196}, {100, 52});
    Show(m_pause, {612, 1156}, {84, 92});

    const Colour night = Colour::Rgb(0x14213D), brown = Colour::Rgb(0x7A3B00);
    Write(m_score, "18,450", {.Size = 76, .IsBold = true, .Outline = 7, .OutlineTint = night}, {180, 1160},
          {360, 110});
    Write(m_distance, "1,204 米",
          {.Size = 28, .IsBold = true, .Tint = Colour::Rgb(0xFFE9A8), .Outline = 4, .OutlineTint = night},
          {180, 1135}, {360, 46});
    Write(m_combo, "连击 x12",
          {.Size = 54, .IsBold = true, .Tint = Colour::Rgb(0xFFD54A), .Outline = 6, .OutlineTint = brown},
          {180, 960}, {360, 80});

    Show(m_panel, {24, 40}, {270, 250});
    // Without HasColours the tags would appear as letters.
    Write(m_message, "还差 <color=#EF476F>320</color> 个金环才能购买。要前往商店吗？",
          {.Size = 28, .Tint = Colour::Rgb(0x4A3A1E), .HasColours = true}, {50, 76}, {218, 190});
    Show(m_button, {500, 60}, {196, 112});
    Write(m_call, "前往", {.Size = 38, .IsBold = true, .Outline = 4, .OutlineTint = Colour::Rgb(0xA24E05)},
          {500, 72}, {196, 100});
}

// Entries of m_pieces are reused in the order of the calls, so the list grows only up to the
// number of pictures on a page.
void SampleWorld::Show(const std::shared_ptr<Picture>& picture, glm::vec2 corner, glm::vec2 size) {
    if (m_piecesUsed == m_pieces.size()) m_pieces.emplace_back();
    InterfacePieces& pieces = m_pieces[m_piecesUsed++];
    // Unlike &&, this calls Cover even when an earlier picture was not ready, so one round asks
    // for all of them.
    m_isSettled &= picture->Cover({0, 0}, size, m_scale, pieces);
    m_page.Add(pieces, {{m_scale, 0}, {0, m_scale}, corner * m_scale});
}

void SampleWorld::Write(TextLayout& layout, std::string_view text, const TextStyle& style, glm::vec2 corner,
                        glm::vec2 size) {
    layout.Set(text, style, size);
    m_page.Add(layout.Pieces(m_scale), {{m_scale, 0}, {0, m_scale}, corner * m_scale});
}

} // namespace platform
