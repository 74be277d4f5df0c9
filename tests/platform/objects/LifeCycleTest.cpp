#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

std::string s_calls; // the hook calls of all recorders, in order

class Recorder : public Component {
    REFLECTED
protected:
    void OnCreate() override { Record("create"); }
    void OnEnable() override { Record("enable"); }
    void OnStart() override { Record("start"); }
    void OnStep() override { Record("step"); }
    void OnFrame() override { Record("frame"); }
    void OnLate() override { Record("late"); }
    void OnDisable() override { Record("disable"); }
    void OnDestroy() override { Record("destroy"); }
    void OnSuspend(bool suspended) override { Record(suspended ? "suspend" : "resume"); }
    void OnQuitting() override { Record("quit"); }
    void Record(std::string_view call) { s_calls.append(Name()).append(".").append(call).append(" "); }
};
DESCRIBE(Recorder, Component)

class EarlyRecorder : public Recorder {
    REFLECTED
public:
    static constexpr int StartOrder = -1;
    static constexpr int FrameOrder = -1;
};
DESCRIBE(EarlyRecorder, Recorder)

class Thrower : public Component {
    REFLECTED
protected:
    void OnFrame() override { throw std::runtime_error("broken"); }
};
DESCRIBE(Thrower, Component)

class TimeStopper : public Component {
    REFLECTED
protected:
    void OnStart() override { Time::SetScale(0); }
};
DESCRIBE(TimeStopper, Component)

class Opener : public Component {
    REFLECTED
protected:
    void OnLate() override { Owner().Children().front()->SetActive(true); }
};
DESCRIBE(Opener, Component)

class LifeCycle : public EngineTest {
protected:
    LifeCycle() { s_calls.clear(); }
    static std::string Calls() { return std::exchange(s_calls, {}); }
};

TEST_F(LifeCycle, HooksRunInOrder) {
    Object& late = Object::Make("b");
    late.Add<Recorder>();
    Object& early = Object::Make("a");
    early.Add<EarlyRecorder>();
    EXPECT_EQ(Calls(), "b.create b.enable a.create a.enable ");
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.start b.start a.step b.step a.frame b.frame b.late a.late ");
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.step b.step a.frame b.frame b.late a.late ");
}

TEST_F(LifeCycle, ATreeIsActivatedAsOneBatchParentsFirst) {
    Object& root = Object::Make("root");
    root.SetActive(false);
    root.Add<Recorder>();
    Object::Make("child", &root).Add<Recorder>();
    RunFrames(1);
    EXPECT_EQ(Calls(), "");
    root.SetActive(true);
    EXPECT_EQ(Calls(), "root.create child.create root.enable child.enable ");
    root.SetActive(false);
    root.SetActive(true);
    EXPECT_EQ(Calls(), "root.disable child.disable root.enable child.enable ");
}

TEST_F(LifeCycle, WhatAFrameActivatesStartsBeforeItIsDrawn) {
    Object& root = Object::Make("root");
    root.Add<Opener>();
    Object& child = Object::Make("child", &root);
    child.SetActive(false);
    child.Add<Recorder>();
    RunFrames(1);
    EXPECT_EQ(Calls(), "child.create child.enable child.start ");
}

TEST_F(LifeCycle, ADisabledComponentGetsNoCalls) {
    Recorder& recorder = Object::Make("a").Add<Recorder>();
    recorder.SetEnabled(false);
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.create a.enable a.disable ");
    recorder.SetEnabled(true);
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.enable a.start a.step a.frame a.late ");
}

TEST_F(LifeCycle, DestructionWaitsForTheEndOfTheFrame) {
    Object& object = Object::Make("a");
    const Ref<Recorder> recorder = &object.Add<Recorder>();
    RunFrames(1);
    Calls();
    Object::Destroy(&object);
    Object::Destroy(&object);
    EXPECT_TRUE(recorder);
    EXPECT_EQ(Scenes::FindObject("a"), &object);
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.disable a.destroy ");
    EXPECT_FALSE(recorder);
    EXPECT_EQ(Scenes::FindObject("a"), nullptr);
}

