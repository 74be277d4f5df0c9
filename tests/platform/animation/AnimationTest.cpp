/*
 * Plays clips and state graphs in a bare engine and checks which values and calls reach a puppet
 * object. Load writes the given XML to a scene file and loads that, so parsing, binding and
 * playback are tested together. A ClipPlayer plays clips by name; an Animator adds states,
 * triggers and transitions, taken from a graph file or, without one, from the clip names. A newly
 * started clip shows its time 0 in its first frame, however long that frame is, and moves on from
 * the second. Many expected numbers depend on this.
 */
#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/animation/StateBehaviour.h"
#include "platform/data/Resources.h"
#include "platform/drawing/Color.h"
#include "platform/interface/Canvas.h"
#include "platform/maths/Rotations.h"
#include "tests/AllocationCount.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace platform;

// The target of the clips. It has members of several types to animate, and Say writes down the
// timed calls so that tests can compare their order.
class Puppet : public Component {
    REFLECTED
public:
    void Say(const std::string& word) { m_said += word + " "; }
    // Called from a clip to replace that clip while its calls are being fired.
    void Next() { Owner().Get<ClipPlayer>()->Play("other"); }
    // Empties the record, so each check sees only the words since the previous one.
    std::string Said() { return std::exchange(m_said, {}); }

    float m_power = 1;
    Color m_color;
    std::string m_text;

private:
    std::string m_said;
};
// The XML finds members by the names listed here. A name that is not listed, such as "m_powr", is
// an error in the scene.
DESCRIBE(Puppet, Component, Say, Next, m_power, m_color, m_text)

class Doorbell : public Component {
    REFLECTED
public:
    EventList m_onRing;
};
DESCRIBE(Doorbell, Component, m_onRing)

class StateRecorder : public StateBehaviour {
    REFLECTED
protected:
    void OnStateEnter() override { Owner().Get<Puppet>()->Say("in"); }
    void OnStateExit() override { Owner().Get<Puppet>()->Say("out"); }
};
DESCRIBE(StateRecorder, StateBehaviour)

class RedirectOnExit : public StateBehaviour {
    REFLECTED
protected:
    // Starts "c" while the animator is still on its way from "a" to another state.
    void OnStateExit() override { Get<Animator>()->Play("c"); }
};
DESCRIBE(RedirectOnExit, StateBehaviour)

class Animations : public EngineTest {
protected:
    Animations() { m_engine.AddModule<Animation>(); }
    // Resources is reached through static functions, so the folder added by Load would otherwise
    // outlast the test.
    ~Animations() override { Resources::Reset(); }

    // Loads a scene with one object, "puppet", that has a Puppet and the given content.
    Object& Load(const std::string& content) {
        std::filesystem::create_directories(m_folder / "scenes");
        std::ofstream(m_folder / "scenes/test.xml")
            << "<object name='puppet'><Puppet/>" << content << "</object>";
        Resources::Reset();
        Resources::AddFolder(m_folder.Path());
        Scenes::Load("test");
        // Lets the scene start without any time passing.
        RunFrames(1, 0);
        Object* puppet = Scenes::FindObject("puppet");
        // A rejected scene has no puppet. The empty object gives tests that only look at the
        // errors something to refer to.
        return puppet ? *puppet : Object::Make("nothing");
    }

    TestFolder m_folder;
};

