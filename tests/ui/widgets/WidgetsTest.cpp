/*
 * Checks the small interface widgets one by one. A test shows a piece of markup, looks its widget
 * up by type, runs frames and then reads positions, alphas, colours or visible texts. Events are
 * checked by counting: CountRaisesOf connects them to the fixture's one counter, which the tests
 * compare after each stretch of time.
 */
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "ui/effects/Gradient.h"
#include "ui/widgets/AnimatableEvent.h"
#include "ui/widgets/CanvasGroupFader.h"
#include "ui/widgets/CoverScreen.h"
#include "ui/widgets/DelayedVessaEvent.h"
#include "ui/widgets/ExtendedButton.h"
#include "ui/widgets/IdleMotion.h"
#include "ui/widgets/SetCanvasBounds.h"
#include "ui/widgets/TeamColouriser.h"

namespace Zephrun {
namespace {

class Widgets : public InterfaceTest {
protected:
    // Tests resize the window, so the size that m_screen stored when the fixture was made is put
    // back.
    ~Widgets() override { Screen::Set(m_screen); }

    template <class T>
    static T& Find() {
        // Includes inactive objects, so a widget can be found after it was hidden. The result is
        // dereferenced unchecked: the markup must contain a T.
        return *Scenes::FindFirst<T>(Object::Include::Inactive);
    }
    // Counts 60 frames to a second and rounds to whole frames, so 0.4 s is 24 frames.
    void RunFor(double seconds) { RunFrames(static_cast<int>(std::lround(seconds * 60))); }
    void Count() { ++m_raised; }
    void CountRaisesOf(EventList& event) { event.Add(this, &Widgets::Count); }

