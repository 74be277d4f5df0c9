/*
 * Checks how pages fade in and out and how the bloom covers the change between them. The tests
 * advance frames by hand and read the canvas group's alpha, or ask whether a page is still open,
 * so durations are measured in frames.
 */
#include "platform/interface/CanvasGroup.h"
#include "tests/ui/PageTest.h"
#include "ui/transitions/MenuBloomTransition.h"

namespace {

using namespace Zephrun;

class Transitions : public PageTest {};

TEST_F(Transitions, AFadeInTakesItsDurationAndCompletesOneFrameLater) {
    // At 60 frames per second, 0.5 s takes 30 frames, and a duration of 0 still takes one.
    const std::pair<const char*, int> cases[] = {
        {"", 12}, {"m_showDuration='0.5'", 30}, {"m_showDuration='0'", 1}};
    for (const auto& [duration, frames] : cases) {
        WriteScene("s_dialog_tickets", "<page kind='Dialog' id='tickets' " + std::string(duration) + "/>");
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets);
        RunFrames(1);
        const auto& page = *DialogSystem::Instance()->CurrentPage();
        EXPECT_EQ(page.PageCanvasGroup()->alpha, 0);
        int count = 0;
        // Counts until the page is opaque. At that moment it must not report itself as showing
        // yet; that takes the one further frame run below.
        for (; page.PageCanvasGroup()->alpha < 1; ++count) RunFrames(1);
        EXPECT_NEAR(count, frames, 1) << duration;
        EXPECT_FALSE(page.IsShowing()) << duration;
        RunFrames(1);
        EXPECT_TRUE(page.IsShowing()) << duration;
        // The next case writes and opens the same page, so this one has to be gone first.
        DialogSystem::Instance()->CloseCurrentPage();
        Settle();
    }
}

TEST_F(Transitions, AFadeOfZeroDurationEndsEvenIfNoTimePasses) {
    WritePage(Dialog::tickets, "m_showDuration='0' m_hideDuration='0'");
    m_dialogs.ShowPage(Dialog::tickets);
    m_dialogs.CloseCurrentPage();
    // The frames last no time, so a fade that waited for time to pass would stay open here.
    RunFrames(5, 0);
    EXPECT_TRUE(m_dialogs.Empty());
}

TEST_F(Transitions, AFadeSurvivesTheDestructionOfItsPage) {
    WritePage(Overlay::info);
    m_overlays.ShowPage(Overlay::info);
    RunFrames(3);
    Scenes::Unload("s_overlay_info");
    Settle();
    EXPECT_FALSE(m_overlays.AnyOpen());
}

TEST_F(Transitions, TheBloomHoldsUntilAPageIsShown) {
    Object& object = Object::Make("bloom");
    const auto& group = object.Add<CanvasGroup>();
    auto& bloom = object.Add<MenuBloomTransition>();
    bloom.StartTransition(0.25f, true);
    // Four times the duration of 0.25 s, so alpha is still 1 below because the bloom waits for a
    // page and not because it is unfinished.
    RunFrames(60);
    bloom.StartTransition(1, false); // ignored while a flash is running
    EXPECT_EQ(group.alpha, 1);
    WriteScene("s_dialog_tickets", "<page kind='Dialog' id='tickets'/>");
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets);
    RunFrames(20);
    EXPECT_EQ(group.alpha, 0);
}

} // namespace