TEST_F(Animations, AnimateMembersOfObjectsAndComponents) {
    Object& object = Load(R"xml(
        <object name="arm" rotation="0 20 0" position="0 5 0"/>
        <clip name="wave">
          <keys of="arm.rotation" x="0 0, 1 40"/>
          <keys of="arm.position" value="0 0 0 0, 1 0 0 2"/>
          <keys of="arm.scale" y="0 1, 1 3"/>
          <keys of="this.m_power" value="0 0 0, 1 1 0"/>
          <keys of="this.Puppet.m_color" value="0 #000000, 1 #FF0000"/>
          <keys of="this.m_text" value="0 'a, b', 0.5 c"/>
          <keys of="arm.active" value="0 true, 0.75 false"/>
        </clip>)xml");
    Puppet& puppet = *object.Get<Puppet>();
    Object& arm = *object.FindChild("arm");
    object.Get<ClipPlayer>()->Play("wave");
    // Shows time 0 despite its 0.25 s. The two frames after it lead to 0.5 s, halfway through the
    // clip.
    RunFrames(1, 0.25);
    EXPECT_EQ(puppet.m_text, "a, b");
    EXPECT_EQ(arm.LocalPosition(), glm::vec3(0));
    arm.SetLocalScale({7, 1, 1});
    RunFrames(2, 0.25);
    // Only x is keyed: halfway to 40 it is 20, while y keeps the 20 from the scene.
    EXPECT_LT(AngleBetween(arm.LocalRotation(), FromEuler({20, 20, 0})), 0.1f);
    EXPECT_EQ(arm.LocalPosition(), glm::vec3(0, 0, 1));
    EXPECT_EQ(arm.LocalScale(), glm::vec3(7, 2, 1)); // only y is keyed
    EXPECT_EQ(puppet.m_power, 0.5f);
    EXPECT_EQ(puppet.m_color, (Color{0.5f, 0, 0, 1}));
    // Texts are not blended but change at their key, here at 0.5 s. The quotes in the clip keep
    // the comma of 'a, b' from ending the key.
    EXPECT_EQ(puppet.m_text, "c");
    EXPECT_TRUE(arm.IsActive());
    RunFrames(4, 0.25);
    EXPECT_FALSE(arm.IsActive());
    EXPECT_EQ(puppet.m_power, 1);
    EXPECT_FALSE(object.Get<ClipPlayer>()->IsPlaying());
}

TEST_F(Animations, FireEveryTimedCallEvenInLongFrames) {
    Object& object = Load(R"xml(
        <clip name="once" length="1">
          <call at="1" do="this.Say(end)"/>
          <call at="0" do="this.Say(start)"/>
          <call at="0.5" do="this.Say(middle); this.Say(too)"/>
        </clip>
        <clip name="round" length="0.1" loop="true"><call at="0.1" do="this.Say(tick)"/></clip>)xml");
    Puppet& puppet = *object.Get<Puppet>();
    ClipPlayer& player = *object.Get<ClipPlayer>();
    player.Play("once");
    RunFrames(1, 0.3);
    EXPECT_EQ(puppet.Said(), "start ");
    RunFrames(1, 0.3);
    EXPECT_EQ(puppet.Said(), "");
    // At ten times the speed this frame goes from 0.3 s to beyond the end. All calls on the way
    // fire in order of time, although the one at the end is written first.
    player.SetSpeed("once", 10);
    RunFrames(1, 0.3);
    EXPECT_EQ(puppet.Said(), "middle too end ");

    player.Play("round");
    RunFrames(1, 0.05);
    EXPECT_EQ(puppet.Said(), "");
    // 0.25 s hold two full rounds of 0.1 s, so the call fires twice in one frame.
    RunFrames(1, 0.25);
    EXPECT_EQ(puppet.Said(), "tick tick ");
}

TEST_F(Animations, SwitchToAClipStartedByATimedCall) {
    Object& object = Load(R"xml(
        <clip name="first" length="0.1"><call at="0.1" do="this.Next(); this.Say(too)"/>
                                               <call at="0.1" do="this.Say(unheard)"/></clip>
        <clip name="other" length="0.1"><call at="0" do="this.Say(other)"/></clip>)xml");
    ClipPlayer& player = *object.Get<ClipPlayer>();
    // An unknown name leaves the player idle and logs nothing, or the fixture would fail the test.
    player.Play("missing");
    EXPECT_FALSE(player.IsPlaying());
    player.Play("first");
    // The second frame reaches the call at 0.1 s. The rest of that call still runs after Next,
    // hence "too", but the following call of the replaced clip does not.
    RunFrames(2, 0.2);
    EXPECT_EQ(player.clip, "other");
    RunFrames(1, 0.2);
    EXPECT_EQ(object.Get<Puppet>()->Said(), "too other ");
    player.Play("first");
    // Removing the clip that is playing also stops the player.
    player.RemoveClip("first");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(player.ClipNames(), std::vector<std::string>{"other"});
}

