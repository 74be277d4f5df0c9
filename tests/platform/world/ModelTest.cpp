/*
 * Tests models written as XML: their colours, the land and what stands on it, the direction of
 * their faces and the errors they report. The fixture writes files to a folder of its own and
 * loads them through Resources, with a one-triangle model named leaf as the part that others
 * include. Load writes its text as model.xml and loads it afresh. The geometry is built when
 * Geometry is called, which is also where mistakes in the text come to light. The height field is
 * also tested by itself, against the triangles that it draws.
 */
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/drawing/Mesh.h"
#include "platform/objects/Object.h"
#include "platform/world/HeightField.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/ModelColors.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace platform;

// Resolves the indices, so that every three entries in a row are one triangle.
std::vector<glm::vec3> TriangleCorners(const Mesh& mesh) {
    std::vector<glm::vec3> corners;
    for (const uint32_t index : mesh.Triangles()) corners.push_back(mesh.Positions()[index]);
    return corners;
}

class Models : public EngineTest {
protected:
    Models() {
        Write("leaf", R"(<Model leaf="#00FF00"><triangle color="leaf" points="0 0 0 0 1 0 1 0 0"/></Model>)");
        Resources::AddFolder(m_folder.Path());
    }
    ~Models() override { Resources::Reset(); }

    void Write(const std::string& name, const std::string& content) const {
        std::ofstream(m_folder / (name + ".xml")) << content;
    }
    std::shared_ptr<Model> Load(const std::string& content) const {
        Write("model", content);
        // Without the reset, a second Load in one test could get the earlier model of the same
        // name. The folder has to be added again afterwards.
        Resources::Reset();
        Resources::AddFolder(m_folder.Path());
        return Resources::Load<Model>("model");
    }
    static glm::vec3 HighestCorner(const Model& model) {
        return *std::ranges::max_element(model.Geometry().Positions(), {}, &glm::vec3::y);
    }

    TestFolder m_folder;
};

TEST_F(Models, TakePaletteColorsAndShareTheRecoloredMesh) {
    // The first leaf keeps the green of its file, the second is given blue. As they are built in
    // this order, the first and last vertex colours stand for the two.
    Write("wood", R"(<Model>
        <include model="leaf"/>
        <include model="leaf" leaf="#0000FF"/>
      </Model>)");
    Write("autumn", R"(<Palette leaf="#FF0000" stone="#808080"/>)");
    const auto colorsOf = [](const MeshRenderer& renderer) {
        const std::span<const uint32_t> colors = renderer.CurrentMesh()->Colors();
        return std::pair(colors.front(), colors.back());
    };
    const uint32_t red = Color::Rgb(0xFF0000).ToBytes(), green = Color::Rgb(0x00FF00).ToBytes(),
                   blue = Color::Rgb(0x0000FF).ToBytes();

    Object& forest = Object::Make("forest");
    MeshRenderer& tree = Object::Make("tree", &forest).Add<MeshRenderer>();
    tree.model = Resources::Load<Model>("wood");
    EXPECT_EQ(colorsOf(tree), std::pair(green, blue));

    ModelColors& colors = forest.Add<ModelColors>();
    colors.palette = Resources::Load<Palette>("autumn");
    // The palette belongs to the forest and reaches the tree below it. Its red replaces the leaf's
    // default green.
    colors.ApplyTo(colors.Owner());
    EXPECT_EQ(colorsOf(tree), std::pair(red, blue)) << "the include's own colour wins over the palette";
    const Object& copy = tree.Owner().Copy();
    EXPECT_EQ(copy.Get<MeshRenderer>()->CurrentMesh(), tree.CurrentMesh())
        << "copies share the recoloured mesh";
}

TEST_F(Models, ADiscWithoutASecondColorHasOneColor) {
    const auto model = Load(R"(<Model><disc color="#FF0000"/></Model>)");
    ASSERT_TRUE(model);
    // Without this check, a mesh that has no colours would pass the loop below.
    ASSERT_FALSE(model->Geometry().Colors().empty());
    for (const uint32_t color : model->Geometry().Colors()) EXPECT_EQ(color, Color::Rgb(0xFF0000).ToBytes());
}

TEST_F(Models, PlaceChildrenOnTheSurfaceOfALand) {
    const auto model = Load(R"(<Model>
        <land color="#FFFFFF" second="#000000" section="-20 1 0, 0 0 0, 10 0 0, 20 0 0" to="40" rows="20"
              hills="10 20 9 6">
          <include model="leaf" at="10 0 20"/>
          <scatter models="leaf" count="5" from="-20 1" to="-19 39" size="3 3"/>
        </land>
      </Model>)");
    ASSERT_TRUE(model);
    // The hill is 6 high at (10, 20), where the included leaf stands, and the leaf's tip is 1
    // above its foot at the same x: 6 + 1 = 7 at x = 10. The scattered leaves stand at the far
    // edge, where the land is about 1 high, and must stay below that.
    EXPECT_NEAR(HighestCorner(*model).y, 7, 0.01f) << "a leaf of 1 on a hill of 6";
    EXPECT_NEAR(HighestCorner(*model).x, 10, 0.01f);
}

TEST(HeightField, HeightAtMatchesTheDrawnTriangles) {
    const HeightField land({.Section = {{-8, 2, 0.5f}, {-3, 0, 0.5f}, {2, 1, 0.5f}, {9, 3, 0.5f}},
                            .To = 12,
                            .Rows = 4,
                            .Hills = {{0, 5, 6, 4}}});
    Mesh mesh;
    MeshBuilder builder;
    land.AddTo(builder, {});
    builder.Build(mesh);
    const std::vector<glm::vec3> corners = TriangleCorners(mesh);
    for (size_t i = 0; i < corners.size(); i += 3) {
        // The weights add up to 1 and none is zero, so the point lies inside the triangle and its
        // y is the height of the flat face there. HeightAt has to follow the faces and not the
        // smooth hill, or things would float above the drawn ground or sink into it.
        const glm::vec3 inside = corners[i] * 0.5f + corners[i + 1] * 0.3f + corners[i + 2] * 0.2f;
        ASSERT_NEAR(land.HeightAt(inside.x, inside.z), inside.y, 1e-4f) << inside.x << " " << inside.z;
    }
    // z = -5 lies before the land, so the height comes from its edge; there the section is 3 high
    // at x = 9, out of the hill's reach.
    EXPECT_FLOAT_EQ(land.HeightAt(9, -5), 3) << "points outside are clamped to the edge";
}

// Normals and winding order point outwards for every shape, also when it is mirrored.
TEST_F(Models, FaceOutwards) {
    for (const std::string shape :
         {"<box/>", "<prism/>", "<ball/>", "<ring thickness='0.3'/>", "<lathe profile='0 0, 1 0.5, 0 1'/>",
          "<lathe profile='0 0, 1 0.5, 0 1' round='true'/>", "<rod points='0 0 0, 0 1 0'/>",
          "<rod points='0 0 0, 1 0.2 2'/>"}) {
        // A negative scale reverses the order of corners as seen from outside, so the model has to
        // turn its triangles round again.
        for (const std::string scale : {"1 1 1", "-1 1 1"}) {
            const auto model = Load("<Model><group scale='" + scale + "'>" + shape + "</group></Model>");
            ASSERT_TRUE(model) << shape;
            const Mesh& mesh = model->Geometry();
            float volume = 0;
            const std::vector<glm::vec3> corners = TriangleCorners(mesh);
            for (size_t i = 0; i < corners.size(); i += 3) {
                const glm::vec3 a = corners[i], b = corners[i + 1], c = corners[i + 2];
                // For a closed surface these products add up to six times the volume, positive if
                // the triangles face outwards. The check of the normals cannot show this alone, as
                // it also passes when normals and triangles both point inwards.
                volume += glm::dot(a, glm::cross(b, c));
                // The cross product gives the side from which the corners run anticlockwise, and
                // the stored normal has to point to that side. A triangle without area gives 0 and
                // fails.
                EXPECT_GT(glm::dot(glm::cross(b - a, c - a), mesh.Normals()[mesh.Triangles()[i]]), 0)
                    << shape << scale;
            }
            // The bound is slightly below zero to allow for rounding.
            EXPECT_GT(volume, -1e-6f) << shape << scale;
        }
    }
}

TEST_F(Models, ReportErrorsWithFileAndLine) {
    std::string deepLoop = "<include model='model'/>";
    // Wraps the include in 62 groups. The loop has to be reported as such even from this depth,
    // and not as some other error on the way.
    for (int depth = 2; depth < 64; ++depth) deepLoop = "<group>" + deepLoop + "</group>";
    const struct {
        std::string Content, Expected;
    } cases[] = {
        {deepLoop, "the model \"model\" includes itself"},
        {"<cube/>", "<cube> is not a shape"},
        {"<lathe/>", "\"profile\" is missing"},
        {"<quad points='1 2 3'/>", "\"points\" needs 12 numbers"},
        {"<include model='nowhere'/>", "there is no model \"nowhere\""},
        {"<include model='model'/>", "the model \"model\" includes itself"},
        {"<box color='lef'/>", "\"lef\" is not a colour"},
    };
    for (const auto& [content, expected] : cases) {
        const std::shared_ptr<Model> model = Load("<Model>\n" + content + "</Model>");
        try {
            // Loading alone succeeds even for bad content, so Load can stand outside the try
            // block; the error is thrown here.
            model->Geometry();
            ADD_FAILURE() << content;
        } catch (const Error& error) {
            // Searched for within the message, so that other text, such as the path of the folder,
            // may stand around it.
            EXPECT_NE(std::string_view(error.what()).find("model.xml:2: " + expected), std::string::npos)
                << error.what();
        }
    }
}

} // namespace