    const glm::ivec2 m_screen = Screen::Size();
    int m_raised = 0;
};

TEST_F(Widgets, AnIllustrationCoversVeryTallAndVeryWideWindows) {
    Show("<group><CoverScreen m_covers='1800 1600'/></group>");
    // The layout is at least 720 by 1280 units. 360 by 1600 pixels are 720 by 3200 units, and 3200
    // / 1600 = 2; 3200 by 640 pixels are 6400 by 1280 units, and 6400 / 1800 is the larger ratio.
    // The first window needs no enlargement, and the scale does not drop below 1.
    for (const auto& [size, scale] :
         {std::pair(glm::ivec2(720, 1280), 1.0f), {{360, 1600}, 2}, {{3200, 640}, 6400 / 1800.0f}}) {
        Screen::Set(size);
        RunFrames(2);
        EXPECT_FLOAT_EQ(Find<CoverScreen>().Owner().LocalScale().x, scale) << size.x;
    }
}

TEST_F(Widgets, ADriftingCloudWrapsAroundOutsideOfTheWindow) {
    Screen::Set({3200, 640}); // 6400 units wide
    Show("<image rect='center 0 0 200 100'><IdleMotion m_drift='3000' m_wrap='1200'/></image>");
    const auto place = [] { return Find<IdleMotion>().Get<Rectangle>()->AnchoredPosition().x; };
    int wraps = 0;
    float last = place();
    for (int i = 0; i < 300; ++i) {
        RunFrames(1);
        // The cloud drifts to the right, so its position decreases only when it wraps. Measured
        // from the centre, the window's edges are at -3200 and 3200, far outside of the m_wrap of
        // 1200, and both ends of the jump must lie beyond them.
        if (place() < last) {
            ++wraps;
            EXPECT_GT(last, 3200);
            EXPECT_LT(place(), -3200);
        }
        last = place();
    }
    EXPECT_GT(wraps, 0);
}

TEST_F(Widgets, OverlappingDelayedTriggersEachFireInRealTime) {
    Show("<group><DelayedVessaEvent m_delayTime='1'/></group>");
    auto& delayed = Find<DelayedVessaEvent>();
    CountRaisesOf(delayed.m_event);
    // Stops scaled time, so the delays below can only elapse in real time.
    Time::SetScale(0);
    delayed.Trigger();
    RunFor(0.5);
    delayed.Trigger();
    RunFor(0.4);
    EXPECT_EQ(m_raised, 0);
    // The triggers at 0 and 0.5 s are due at 1 and 1.5 s. The counter is read at 0.9, 1.1 and 1.6
    // s, so each has its own delay and the second does not restart the first.
    RunFor(0.2);
    EXPECT_EQ(m_raised, 1);
    RunFor(0.5);
    EXPECT_EQ(m_raised, 2);
}

TEST_F(Widgets, ABlockingDelayedEventFiresOnceAndRecoversFromBeingDeactivated) {
    Show("<group><DelayedVessaEvent m_delayTime='1' m_blockMultipleTriggers='true'/></group>");
    auto& delayed = Find<DelayedVessaEvent>();
    CountRaisesOf(delayed.m_event);
    delayed.Trigger();
    // Swallowed, because the first trigger is still waiting.
    delayed.Trigger();
    RunFor(1.1);
    EXPECT_EQ(m_raised, 1);

    delayed.Trigger();
    // Deactivating drops the waiting trigger, so the count stays at 1. It must also lift the
    // block, or the trigger after it would be swallowed as well.
    delayed.Owner().SetActive(false);
    delayed.Owner().SetActive(true);
    RunFor(1.1);
    EXPECT_EQ(m_raised, 1);
    delayed.Trigger();
    RunFor(1.1);
    EXPECT_EQ(m_raised, 2);
}

TEST_F(Widgets, AFaderWaitsFadesAndCompletesOnceEvenIfDisabled) {
    Show("<group><CanvasGroupFader target='this' delay='0.5' fadeSpeed='1' targetValue='0.2'/></group>");
    auto& fader = Find<CanvasGroupFader>();
    const float& alpha = fader.target->alpha;
    CountRaisesOf(fader.OnFadeComplete);
    RunFor(0.4);
    EXPECT_EQ(alpha, 1);
    fader.Trigger_Fade(); // ignored, because a fade is running
    RunFor(0.6);
    // After 0.5 s of delay, half of the one-second fade from 1 to 0.2 has passed: 1 - 0.8 / 2 =
    // 0.6.
    EXPECT_NEAR(alpha, 0.6f, 0.03f);

    // Disabling in the middle of a fade freezes alpha where it is, but still reports completion,
    // so listeners are not left waiting.
    fader.SetEnabled(false);
    RunFor(1);
    EXPECT_NEAR(alpha, 0.6f, 0.03f);
    EXPECT_EQ(m_raised, 1);

    // Enabling starts over, delay included: 0.5 s and 1 s fit into 1.6 s. Disabling after the end
    // must not report completion a second time.
    fader.SetEnabled(true);
    RunFor(1.6);
    EXPECT_EQ(alpha, 0.2f);
    fader.SetEnabled(false);
    EXPECT_EQ(m_raised, 2);
}

TEST_F(Widgets, ANamedEventRaisesEveryEntryWithExactlyThatName) {
    Show(R"xml(<text text='a' name='a'><ToggleSceneObject/></text>
               <text text='b' name='b' active='false'><ToggleSceneObject/></text>
               <text text='c' name='c'><ToggleSceneObject/></text>
               <group><AnimatableEvent><m_namedEvents>
                 <item m_eventName='flip' m_event='a.Toggle()'/> <item m_eventName='Flip' m_event='c.Toggle()'/>
                 <item m_eventName='flip' m_event='b.Toggle()'/> <item m_event='c.Toggle()'/>
               </m_namedEvents></AnimatableEvent></group>)xml");
    for (const char* name : {"", "flip"}) {
        Find<AnimatableEvent>().TriggerEvent(name);
        // Only the entry spelt "Flip" and the one without a name toggle c, so it must stay visible
        // after both calls.
        EXPECT_TRUE(IsVisible("c")) << name;
    }
    // Both "flip" entries have run, not just the first: a is hidden and b has appeared.
    EXPECT_EQ(VisibleTexts(), (std::vector<std::string>{"b", "c"}));
}

TEST_F(Widgets, AnExtendedButtonReportsTheTouchBeforeTheClick) {
    Show("<button name='more' class='ExtendedButton' rect='center 0 0 200 200'/>");
    CountRaisesOf(Find<ExtendedButton>().m_pointerDown);
    CountRaisesOf(Find<ExtendedButton>().onClick);
    // Both events feed one counter, so a count of 1 before lifting shows that the touch was
    // reported without the click.
    Press("more");
    EXPECT_EQ(m_raised, 1);
    Lift();
    EXPECT_EQ(m_raised, 2);
}

TEST_F(Widgets, ANumberWatcherReportsWhichWayItsNumberChanged) {
    Show(R"xml(<text name='up' text='up' active='false'/> <text name='down' text='down' active='false'/>
               <group><NumberWatcher m_numberInput='this.alpha'
                                     m_onIncrease='up.SetActive(true)' m_onDecrease='down.SetActive(true)'/></group>)xml");
    // The first value is only the starting point. The fall to 0.9 shows "down", the repeated 0.9
    // reports nothing, and the rise to 0.95 adds "up", as shown texts stay visible.
    for (const auto& [alpha, shown] : {std::pair(1.0f, 0u), {0.9f, 1u}, {0.9f, 1u}, {0.95f, 2u}}) {
        Find<CanvasGroup>().alpha = alpha;
        RunFrames(1);
        EXPECT_EQ(VisibleTexts().size(), shown) << alpha;
        EXPECT_EQ(IsVisible("down"), shown > 0) << alpha;
    }
}

TEST_F(Widgets, TeamColoursFallBackForCharactersWithoutAnEntry) {
    using enum CharacterDefines::Type;
    Show(R"(<image><Gradient/>
              <TeamColouriserGradient StartColours='white, blue, orange' EndColours='white, sky'/></image>)");
    auto& image = Find<Image>();
    TeamColouriser::Colourise(image, Pella);
    EXPECT_EQ(image.color, Color::Rgb(0xDD66A1));
    TeamColouriser::Colourise(image, Umbrik);
    EXPECT_EQ(image.color, Color::Rgb(0x002876));

    // Velko is coloured first, so that the gradient already holds a pair of colours when the
    // incomplete entry is tried.
    Find<TeamColouriserGradient>().Colourise(Velko);
    Find<TeamColouriserGradient>().Colourise(Fenlo); // has no end colour
    EXPECT_EQ(Find<Gradient>().StartColour(), Color::Rgb(0x2F6FD6));
    EXPECT_EQ(Find<Gradient>().EndColour(), Color::Rgb(0x2A7FC1));
}

TEST_F(Widgets, TheSafeAreaAvoidsTheNotchAndWhatAHandlerReserves) {
    Screen::Set({1080, 2340}); // 1.5 pixels per unit
    // Casting const away lets the test pretend that there is a notch. Its 90 pixels are 60 units
    // here.
    auto& notch = const_cast<ZNPhoneNotchInfo&>(MarovoSDKUtil::Instance().ZNPhoneNotchInfo());
    notch.Enable = notch.Is_Notch_Screen = true;
    notch.Notch_Height = 90;
    const auto banner = std::make_shared<SetCanvasBounds::ICanvasBoundsHandler>();
    SetCanvasBounds::SetCanvasBoundHandler(banner);
    Show("<group rect='fill'><SetCanvasBounds/></group>");
    RunFrames(1);
    auto& bounds = Find<SetCanvasBounds>();
    const auto expectOffsets = [&](float top, float bottom) {
        EXPECT_NEAR(bounds.GetSafeAreaOffsets().top, top, 0.01f);
        EXPECT_NEAR(bounds.GetSafeAreaOffsets().bottom, bottom, 0.01f);
        // The window is 2340 / 1.5 = 1560 units high. The area between the offsets is centred
        // within itself, so offsets of 60 and 100 leave 1400 units, moved by (100 - 60) / 2 = 20.
        EXPECT_NEAR(bounds.Get<Rectangle>()->Size().y, 1560 - top - bottom, 0.01f);
        EXPECT_NEAR(bounds.Owner().LocalPosition().y, (bottom - top) / 2, 0.01f);
    };
    expectOffsets(60, 0);
    banner->OnCanvasBoundsChanged.Raise(
        SetCanvasBounds::CanvasBoundsChangedEventArgs{{.top = 30, .bottom = 150}});
    // The handler's 30 and 150 pixels are 20 and 100 units. At the top the notch's 60 wins over
    // the 20; the two are not added up.
    expectOffsets(60, 100);
    banner->OnRestoreInitialCanvasBounds.Raise();
    // Gives back what the handler reserved, but the notch still counts.
    expectOffsets(60, 0);
}

} // namespace
} // namespace Zephrun