TEST_F(Animations, BindToACopiedObjectAndPlayAutomatically) {
    Object& object = Load(R"xml(
        <ClipPlayer playAutomatically="true"/>
        <object name="arm"/>
        <clip><keys of="arm.position" y="0 3"/><call at="0" do="this.Say(here)"/></clip>)xml");
    object.FindChild("arm")->SetLocalPosition({0, 0, 0});
    Object& copy = object.Copy();
    // With the original switched off, only the copy plays. Its keys must move its own arm and not
    // the one they were loaded with.
    object.SetActive(false);
    RunFrames(1);
    EXPECT_EQ(copy.FindChild("arm")->LocalPosition().y, 3);
    EXPECT_EQ(object.FindChild("arm")->LocalPosition().y, 0);
    EXPECT_EQ(copy.Get<Puppet>()->Said(), "here ");
}

TEST_F(Animations, AListenerCanPlayAClipThatIsWrittenAfterIt) {
    Object& object = Load(R"xml(<Doorbell m_onRing="this.Play(wave)"/>
        <clip name="wave" length="1"><call at="0" do="this.Say(hello)"/></clip>)xml");
    // The listener stands before the clip in the file, so its action cannot depend on the clip
    // being there when it is read.
    object.Get<Doorbell>()->m_onRing.Raise();
    RunFrames(1);
    EXPECT_EQ(object.Get<Puppet>()->Said(), "hello ");
}

TEST_F(Animations, UseRealTimeOnACanvas) {
    Object& object = Load(R"xml(<clip><keys of="this.m_power" value="0 0, 1 100"/></clip>)xml");
    Time::SetScale(0);
    object.Get<ClipPlayer>()->Play();
    // At scale 0 no game time passes, so the clip stays at its start until the object is under a
    // canvas.
    RunFrames(2, 0.05);
    EXPECT_EQ(object.Get<Puppet>()->m_power, 0);
    Object& canvas = Object::Make("canvas");
    canvas.Add<Canvas>();
    object.SetParent(&canvas);
    RunFrames(1, 0.05);
    EXPECT_NEAR(object.Get<Puppet>()->m_power, 5, 1e-3f);
    RunFrames(1, 2); // a long frame is clamped, so the start of the clip is not skipped
    // The ramp rises by 100 a second, so 10 more means that 0.1 s of the 2 s frame were counted.
    EXPECT_NEAR(object.Get<Puppet>()->m_power, 15, 1e-3f);
}

TEST_F(Animations, RejectInvalidClips) {
    const std::pair<const char*, const char*> cases[] = {
        {"<keys of='this.m_powr' value='0 1'/>", "member \"m_powr\""},
        {"<keys of='this.m_power' value='0 x'/>", "\"0 x\" is not"},
        {"<keys of='this.m_power' x='0 1'/>", "these keys have no \"x\""},
        {"<keys of='this.m_color' value='0 red'/>", "\"red\" is not"},
        {"<call at='0' do='this.Sing()'/>", "member \"Sing\""},
        {"<call at='0' do='this.Say()'/>", "Say needs constants"},
        {"<keys of='this.m_text' value='1 a, 0 b'/>", "must be sorted by time"},
        {"<keys of='this.m_color' value='1 #000000, 0 #000000'/>", "must be sorted by time"},
        {"<key/>", "a clip can only contain <keys> and <call>"},
    };
    for (const auto& [content, message] : cases) {
        Load("<clip name='c'>\n" + std::string(content) + "</clip>");
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), 1u) << content;
        EXPECT_NE(errors[0].find("test.xml:2: "), std::string::npos) << errors[0];
        EXPECT_NE(errors[0].find(message), std::string::npos) << errors[0];
    }
    // The clip ends at 1 s, before the call at 2 s.
    Load("<clip name='c' length='1'><call at='2' do='this.Next()'/></clip>");
    EXPECT_TRUE(TakeErrors().at(0).ends_with("would never fire"));
}

TEST_F(Animations, AnExitHookCanChooseTheNextState) {
    Object& object =
        Load("<Animator/><RedirectOnExit state='a'/><clip name='a'/><clip name='b'/><clip name='c'/>");
    Animator& animator = *object.Get<Animator>();
    animator.Play("a");
    // Leaving "a" runs the hook, and its choice of "c" wins over the "b" asked for here.
    animator.Play("b");
    EXPECT_EQ(animator.CurrentState(), "c");
}

