/*
 * Drives scroll views with simulated fingers, taps and the mouse wheel and checks position,
 * visible texts and clicks. Most tests use the same page: ten buttons of 60 units in a view of
 * 300, which leaves 300 units to scroll. A vertical position of 1 is the top and 0 the end, so
 * scrolling by d units gives 1 - d / 300. Clicks are counted by a component on the view that the
 * buttons call by name. Input takes effect as frames run, so the number of frames between two
 * steps matters.
 */
#include "platform/interface/ScrollView.h"

#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Button.h"
#include "platform/interface/Canvas.h"
#include "platform/text/Format.h"
#include "tests/AllocationCount.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class ScrollViewTest : public InterfaceTest {
protected:
    // A view of 300 units with ten buttons of 60 units, "b0" to "b9", in a grid or a column.
    void ShowButtons(const std::string& layout, const std::string& children = {}) {
        // `children` come before the buttons in the same layout.
        std::string buttons = children;
        for (int i = 0; i < 10; ++i) {
            // The text lets touches pass, so that they reach the button beneath it.
            buttons += Format("<button name='b{0}' rect='top 0 0 100 60' onClick='view.Note()'>"
                              "<text takesTouches='false' text='{0}'/></button>",
                              i);
        }
        // `layout` is only an opening tag; the closing one is chosen here to match it.
        Show("<scroll name='view' rect='center 0 0 400 300'><ClickCounter/>" + layout + buttons +
             (layout.starts_with("<grid") ? "</grid>" : "</column>") + "</scroll>");
        m_view = Scenes::FindObject("view")->Get<ScrollView>();
    }
    std::string Texts() const {
        std::string texts;
        for (const std::string& text : VisibleTexts()) texts += text;
        return texts;
    }
    // Defined below ClickCounter, because Get needs the complete type.
    int Clicks() const;

    ScrollView* m_view = nullptr;
};

class ClickCounter : public Component {
    REFLECTED
public:
    void Note() { ++m_clicks; }
    int m_clicks = 0;
};
DESCRIBE(ClickCounter, Component, Note)

int ScrollViewTest::Clicks() const { return m_view->Get<ClickCounter>()->m_clicks; }

TEST_F(ScrollViewTest, HidesAndProtectsWhatLiesOutside) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    EXPECT_EQ(Texts(), "01234");
    EXPECT_FALSE(IsVisible("b5"));
    const glm::vec2 below{360, 640 - 180}; // where "b5" would be
    TapAt(below);
    Tap("b1");
    EXPECT_EQ(Clicks(), 1);
}

// Row 96 lies outside the view but its text reaches into it. Skipping rows by their own rectangle
// alone would lose the texts 96 to 99.
TEST_F(ScrollViewTest, VisitsOnlyTheRowsNearTheView) {
    std::string rows;
    for (int i = 0; i < 500; ++i) { // each text reaches down to the fourth row below its own
        rows +=
            Format("<group rect='top 0 0 100 60'><text rect='bottom 0 -240 100 60' text='{0} '/></group>", i);
    }
    Show("<scroll name='view' rect='center 0 0 400 300'><column rect='top 0 0 * 0'>" + rows +
         "</column></scroll>");
    m_view = Scenes::FindObject("view")->Get<ScrollView>();
    // Scrolls down by 100 rows of 60 units, so that row 100 is the first one in the view.
    m_view->SetPosition({0, 1 - 100 * 60 / m_view->Range().y});
    RunFrames(1);
    EXPECT_EQ(Texts(), "96 97 98 99 100 ");
    int visited = 0;
    Canvas::VisitAll([&](const Graphic&, const InheritedState&) { ++visited; });
    // Far fewer than the 500 texts: the effort must depend on the view and not on the length of
    // the list.
    EXPECT_LT(visited, 40);
}

TEST_F(ScrollViewTest, ANarrowClipAreaShowsWhatReachesIntoIt) {
    // The inner group has no size and lies 100 units to the right, outside the clip area, while
    // its text is moved back to the middle. The text is wider than the area, so none of its
    // corners is inside either.
    Show("<group name='view' rect='center 0 0 4 60'><ClipArea/><group rect='center 100 0 0 0'>"
         "<text rect='center -100 0 100 60' text='full'/></group></group>");
    EXPECT_EQ(Texts(), "full");
}

TEST_F(ScrollViewTest, FollowsTheFingerAndCoastsAndNeverLeavesItsEnds) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    EXPECT_EQ(m_view->Position(), glm::vec2(0, 1));
    Press("b3");
    Move({0, 50});
    // Move takes the distance from where the finger was pressed, so this is 120 units in all and
    // not 170.
    Move({0, 120});
    EXPECT_TRUE(m_view->IsDragging());
    EXPECT_NEAR(m_view->Position().y, 1 - 120 / 300.0f, 0.01f);
    Lift();
    const float released = m_view->Position().y;
    // Long enough for the content to coast to a stop. It may go on in the direction of the drag
    // but not past the end.
    RunFrames(240);
    EXPECT_LT(m_view->Position().y, released);
    EXPECT_GE(m_view->Position().y, 0);
    EXPECT_EQ(Clicks(), 0) << "a drag is no click";

    // The content gives way by at least 100 units past its end, and springs back.
    m_view->SetPosition({0, 1});
    RunFrames(1);
    Press("b0");
    Move({0, -300});
    EXPECT_GT(m_view->Position().y, 1 + 100 / 300.0f);
    Lift();
    RunFrames(90);
    // Compared exactly: the spring has to end on the limit and not just near it.
    EXPECT_EQ(m_view->Position().y, 1);
}

