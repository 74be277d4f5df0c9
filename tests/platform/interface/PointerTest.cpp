/*
 * Checks how touches are turned into pointer events: which element is hit, how events rise to a
 * parent, when a click is cancelled and when a button is too new to be tapped. Recorders in the
 * markup collect the events as words, and buttons write to them through onClick. Since Seen
 * empties the record it returns, each expectation covers what happened since the last one. The
 * frame counts matter in the later tests, as an element must have been visible for a while before
 * it takes a tap.
 */
#include "platform/interface/Button.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Image.h"
#include "platform/interface/PointerDispatcher.h"
#include "platform/window/Screen.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

// Records the pointer events that it receives.
class PointerRecorder : public Component {
    REFLECTED
public:
    void OnPointerDown(const PointerEvent&) { m_seen += "down "; }
    void OnPointerUp(const PointerEvent&) { m_seen += "up "; }
    void OnPointerClick(const PointerEvent&) { m_seen += "click "; }
    void OnPointerExit(const PointerEvent&) { m_seen += "exit "; }
    void OnPointerEnter(const PointerEvent&) { m_seen += "enter "; }
    // Called by name from the markup, as in back.Note(ok), so that clicks on a button appear among
    // the other events.
    void Note(const std::string& what) { m_seen += what + " "; }
    std::string m_seen;
};
DESCRIBE(PointerRecorder, Component, OnPointerDown, OnPointerUp, OnPointerClick, OnPointerExit,
         OnPointerEnter, Note)

class Dragged : public Component {
    REFLECTED
public:
    void OnBeginDrag(const PointerEvent&) { m_seen += "begin "; }
    // The steps are added up, so the sum must equal the whole way of the finger.
    void OnDrag(const PointerEvent& event) { m_movement += event.Movement; }
    void OnEndDrag(const PointerEvent&) { m_seen += "end "; }
    std::string m_seen;
    glm::vec2 m_movement{0};
};
DESCRIBE(Dragged, Component, OnBeginDrag, OnDrag, OnEndDrag)

class PointerTest : public InterfaceTest {
protected:
    template <class T>
    static T& Find(std::string_view name) {
        return *Scenes::FindObject(name)->Get<T>();
    }
    static std::string Seen(std::string_view name) {
        return std::exchange(Find<PointerRecorder>(name).m_seen, {});
    }
};

TEST_F(PointerTest, ATouchHitsTheTopmostGraphicAndBubblesUp) {
    Show(R"xml(<image name="back"><PointerRecorder/></image>
            <image name="panel" rect="center 0 0 200 200"><PointerRecorder/>
              <text name="label" rect="center 0 0 50 50" text="x"/>
            </image>)xml");
    Tap("label");
    // The label has no handler, so the events rise to its parent. The image behind is not a parent
    // and gets nothing.
    EXPECT_EQ(Seen("panel"), "down up click ");
    EXPECT_EQ(Seen("back"), "");
    Find<Text>("label").takesTouches = false;
    Find<Image>("panel").takesTouches = false;
    Tap("label");
    EXPECT_EQ(Seen("back"), "down up click ");
}

TEST_F(PointerTest, TheEdgeBelowAButtonTakesTapsToo) {
    Show(R"xml(<image name="back"><PointerRecorder/></image>
            <button name="ok" rect="center 0 0 200 92" sprite="interface/button_gold" onClick="back.Note(ok)"/>)xml");
    RunFrames(60); // until the player can have seen it
    const auto tapBelow = [&](float distance) {
        // Half of the height 92 is 46, so the distance is counted from the lower edge and then
        // turned from canvas units into pixels.
        TapAt(glm::vec2(Screen::Size()) / 2.0f - glm::vec2(0, 46 + distance) * Canvas::PixelsPerUnit());
        return Seen("back");
    };
    EXPECT_EQ(tapBelow(11), "ok ");
    // At 11 units the button is still hit and at 13 the touch goes to the image behind, so the
    // edge ends between them.
    EXPECT_EQ(tapBelow(13), "down up click ");
}

TEST_F(PointerTest, ANonInteractableButtonStillBlocksTheTouch) {
    Show(R"xml(<image name="back"><PointerRecorder/></image>
            <group name="group">
              <button name="ok" rect="center 0 0 99 99" onClick="back.Note(ok)"/>
            </group>)xml");
    Tap("ok");
    EXPECT_EQ(Seen("back"), "ok ");
    Find<CanvasGroup>("group").interactable = false;
    Tap("ok");
    Find<CanvasGroup>("group").interactable = true;
    Find<Button>("ok").interactable = false;
    Tap("ok");
    // Covers both taps above, one blocked by the group and one by the button itself. Neither may
    // fall through to the image behind.
    EXPECT_EQ(Seen("back"), "");
}