TEST_F(Animations, UseClipNamesAsTriggersWithoutAGraph) {
    Object& object = Load(R"xml(
        <Animator/>
        <clip name="open"><keys of="this.m_power" value="0 5, 1 10"/></clip>
        <clip name="close"><keys of="this.m_color" x="0 1"/></clip>)xml");
    Puppet& puppet = *object.Get<Puppet>();
    Animator& animator = *object.Get<Animator>();
    RunFrames(1);
    // Without a graph there is no first state: nothing plays until a trigger or Play names a clip.
    EXPECT_EQ(animator.CurrentState(), "");
    animator.Trigger("unknown");
    animator.Trigger("open");
    RunFrames(1);
    EXPECT_EQ(puppet.m_power, 5);
    // The number is a fraction of the clip: halfway from 5 to 10 is 7.5.
    animator.Play("open", 0.5f);
    RunFrames(1);
    EXPECT_EQ(puppet.m_power, 7.5f);
    animator.Trigger("close");
    RunFrames(1);
    EXPECT_EQ(puppet.m_power, 1); // restored to its initial value
    EXPECT_EQ(puppet.m_color.R, 1);
    // The clip has no length of its own, so its last key decides.
    EXPECT_EQ(animator.LengthOf("open"), 1);
}

TEST_F(Animations, FollowTheTransitionsOfTheirGraph) {
    std::ofstream(m_folder / "walk.xml") << R"xml(
        <animator>
          <parameter name="Ground" value="1"/>
          <state name="Run" clip="run" speed="Speed"/>
          <state name="Jump" clip="jump"><transition to="Run" when="Ground end" blend="1"/></state>
          <state name="Fall" clip="fall" time="Depth" range="10 20"/>
          <any>
            <transition to="Jump" when="Jumps" except="Fall"/>
            <transition to="Fall" when="!Ground Depth>10"/>
          </any>
        </animator>)xml";
    Object& object = Load(R"xml(
        <Animator graph="walk"/>
        <StateRecorder state="Jump"/>
        <clip name="run" loop="true" length="1"><keys of="this.m_power" value="0 0, 1 100"/></clip>
        <clip name="jump" length="0.25"><keys of="this.m_power" value="0 200"/></clip>
        <clip name="fall" length="2"><keys of="this.m_power" value="0 0, 2 2"/></clip>)xml");
    Puppet& puppet = *object.Get<Puppet>();
    Animator& animator = *object.Get<Animator>();
    animator.SetFloat(Animator::Hash("Speed"), 2);
    RunFrames(1, 0.1);
    EXPECT_EQ(animator.CurrentState(), "Run");
    // 0.1 s at speed 2 is 0.2 s into a ramp of 100 a second. The empty frame in Load has already
    // shown the clip's start.
    EXPECT_NEAR(puppet.m_power, 20, 1e-3f);

    animator.SetTrigger(Animator::Hash("Jumps"));
    RunFrames(1, 0.25);
    EXPECT_EQ(animator.CurrentState(), "Jump");
    EXPECT_EQ(puppet.Said(), "in ");
    // Brings the jump to its end at 0.25 s, which its transition back to Run waits for.
    RunFrames(1, 0.25);
    // Speed 0 holds the run clip at its start, where the power is 0, so only the blend changes the
    // value: after 0.25 s of its 1 s, 200 * 0.75 = 150 is left.
    animator.SetFloat(Animator::Hash("Speed"), 0);
    RunFrames(1, 0.25);
    EXPECT_EQ(animator.CurrentState(), "Run");
    EXPECT_EQ(puppet.Said(), "out ");
    EXPECT_EQ(puppet.m_power, 200); // the blend starts from the jump's last value
    RunFrames(1, 0.25);
    EXPECT_EQ(puppet.m_power, 150);

    animator.SetBool(Animator::Hash("Ground"), false);
    // The time of this state follows the parameter and not the frames. 15 lies halfway between 10
    // and 20, which is 1 s of the 2 s clip and gives a power of 1.
    animator.SetFloat(Animator::Hash("Depth"), 15);
    RunFrames(2, 0.25);
    EXPECT_EQ(puppet.m_power, 1);
    // The transition to Jump excludes Fall, so this trigger must not move the animator.
    animator.SetTrigger(Animator::Hash("Jumps"));
    RunFrames(1, 0.25);
    EXPECT_EQ(animator.CurrentState(), "Fall");

    // Switching the object off and on starts the graph again from its first state.
    object.SetActive(false);
    object.SetActive(true);
    RunFrames(1);
    EXPECT_EQ(animator.CurrentState(), "Run");
}