TEST_F(LifeCycle, DestroyNowIsImmediate) {
    Object& object = Object::Make("a");
    const Ref<Recorder> recorder = &object.Add<Recorder>();
    Object::DestroyNow(&object);
    EXPECT_FALSE(recorder);
    EXPECT_EQ(Calls(), "a.create a.enable a.disable a.destroy ");
}

TEST_F(LifeCycle, DelayedDestructionUsesGameTime) {
    Object& object = Object::Make("a");
    const Ref<Object> reference = &object;
    Object::Destroy(&object, 0.5f);
    Time::SetScale(0);
    RunFrames(60);
    EXPECT_TRUE(reference);
    Time::SetScale(1);
    RunFrames(29);
    EXPECT_TRUE(reference);
    RunFrames(2);
    EXPECT_FALSE(reference);
}

TEST_F(LifeCycle, AnExceptionDoesNotAffectOtherComponents) {
    Object::Make("bad").Add<Thrower>();
    Object::Make("a").Add<Recorder>();
    RunFrames(1);
    EXPECT_NE(Calls().find("a.frame"), std::string::npos);
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_EQ(errors[0], "Thrower.OnFrame on \"bad\": std::runtime_error: broken");
}

TEST_F(LifeCycle, QuitNotifiesOnceAndStopsFrames) {
    Object::Make("a").Add<Recorder>();
    Object::Make("off").Add<Recorder>().SetEnabled(false);
    Calls();
    m_engine.Quit();
    m_engine.Quit();
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.quit off.quit ");
}

TEST_F(LifeCycle, WhileSuspendedOnlyRealTimePasses) {
    Object::Make("a").Add<Recorder>();
    Object::Make("off").Add<Recorder>().SetEnabled(false);
    Calls();
    m_engine.SetSuspended(false);
    m_engine.SetSuspended(true);
    m_engine.SetSuspended(true);
    m_engine.RunFrame(100);
    m_engine.SetSuspended(false);
    EXPECT_EQ(Calls(), "a.suspend off.suspend a.resume off.resume ");
    m_engine.RunFrame(0.25);
    EXPECT_EQ(Time::Real(), 100.25);
    EXPECT_EQ(Time::Scaled(), 0.25);
    EXPECT_EQ(Time::UnscaledDelta(), 0.25f);
}

TEST_F(LifeCycle, StepsFollowScaledTime) {
    Object::Make("a").Add<Recorder>();
    RunFrames(1);
    Calls();
    m_engine.RunFrame(3.0 / 60);
    EXPECT_EQ(Calls(), "a.step a.step a.step a.frame a.late ");
    Time::SetStepLength(1.0f / 30);
    m_engine.RunFrame(1.0 / 60);
    Time::SetStepLength(1.0f / 60); // the accumulated time would now be enough for a step
    Time::SetScale(0);
    m_engine.RunFrame(1);
    EXPECT_EQ(Calls(), "a.frame a.late a.frame a.late ");
    Time::SetScale(1);
    m_engine.RunFrame(100); // a long frame is clamped to 0.3 s
    EXPECT_EQ(std::ranges::count(Calls(), 's'), 1 + 18);
}

TEST_F(LifeCycle, StepsWaitIfTimeStopsDuringTheFrame) {
    Object::Make("a").Add<Recorder>();
    RunFrames(1);
    Calls();
    Object::Make("stopper").Add<TimeStopper>();
    RunFrames(2);
    EXPECT_EQ(Calls(), "a.frame a.late a.frame a.late ");
    Time::SetScale(1);
    RunFrames(1);
    EXPECT_EQ(Calls(), "a.step a.step a.frame a.late ");
}

TEST(EngineState, IsResetForEveryEngine) {
    struct Counter {
        int m_count = 0;
    };
    for (int engine = 0; engine < 2; ++engine) {
        const Engine one;
        EXPECT_EQ(++Engine::State<Counter>().m_count, 1);
        EXPECT_EQ(++Engine::State<Counter>().m_count, 2);
    }
}

} // namespace
