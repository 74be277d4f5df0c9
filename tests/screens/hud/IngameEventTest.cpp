/*
 * Tests how long IngameEvent keeps an event's panel on screen, on a page with one panel that takes
 * 0.2 s to arrive and 1 s to leave. The constructor shows the page and runs it for 0.5 s, so each
 * test starts with the panel in place.
 */
#include "screens/hud/IngameEvent.h"

#include "tests/ui/PageTest.h"

namespace {

using namespace Zephrun;

class EventPanel : public PageTest {
protected:
    EventPanel() {
        WritePage(Overlay::ingame_event, "m_onShow='page.ShowEvents()' m_onHide='page.HideEvents()'",
                  "<IngameEvent><m_singleEvent m_event='panel' m_startAnim='arrive' m_leaveAnim='leave'/>"
                  "</IngameEvent><group name='content'><group name='panel' active='false'><Animator/>"
                  "<clip name='arrive'><keys of='this.position' x='0 -100, 0.2 0'/></clip>"
                  "<clip name='leave'><keys of='this.position' x='0 0, 1 100'/></clip></group></group>");
        m_overlays.ShowPage(Overlay::ingame_event);
        RunFrames(10, 0.05);
    }
    static Object& Panel() { return *Scenes::FindFirst<IngameEvent>()->Owner().FindDescendant("panel"); }
};

TEST_F(EventPanel, StaysForThreeSecondsAndLeavesWithItsClip) {
    EXPECT_TRUE(Panel().IsActive());
    RunFrames(65, 0.05); // it is leaving
    EXPECT_TRUE(Panel().IsActive());
    RunFrames(20, 0.05);
    EXPECT_FALSE(Panel().IsActive());
}

TEST_F(EventPanel, StaysAsLongInARunThatStartsSoonAfterwards) {
    auto& events = *Scenes::FindFirst<IngameEvent>();
    RunFrames(40, 0.05);
    events.HideEvents();
    EXPECT_FALSE(Panel().IsActive());
    events.ShowEvents();
    // These 2.5 s end 5 s after the first showing. A stay still counted from then would be over,
    // clip included, while the new one has not reached its 3 s.
    RunFrames(50, 0.05);
    EXPECT_TRUE(Panel().IsActive());
}

} // namespace
