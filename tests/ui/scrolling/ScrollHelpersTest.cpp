/*
 * Checks the helpers that work on scrolling content: switching off rows outside the view, moving
 * to a chosen item, refreshing by a pull, rolling credits and picking a number. Most tests use a
 * list of ten rows, 600 units high, in a view of 300, so that it can scroll by 300 units. The
 * view's position is 1 at the top and 0 at the bottom, and the tests convert it to units with 300
 * * (1 - y). Frames are run explicitly because the helpers do their work from frame to frame.
 */
#include "platform/interface/Canvas.h"
#include "platform/interface/ScrollView.h"
#include "platform/text/Format.h"
#include "runner/input/InputController.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/scrolling/CreditsScroller.h"
#include "ui/scrolling/PullDownRefresh.h"
#include "ui/scrolling/ScrollRectCuller.h"
#include "ui/scrolling/UIScrollRectFocus.h"
#include "ui/widgets/ScrollList.h"

namespace {

using namespace Zephrun;

class ScrollHelpers : public InterfaceTest {
protected:
    // A view of 300 units with ten rows of 60 units, "r0" to "r9". The text of each is its number.
    void ShowRows(const std::string& helper, const std::string& rowHelper = {}) {
        std::string rows;
        for (int i = 0; i < 10; ++i) {
            rows += platform::Format(
                "<group name='r{0}' rect='top 0 0 * 60'>{1}<group name='c{0}' rect='fill'>"
                "<Canvas/><text name='t{0}' takesTouches='false' text='{0}'/></group></group>",
                i, rowHelper);
        }
        Show("<scroll name='view' rect='center 0 0 400 300'>" + helper +
             "<column name='rows' rect='top 0 0 * 0 0.5 1'>" + rows + "</column></scroll>");
        m_view = Scenes::FindObject("view")->Get<ScrollView>();
        RunFrames(1);
    }
    // The rows that are switched on, also if the view clips them.
    static std::string Rows() {
        std::string rows;
        for (int i = 0; i < 10; ++i) {
            // The outer row is left alone by the helpers and keeps its place in the column. What
            // they switch off lies inside it.
            const Object& content = *Scenes::FindObject("rows")->Children()[i]->Children().front();
            // One optimiser may switch off the object, another the canvas and a third the text, so
            // a row counts as on only if all three are.
            const bool isOn = content.IsActive() && content.Get<Canvas>()->IsEnabled() &&
                              content.Children().front()->Get<Text>()->IsEnabled();
            if (isOn) rows += std::to_string(i);
        }
        return rows;
    }
    void ScrollTo(float distance) {
        // Turns units from the top into the view's position: 90 units give 1 - 90 / 300 = 0.7.
        m_view->SetPosition({0, 1 - distance / 300});
        RunFrames(1);
    }