TEST_F(ScrollViewTest, ATouchThatStopsTheContentIsNoClick) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    Press("b3");
    Move({0, 60});
    Move({0, 120});
    Lift();
    // The content is still coasting here, so this touch stops it.
    TapAt({360, 640});
    EXPECT_EQ(Clicks(), 0);
    RunFrames(30); // until the player has seen what lies there now
    TapAt({360, 640});
    EXPECT_EQ(Clicks(), 1);
}

// What the player scrolls there has been visible before.
TEST_F(ScrollViewTest, AButtonTakesATapAsSoonAsThePlayerHasScrolledItThere) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    const glm::vec2 place{360, 640}; // of "b2"
    RunFrames(30);
    Input::TurnWheel({place, {0, -0.5f}});
    RunFrames(12);
    TapAt(place);
    EXPECT_EQ(Clicks(), 1) << "after the wheel";
    Press("b3");
    Move({0, 60});
    RunFrames(20); // so that it does not coast
    Lift();
    TapAt(place);
    EXPECT_EQ(Clicks(), 2) << "after a drag";

    // One step of the wheel is 140 units, so five go far beyond the end and bring up buttons from
    // further down.
    for (int i = 0; i < 5; ++i) Input::TurnWheel({place, {0, -1}});
    RunFrames(12);
    TapAt(place);
    EXPECT_EQ(Clicks(), 2) << "it was hidden until now";
    RunFrames(30);
    // "b2" is back under the finger, but a jump made by code gives the player no time to see it,
    // unlike the wheel and the drag above.
    m_view->SetPosition({0, 1});
    RunFrames(1);
    TapAt(place);
    EXPECT_EQ(Clicks(), 2) << "the page has scrolled by itself";
}

TEST_F(ScrollViewTest, OneFingerAtATimeMovesTheContent) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    const auto moveSecondFinger = [this](float y) {
        Input::Device().Move(1, {360, y});
        RunFrames(1);
    };
    Press("b3");
    Move({0, 100});
    Input::Device().Press(1, {360, 600});
    RunFrames(1);
    // The first finger still holds the content, so the 50 units of the second one are ignored.
    moveSecondFinger(650);
    EXPECT_NEAR(m_view->Position().y, 1 - 100 / 300.0f, 0.01f);
    RunFrames(60); // so that it does not coast
    Lift();
    // Now the second finger leads. Only its way from 650 to 690 counts, which adds 40 to the 100
    // units; the 50 ignored before are not made up for.
    moveSecondFinger(690);
    EXPECT_NEAR(m_view->Position().y, 1 - 140 / 300.0f, 0.01f);
}

TEST_F(ScrollViewTest, ADragFollowsTheFingerInAScaledViewAndAfterAJump) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    m_view->Owner().SetLocalScale(glm::vec3(0.5f));
    Press("b3");
    // At half the scale 50 units of the finger are 100 units of the content.
    Move({0, 50});
    EXPECT_NEAR(m_view->Position().y, 1 - 100 / 300.0f, 0.01f);
    m_view->SetPosition({0, 1});
    // The drag goes on from the new position: only the 10 units since the last move count, doubled
    // to 20.
    Move({0, 60});
    EXPECT_NEAR(m_view->Position().y, 1 - 20 / 300.0f, 0.01f);
}

TEST_F(ScrollViewTest, TheMouseWheelScrolls) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    Input::TurnWheel({{360, 640}, {0, -1}});
    RunFrames(60);
    EXPECT_NEAR(m_view->Position().y, 1 - 140 / 300.0f, 0.01f);
    for (int i = 0; i < 5; ++i) Input::TurnWheel({{360, 640}, {0, -1}});
    RunFrames(60);
    EXPECT_EQ(m_view->Position().y, 0);
    EXPECT_EQ(Texts(), "56789");
}

TEST_F(ScrollViewTest, ShortContentStaysAtTheTop) {
    // Four buttons of 100 units fit into a row of 400, so ten of them take three rows. These are
    // 180 units high, less than the view.
    ShowButtons("<grid rect='top 0 0 * 0'>");
    EXPECT_EQ(m_view->Range().y, 0);
    m_view->SetPosition({0, 0});
    RunFrames(5);
    EXPECT_EQ(m_view->Position(), glm::vec2(0, 1));
    const auto centerOf = [](std::string_view name) {
        return glm::vec2(Scenes::FindObject(name)->LocalPosition());
    };
    EXPECT_EQ(centerOf("b5") - centerOf("b0"), glm::vec2(100, -60)) << "second column of the second row";
}

TEST_F(ScrollViewTest, ScrollingAllocatesNothing) {
    ShowButtons("<column rect='top 0 0 * 0'>");
    CanvasPainter painter;
    const auto scroll = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            m_view->SetPosition({0, static_cast<float>(i % 50) / 50});
            RunFrames(1);
            painter.Paint();
        }
    };
    // Two rounds to warm up. The first brings each position into view and gives the workers their
    // tasks; after the wait the second one can take up their results. Only then does the count
    // start.
    scroll(100);
    Workers::Get().Wait();
    scroll(100);
    const AllocationCount allocations;
    scroll(100);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
