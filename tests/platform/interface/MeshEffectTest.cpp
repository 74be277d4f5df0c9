/*
 * Checks that mesh effects change a graphic's triangles in component order and run again only when
 * the graphic is rebuilt. RecordingEffect stands among the real effects and keeps the vertices as
 * they are at its place in the chain, along with a count of its runs. Paint runs a frame, paints
 * it and returns that count. Changes in position, scale or group alpha must leave the count at 0.
 */
#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Image.h"
#include "platform/interface/effects/ShadowEffect.h"
#include "tests/AllocationCount.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class RecordingEffect : public MeshEffect {
    REFLECTED
public:
    void ModifyMesh(std::vector<MeshVertex>& vertices) const override {
        ++Runs;
        // The assignment reuses the vector's memory once it is large enough, so recording does not
        // disturb the test that counts allocations.
        Seen = vertices;
    }

    mutable int Runs = 0;
    mutable std::vector<MeshVertex> Seen;
};
DESCRIBE(RecordingEffect, MeshEffect)

class MeshEffects : public InterfaceTest {
protected:
    template <class T>
    static T& Find() {
        return *Scenes::FindObject("it")->Get<T>();
    }
    // Returns how often the recording effect ran.
    int Paint() {
        // The frame comes first, as layout must be up to date before painting. Reading the count
        // also resets it, so each call reports its own runs.
        RunFrames(1);
        m_painter.Paint();
        return std::exchange(Find<RecordingEffect>().Runs, 0);
    }

    CanvasPainter m_painter;
};

TEST_F(MeshEffects, RunInComponentOrderOnTrianglesAroundThePivot) {
    Show(R"(<image name="it" rect="center 0 0 100 40" color="#FF000080">
              <ShadowEffect effectColor="#0000FF" effectDistance="3 -4"/><RecordingEffect/><OutlineEffect/>
            </image>)");
    Paint();
    const std::vector<MeshVertex>& seen = Find<RecordingEffect>().Seen;
    // The image is two triangles, or 6 vertices, and the shadow before the recorder adds a copy.
    // The outline comes after the recorder and is not seen here.
    ASSERT_EQ(seen.size(), 12u);
    // The shadow's copy comes first so that it lies below the image. Its corner is (-50, -20),
    // half the size from the pivot, moved by (3, -4).
    EXPECT_EQ(seen[0].Position, glm::vec3(-47, -24, 0));
    // The shadow takes over the alpha of the image, 0x80 = 128.
    EXPECT_EQ(seen[0].Tint, Color::Rgb(0x0000FF, 128 / 255.0f));
    EXPECT_EQ(seen[6].Position, glm::vec3(-50, -20, 0));
    EXPECT_EQ(seen[6].Tint, Color::Rgb(0xFF0000, 128 / 255.0f));
    // The vertices already contain the colour, so the final tint must be neutral or the colour
    // would be applied twice.
    EXPECT_EQ(Find<Image>().FinalTint(), Color());

    bool hasChanged = false;
    const InterfaceQuads& quads = Find<Image>().FinalQuads(Find<Rectangle>(), 1, hasChanged);
    EXPECT_EQ(quads.Vertices.size(), 5 * 4 * 4u); // five copies of four triangles
    // The last copy is the image itself. Its lower right corner (50, -20) is measured from the
    // pivot and becomes (100, 0) when measured from the lower left corner.
    EXPECT_EQ(quads.Vertices.back().Position, glm::vec2(100, 0));
    EXPECT_TRUE(quads.CanSnap);
}

TEST_F(MeshEffects, RunOnlyWhenTheGraphicIsRebuilt) {
    Show(
        R"(<paragraph name="it" rect="top 0 0 300 0" text="a"><CanvasGroup/><ShadowEffect/><RecordingEffect/></paragraph>)");
    Text& text = Find<Text>();
    ShadowEffect& shadow = Find<ShadowEffect>();
    Object& object = text.Owner();
    const auto fillAtlas = [] {
        while (Atlas::Get().CurrentTexture()->Layers() <= 16) Atlas::Get().Add(Pixels({512, 512}));
    };
    // Each case has a name, a change and the number of runs expected in the next paint. The cases
    // build on each other, so their order matters: the shadow is disabled before the outline is
    // added, and the recorder is disabled last because it then counts no more.
    const std::tuple<const char*, std::function<void()>, int> cases[] = {
        {"first frame", [] {}, 1},
        {"quiet frame", [] {}, 0},
        {"fade", [&] { Find<CanvasGroup>().alpha = 0.5f; }, 0},
        {"move",
         [&] {
             object.SetLocalPosition({5, 5, 0});
         },
         0},
        {"scale",
         [&] {
             object.SetLocalScale({2, 2, 1});
         },
         0},
        {"equal setting", [&] { shadow.SetEffectColor(shadow.effectColor()); }, 0},
        {"new setting",
         [&] {
             shadow.SetEffectDistance({2, 2});
         },
         1},
        {"text that the layout has measured", [&] { text.text = "b"; }, 1},
        {"colour", [&] { text.color.R = 0; }, 1},
        {"pivot",
         [&] {
             Find<Rectangle>().SetPivot({0, 0});
         },
         1},
        {"new atlas", fillAtlas, 1},
        {"effect disabled", [&] { shadow.SetEnabled(false); }, 1},
        {"effect added", [&] { object.Add<OutlineEffect>(); }, 1},
        {"recorder disabled", [&] { Find<RecordingEffect>().SetEnabled(false); }, 0},
    };
    for (const auto& [what, change, runs] : cases) {
        change();
        EXPECT_EQ(Paint(), runs) << what;
    }
    // The last recorded run saw one letter, which is two triangles. The added outline comes after
    // the recorder and leaves no trace here.
    EXPECT_EQ(Find<RecordingEffect>().Seen.size(), 6u) << "without the disabled shadow";
}

TEST_F(MeshEffects, FollowASharperPictureAndThenAllocateNothing) {
    Show(R"(<image name="it" rect="center 0 0 700 700" sprite="results/rays"><RecordingEffect/></image>)");
    Paint();
    // The first paint asks for the picture at its real size. Each round lets the workers finish
    // and then takes over what they have made.
    for (int i = 0; i < 2; ++i) {
        Workers::Get().Wait();
        Paint();
    }
    bool hasChanged = false;
    EXPECT_EQ(Find<Image>().FinalQuads(Find<Rectangle>(), 1, hasChanged).Texture->Size(), glm::ivec2(700));
    // The direct call of FinalQuads may have run the effect, so this paint clears the count and
    // restores the painter's state before counting starts.
    Paint();
    const AllocationCount allocations;
    EXPECT_EQ(Paint(), 0);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