    ScrollView* m_view = nullptr;
};

TEST_F(ScrollHelpers, EachOptimiserSwitchesOffTheRowsOutsideTheView) {
    for (const auto& [helper, rowHelper] :
         {std::pair("<ScrollRectOptimiser/>", ""),
          {"<ScrollRectCanvasOptimiser/>", ""},
          {"<ScrollRectRendererOptimiser/>", "<ScrollRectRendererOptimiserHelper/>"}}) {
        SCOPED_TRACE(helper);
        ShowRows(helper, rowHelper);
        // The view covers 0 to 300, and row 5 begins exactly at 300.
        EXPECT_EQ(Rows(), "012345") << "a row that touches the edge counts as visible";
        ScrollTo(30);
        EXPECT_EQ(Rows(), "012345");
        ScrollTo(90);
        // The view now covers 90 to 390. Row 0 ended at 60, while row 1 reaches to 120 and row 6
        // begins at 360.
        EXPECT_EQ(Rows(), "123456");
        ScrollTo(300);
        EXPECT_EQ(Rows(), "456789");
        // The next pass builds the same names again, so the old scene has to go first.
        platform::Scenes::Unload("test");
        RunFrames(1);
    }
}

TEST_F(ScrollHelpers, ANewRowIsCulledInTheSameFrame) {
    ShowRows("<ScrollRectOptimiser/>");
    Object& row = Scenes::FindObject("r0")->Copy(Scenes::FindObject("rows"));
    RunFrames(1);
    // The copy becomes the eleventh row, at 600 to 660, far below the view.
    EXPECT_FALSE(row.Children().front()->IsActive());
    RunFrames(1); // reports the content's new height

    auto& culler = *m_view->Get<ScrollRectOptimiser>();
    Object& first = *Scenes::FindObject("rows")->Children()[0]->Children().front();
    // Switches off a visible row behind the culler's back, to see in which frame it is put right.
    // The request skips one frame, so that happens in the second.
    first.SetActive(false);
    culler.SetDirtySkipAFrame();
    RunFrames(1);
    EXPECT_FALSE(first.IsActive());
    RunFrames(1);
    EXPECT_TRUE(first.IsActive());
}

TEST_F(ScrollHelpers, TheFocusScrollsOnlyAsFarAsItsModeAsks) {
    // Row 7 ends at 480, so a view of 300 has to move by 180 to contain it. Row 3 has its centre
    // at 210 and is centred by 210 - 150 = 60. For rows 0 and 9 the result would be -120 and 420,
    // which the ends of the list limit to 0 and 300.
    for (const auto& [mode, item, distance] : {std::tuple("ContainSelected", "r3", 0.0f),
                                               {"ContainSelected", "r7", 180.0f},
                                               {"CentreSelected", "r3", 60.0f},
                                               {"CentreSelected", "r0", 0.0f},
                                               {"CentreSelected", "r9", 300.0f}}) {
        SCOPED_TRACE(std::string(mode) + " " + item);
        ShowRows(platform::Format("<UIScrollRectFocus m_vertical='true' m_mode='{0}'/>", mode));
        auto& focus = *m_view->Get<UIScrollRectFocus>();
        // With true the view is at its goal when the call returns. With false it glides there over
        // the following frames.
        focus.SetSelectedItem(Scenes::FindObject(item), true);
        EXPECT_NEAR(300 * (1 - m_view->Position().y), distance, 0.1f);
        m_view->SetPosition({0, 1});
        focus.SetSelectedItem(Scenes::FindObject(item), false);
        RunFrames(3); // the first two still jump
        m_view->SetPosition({0, 1});
        focus.SetSelectedItem(Scenes::FindObject(item), false);
        RunFrames(5);
        const float way = 300 * (1 - m_view->Position().y);
        // After five frames the view must still be on its way, at 70% of the distance or less. A
        // jump would fail here.
        EXPECT_LE(way, distance * 0.7f);
        RunFrames(200);
        EXPECT_NEAR(300 * (1 - m_view->Position().y), distance, 0.1f);
        platform::Scenes::Unload("test");
        RunFrames(1);
    }
}

TEST_F(ScrollHelpers, TheFocusYieldsToThePlayerAndIgnoresAListThatFits) {
    ShowRows("<UIScrollRectFocus m_vertical='true'/>");
    auto& focus = *m_view->Get<UIScrollRectFocus>();
    focus.SetSelectedItem(Scenes::FindObject("r9"), false);
    RunFrames(3);
    // Moves the view as a player would, in the middle of the glide. It has to stay at 1 - 30 / 300
    // = 0.9.
    ScrollTo(30);
    RunFrames(60);
    EXPECT_NEAR(m_view->Position().y, 0.9f, 0.001f);

    // The view is now as high as the ten rows together, so there is nothing to scroll, and even an
    // immediate focus must not shift the content.
    m_view->Get<Rectangle>()->SetSize({400, 600});
    RunFrames(60);
    const glm::vec3 place = m_view->content->Owner().LocalPosition();
    focus.SetSelectedItem(Scenes::FindObject("r9"), true);
    RunFrames(2);
    EXPECT_EQ(m_view->content->Owner().LocalPosition(), place);
}

TEST_F(ScrollHelpers, TheFocusStaysOnItsItemWhileTheListChangesItsSize) {
    ShowRows("<UIScrollRectFocus m_vertical='true' m_mode='CentreSelected'/>");
    auto& focus = *m_view->Get<UIScrollRectFocus>();
    focus.SetSelectedItem(Scenes::FindObject("r6"), false);
    // Without row 9 the list is 540 high and can scroll by 240; with it, by 300. The same distance
    // of 240 is therefore position 0 in one case and 0.2 in the other, and this change must not be
    // taken for scrolling by the player.
    for (const bool isActive : {false, true}) {
        RunFrames(3);
        Scenes::FindObject("r9")->SetActive(isActive);
    }
    RunFrames(200);
    EXPECT_NEAR(300 * (1 - m_view->Position().y), 240, 0.1f);
    EXPECT_FALSE(focus.IsScrolledAway());
}

TEST_F(ScrollHelpers, TheFocusCanBeSetBeforeItsViewIsFirstShown) {
    Show("<group name='page' rect='center 0 0 400 300' active='false'><scroll name='view' rect='fill'>"
         "<UIScrollRectFocus m_vertical='true'/><column rect='top 0 0 * 0 0.5 1'>"
         "<group rect='top 0 0 * 400'/><group name='last' rect='top 0 0 * 60'/></column></scroll></group>");
    auto& view = *Scenes::FindObject("view")->Get<ScrollView>();
    // The page is still inactive, so the focus has to keep the request until the view is shown.
    // The content is 460 high, and its last item lies at the very bottom.
    view.Get<UIScrollRectFocus>()->SetSelectedItem(Scenes::FindObject("last"), true);
    Scenes::FindObject("page")->SetActive(true);
    RunFrames(2);
    EXPECT_NEAR(view.Position().y, 0, 0.001f);
}

// Counts the calls that the refresh helper makes through its m_onRefresh text.
class RefreshCounter : public Component {
    REFLECTED
public:
    void Note() { ++m_refreshes; }
    int m_refreshes = 0;
};
// Makes Note known by name, so that 'view.Note()' in the scene can call it.
DESCRIBE(RefreshCounter, Component, Note)

TEST_F(ScrollHelpers, APullRefreshesOnlyIfItIsHeldFarEnough) {
    ShowRows("<RefreshCounter/><PullDownRefresh m_onRefresh='view.Note()'/>");
    const auto& pull = *m_view->Get<PullDownRefresh>();
    int& refreshes = m_view->Get<RefreshCounter>()->m_refreshes;
    // Pulls the list down, holds it for some frames, lets go, and returns the number of refreshes.
    // The count goes back to zero for the next pull.
    const auto pullFor = [&](float distance, int frames) {
        Press("t2");
        // Moves are measured from the point of the press, so the second one completes the distance
        // and does not add to the first.
        Move({0, -distance / 2});
        Move({0, -distance});
        RunFrames(frames);
        // Read while the finger is still down: the flag is set during the short pull of 100 and
        // not during those of 300.
        EXPECT_EQ(pull.StartedScrolledForRefresh, distance < 200);
        Lift();
        // Gives the list a second to spring back, so that the next pull starts from rest.
        RunFrames(60);
        return std::exchange(refreshes, 0);
    };
    EXPECT_EQ(pullFor(300, 15), 1);
    // The same distance as before but held for 6 frames instead of 15, which is too short.
    EXPECT_EQ(pullFor(300, 6), 0);
    EXPECT_EQ(pullFor(100, 15), 0);
    EXPECT_NEAR(pull.ProgressScrolledForRefresh, 0, 0.01f);
}

TEST_F(ScrollHelpers, TheCreditsStartAgainOnceTheirEndHasLeftTheScreen) {
    Show("<group name='credits' rect='center 0 0 600 400'><CreditsScroller m_scrollSpeed='2'/>"
         "<text name='End' rect='bottom 0 0 100 40' text='End'/></group>");
    Object& roll = *Scenes::FindObject("credits");
    auto& scroller = *roll.Get<CreditsScroller>();
    const float start = roll.Position().y;
    RunFrames(10);
    // The credits do not move until their screen is activated.
    EXPECT_EQ(roll.Position().y, start);
    scroller.OnScreenActivated();
    RunFrames(60);
    EXPECT_NEAR(roll.Position().y, start + 2, 0.1f);
    const float end = Scenes::FindObject("End")->Position().y;
    // The time until the last text reaches a height of 8 at 2 units a second, in frames of a
    // sixtieth, and two more to be sure. From a height of -2 this would be 10 / 2 * 60 + 2 = 302
    // frames.
    RunFrames(static_cast<int>((8 - end) / 2 * 60) + 2);
    EXPECT_LT(roll.Position().y, start + 0.5f);
    scroller.OnScreenDeactivated();
    RunFrames(10);
    // Deactivating the screen puts the roll back to its start and stops it there.
    EXPECT_EQ(roll.Position().y, start);
}

TEST_F(ScrollHelpers, CreditsInAScrollViewRestAtTheirEndAndCanBeScrolled) {
    Show("<scroll name='view' rect='center 0 0 600 400'><column name='credits' rect='top 0 0 * 0'>"
         "<CreditsScroller m_scrollSpeed='2'/><image name='first' rect='top 0 0 * 600'/>"
         "<image name='End' rect='top 0 0 * 200'/></column></scroll>");
    RunFrames(30);
    const auto& view = *Scenes::FindObject("view")->Get<ScrollView>();
    const auto position = [&] { return view.Position().y; };
    const auto rollToEnd = [&] {
        // The limit of 300 frames ends the loop if the credits stand still, and the check after it
        // then fails.
        for (int frame = 0; position() > 0.01f && frame < 300; ++frame) RunFrames(1);
        EXPECT_NEAR(position(), 0, 0.01f);
    };
    Scenes::FindObject("credits")->Get<CreditsScroller>()->OnScreenActivated();
    RunFrames(30);
    EXPECT_LT(position(), 0.95f);
    Press("view");
    Move({0, -100});
    // While the finger holds the content, the credits must not roll on by themselves.
    const float held = position();
    RunFrames(60);
    EXPECT_EQ(position(), held);
    Lift();
    rollToEnd();
    // They rest at the end for at least a second before they start again.
    RunFrames(60);
    EXPECT_NEAR(position(), 0, 0.01f);
    int frames = 0;
    while (position() < 0.9f && frames < 600) RunFrames(1), ++frames;
    EXPECT_LT(frames, 600) << "they start again";
    rollToEnd();
}

TEST_F(ScrollHelpers, TheNumberPickerFollowsTheFingerWithinItsLimits) {
    // Created before the picker, whose touches are followed with its help.
    Object::Make("input").Add<InputController>();
    Show(
        "<button name='picker' class='ExtendedButton' rect='center 0 0 200 200' sprite='interface/pill'>"
        "<ScrollList m_inactive='chosen' m_scroller='rows' m_buttons='low, middle, high'/>"
        "<text name='chosen' takesTouches='false'/><group name='rows'><text name='low' takesTouches='false'/>"
        "<text name='middle' takesTouches='false'/><text name='high' "
        "takesTouches='false'/></group></button>");
    auto& picker = *Scenes::FindObject("picker")->Get<ScrollList>();
    // The labels show the value below, the chosen value and the value above. One beyond the limits
    // is not shown.
    const auto texts = [] {
        std::string all;
        for (const std::string& text : VisibleTexts()) all += text + "|";
        return all;
    };
    EXPECT_EQ(texts(), "--|");
    picker.SetDataLimits(1, 10);
    // Limits alone do not choose a value; the dashes stay until the first touch.
    EXPECT_EQ(texts(), "--|");
    Press("picker");
    RunFrames(1);
    EXPECT_EQ(texts(), "1|2|") << "there is no 0";
    Move({0, 99});
    // 99 units are four steps up from 1. The 41 units further down make two steps, from 1 to 3.
    EXPECT_EQ(picker.CurrentValue(), 5);
    EXPECT_EQ(texts(), "4|5|6|");
    Move({0, 900});
    EXPECT_EQ(texts(), "9|10|");
    // Back at the point of the press the value is 1 again, so it follows the finger's offset and
    // does not add up the moves, even after the limit of 10 was reached.
    Move({0, 0});
    EXPECT_EQ(texts(), "1|2|");
    Move({0, 41});
    Lift();
    RunFrames(2);
    // After the finger has lifted, the neighbours disappear and the chosen value remains.
    EXPECT_EQ(texts(), "3|");
    EXPECT_TRUE(picker.ValueSet() && !picker.IsClicked());
    picker.SetDataLimits(5, 6);
    // The chosen 3 lies below the new limits and is raised to the nearest value within them.
    EXPECT_EQ(texts(), "5|");
}

} // namespace