TEST_F(Animations, SmoothAndRepeatKeys) {
    Object& object = Load(R"xml(
        <Animator/>
        <clip name="wave" length="8" smooth="true">
          <keys of="this.m_power" value="0 0, 1 100, 2 0" repeat="true"/>
          <keys of="this.position" x="0 0, 1 10, 8 11"/>
        </clip>)xml");
    // Play takes a fraction of the clip, so the seconds are divided by its length of 8.
    const auto sample = [&](float seconds) {
        object.Get<Animator>()->Play("wave", seconds / 8);
        RunFrames(1);
        return object.Get<Puppet>()->m_power;
    };
    // The curve is flat at both keys: with t = 0.25, 100 * (3t² - 2t³) = 15.625.
    EXPECT_NEAR(sample(0.25f), 15.625f, 1e-3f); // a straight line would give 25
    // The keys repeat every 2 s, and 6.25 = 3 * 2 + 0.25 is the same point of a later round.
    EXPECT_NEAR(sample(6.25f), 15.625f, 1e-3f);
    // The steep rise to 10 is followed by a slow one to 11. A curve that carried the first slope
    // on would go above its last key.
    for (float seconds = 1; seconds < 8; seconds += 0.5f) {
        sample(seconds);
        EXPECT_LT(object.LocalPosition().x, 11) << "overshoots at " << seconds;
    }
}

TEST_F(Animations, MapTheSpeedAndDampTheTimeOfAState) {
    std::ofstream(m_folder / "walk.xml") << R"xml(
        <animator>
          <state name="Run" clip="ramp" speed="Value" tempo="0 1, 10 3"/>
          <state name="Lean" clip="ramp" time="Value" range="0 10" damping="0.5"/>
        </animator>)xml";
    Object& object = Load(R"xml(
        <Animator graph="walk"/>
        <clip name="ramp"><keys of="this.m_power" value="0 0, 1 100"/></clip>)xml");
    const float& power = object.Get<Puppet>()->m_power;
    Animator& animator = *object.Get<Animator>();
    animator.SetFloat(Animator::Hash("Value"), 5);
    RunFrames(1, 0.1);
    // The tempo maps 5, halfway from 0 to 10, to a speed of 2, halfway from 1 to 3. After 0.1 s
    // that is 0.2 s into the ramp.
    EXPECT_NEAR(power, 20, 1e-3f);

    animator.Play("Lean");
    RunFrames(1, 0.1);
    EXPECT_EQ(power, 50); // the first frame does not lag
    animator.SetFloat(Animator::Hash("Value"), 0);
    // Five frames make 0.5 s, as long as the damping, in which the distance to the new value
    // shrinks to 1/e: from 50 to about 18.4.
    RunFrames(5, 0.1);
    EXPECT_NEAR(power, 50 / std::exp(1.0f), 1e-3f);
}

TEST_F(Animations, RejectTransitionsToUnknownStates) {
    std::ofstream(m_folder / "walk.xml")
        << "<animator><state name='Run'>\n<transition to='Jmp' when='a'/></state></animator>";
    Load("<Animator graph='walk'/>");
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("walk.xml:2: there is no state \"Jmp\""), std::string::npos) << errors[0];
}

TEST_F(Animations, AllocateNothingWhileTheyPlay) {
    Object& object = Load(R"xml(
        <Animator/>
        <clip name="run" loop="true" length="0.3">
          <keys of="this.rotation" x="0 0, 1 40"/>
          <keys of="this.m_power" value="0 0, 1 40"/>
          <keys of="this.active" value="0 true"/>
          <call at="0.2" do="this.SetEnabled(true)"/>
        </clip>)xml");
    object.Get<Animator>()->Play("run");
    // What is allocated once, when the clip starts, is over before the count begins.
    RunFrames(10);
    const AllocationCount allocations;
    // 100 frames are about 1.67 s, more than five rounds of 0.3 s, so looping and the timed call
    // are counted too.
    RunFrames(100);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