TEST_F(PointerTest, ADragCancelsTheClick) {
    Show(R"xml(<image name="list"><Dragged/>
              <image name="row" rect="center 0 0 600 600"><PointerRecorder/></image>
            </image>)xml");
    // A finger is never quite still, so 6 units still count as a tap. The next drag is 50 units
    // long and loses its click.
    Drag("row", {6, 0});
    EXPECT_EQ(Seen("row"), "down up click ");
    Drag("row", {30, 40});
    EXPECT_EQ(Seen("row"), "down up ");
    EXPECT_EQ(Find<Dragged>("list").m_seen, "begin end ");
    // The movement before the drag was recognised is included, so the list does not lag behind the
    // finger.
    EXPECT_EQ(Find<Dragged>("list").m_movement, glm::vec2(30, 40));
}

TEST_F(PointerTest, AFingerThatLeavesAnElementDoesNotClickIt) {
    Show(R"xml(<image name="small" rect="center 0 0 60 60"><PointerRecorder/></image>)xml");
    Drag("small", {100, 0});
    EXPECT_EQ(Seen("small"), "down exit up ");
    Press("small");
    Move({100, 0});
    // The offsets count from where the finger was pressed, so this brings it back to the element,
    // and the click counts again.
    Move({0, 0});
    Lift();
    EXPECT_EQ(Seen("small"), "down exit enter up click ");
}

// The second of two quick taps was meant for what the first one has replaced.
TEST_F(PointerTest, WhatHasJustAppearedTakesNoTap) {
    // The button pay lies exactly where open was, so a second quick tap at the same place would
    // hit it.
    Show(R"xml(<image name="log"><PointerRecorder/></image>
            <button name="open" rect="center 0 0 99 99" onClick="log.Note(open); panel.SetActive(true)"/>
            <image name="panel" rect="center 0 0 300 300" active="false">
              <button name="pay" rect="center 0 0 99 99" onClick="log.Note(pay); panel.SetActive(false)"/>
            </image>
            <button name="late" rect="topLeft 0 0 99 99" onClick="log.Note(late)"/>)xml");
    const glm::vec2 center = glm::vec2(Screen::Size()) / 2.0f;
    const auto tapAfter = [&](int frames) {
        RunFrames(frames);
        TapAt(center);
        return Seen("log");
    };
    Tap("open");
    EXPECT_EQ(Seen("log"), "open ");
    // The tap hits pay after 15 frames, which is too early. It is not passed on to the button
    // below, and after 15 more frames the same tap works.
    EXPECT_EQ(tapAfter(15), "") << "covered";
    EXPECT_EQ(tapAfter(15), "pay ");
    EXPECT_EQ(tapAfter(15), "") << "uncovered";
    Press("open");
    // The finger is lifted on the device directly, so that exactly one frame lies between the
    // click and the next press.
    Input::Device().Lift(0);
    RunFrames(1);
    Input::Device().Press(0, center);
    // A single frame of one second must not count as a second in which the player could see the
    // panel.
    RunFrames(1, 1.0);
    Lift();
    EXPECT_EQ(Seen("log"), "open ") << "the panel's first picture took a second";
    // The button has been visible all along, but at another place, so it has to wait again after
    // the move.
    Find<Rectangle>("late").Owner().SetPosition(Scenes::FindObject("panel")->Position());
    Scenes::FindObject("panel")->SetActive(false);
    EXPECT_EQ(tapAfter(15), "") << "moved under the finger";
    EXPECT_EQ(tapAfter(15), "late ");
    EXPECT_EQ(tapAfter(1), "late ") << "a button that stays takes quick taps";
}

// A page hides its buy button for 0.12 s after each purchase, so that a double tap buys only once.
TEST_F(PointerTest, WhatReturnsAfterAMomentTakesNoTapAtAnyFrameRate) {
    Show(R"xml(<button name="buy" rect="center 0 0 99 99"/>)xml");
    const glm::vec2 center = glm::vec2(Screen::Size()) / 2.0f;
    Object& button = *Scenes::FindObject("buy");
    for (const double frame : {1.0 / 60, 1.0 / 40, 1.0 / 30, 1.0 / 20, 1.0 / 12}) {
        for (int phase = 0; phase < 12; ++phase) {
            // About 0.6 s are enough for the button to take taps again. The extra 0 to 11 frames
            // shift the moment of hiding, so that the result cannot depend on which frame it falls
            // on.
            RunFrames(static_cast<int>(0.6 / frame) + phase, frame);
            EXPECT_TRUE(PointerDispatcher::TakesTapAt(center)) << frame;
            button.SetActive(false);
            // At 60 frames per second the button is hidden for 7 frames, but at 12 for a single
            // one. Even so short an absence must be noticed.
            RunFrames(std::max(static_cast<int>(0.12 / frame), 1), frame);
            button.SetActive(true);
            RunFrames(1, frame);
            EXPECT_FALSE(PointerDispatcher::TakesTapAt(center)) << frame << " " << phase;
        }
    }
}

TEST_F(PointerTest, AnElementCanBeDestroyedWhileItIsHeld) {
    Show(R"xml(<image name="back"><PointerRecorder/></image><button name="ok" rect="center 0 0 99 99"/>)xml");
    Press("ok");
    // The press still refers to the button, so the lift must cope with its end and must not go to
    // the image behind instead.
    Object::DestroyNow(Scenes::FindObject("ok"));
    Lift();
    EXPECT_EQ(Seen("back"), "");
}

} // namespace
