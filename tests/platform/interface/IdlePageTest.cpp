/*
 * Checks that a page at rest costs no allocations and that a hidden page can be prepared before it
 * is shown. Pictures are made by Workers in the background, so both tests alternate frames with
 * Wait until the pictures have arrived, and only then check the result.
 */
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "tests/AllocationCount.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class IdlePage : public InterfaceTest {
protected:
    void DrawFrames(int count) {
        for (int i = 0; i < count; ++i) {
            RunFrames(1);
            m_painter.Paint();
        }
    }

    CanvasPainter m_painter;
};

TEST_F(IdlePage, AllocatesNothing) {
    std::string rows;
    for (int i = 0; i < 50; ++i) {
        rows += R"xml(<image rect="top 0 0 * 60" sprite="interface/button_gold">
                        <text text="风车"/>
                        <button rect="right 0 0 99 60"><text outline="#000000" text="Go"/></button>
                      </image>)xml";
    }
    Show("<column>" + rows + "</column>");
    // The first frame asks for the pictures, Wait lets the workers finish them, and the next five
    // frames take them over. Counting any earlier would include this one-time work.
    DrawFrames(1);
    Workers::Get().Wait();
    DrawFrames(5);
    const AllocationCount allocations;
    DrawFrames(100);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(IdlePage, APreparedLargePictureAppearsAtItsFullSize) {
    Show(R"(<image name="hidden" rect="center 0 0 700 700" sprite="world/sun" active="false"/>)");
    Image& image = *Scenes::FindFirst<Canvas>()->Owner().FindDescendant("hidden")->Get<Image>();
    CanvasPainter::PrepareSubtree(image.Owner());
    // Several rounds are needed because a picture can arrive in steps, each requested in a frame
    // and finished by a worker.
    for (int frame = 0; frame < 3; ++frame) {
        DrawFrames(1);
        Workers::Get().Wait();
    }
    image.Owner().SetActive(true);
    bool isRebuilt = false;
    EXPECT_FALSE(image.Quads({700, 700}, Canvas::PixelsPerUnit(), isRebuilt).Vertices.empty());
    // Vertices alone would not prove the preparation, as Quads could have built them just now. The
    // flag shows that they existed before the image was first active.
    EXPECT_FALSE(isRebuilt);
}

} // namespace
