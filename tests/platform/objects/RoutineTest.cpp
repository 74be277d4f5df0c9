#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class Worker : public Component {
    REFLECTED
public:
    std::string m_log;
    RoutineHandle m_self;

    Routine Frames(int count) {
        for (int i = 0; i < count; ++i) {
            m_log += std::to_string(i);
            co_await NextFrame();
        }
        m_log += "end ";
    }
    Routine Outer() {
        m_log += "outer ";
        Routine inner = Frames(2);
        co_await inner;
        m_log += "after ";
    }
    Routine Join(RoutineHandle other) {
        co_await other;
        m_log += "joined ";
    }
    Routine Wait(float seconds) {
        co_await Seconds(seconds);
        m_log += "waited ";
    }
    Routine Steps() {
        for (int i = 0; i < 3; ++i) {
            co_await NextStep();
            m_log += "s";
        }
        co_await EndOfFrame();
        m_log += "e";
    }
    Routine StopSelf() {
        co_await NextFrame();
        m_self.Stop();
        m_log += "rest ";
        co_await NextFrame();
        m_log += "never ";
    }
    Routine Deactivate() {
        Owner().SetActive(false);
        co_return;
    }
    Routine AwaitDeactivate() {
        Routine inner = Deactivate();
        co_await inner;
        m_log += "never ";
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Routine DestroyOwner() {
        co_await NextFrame();
        Object::DestroyNow(&Owner());
        m_log += "still here ";
        co_await NextFrame();
    }
};
DESCRIBE(Worker, Component)

class Routines : public EngineTest {
protected:
    Object& m_object = Object::Make("worker");
    Worker& m_worker = m_object.Add<Worker>();
};

TEST_F(Routines, RunToTheirFirstWaitWhenStarted) {
    const RoutineHandle frames = m_worker.StartRoutine(m_worker.Frames(2));
    EXPECT_EQ(m_worker.m_log, "0");
    RunFrames(1);
    EXPECT_EQ(m_worker.m_log, "01");
    EXPECT_TRUE(frames.IsRunning());
    RunFrames(1);
    EXPECT_EQ(m_worker.m_log, "01end ");
    EXPECT_FALSE(frames.IsRunning());
    frames.Stop();
}

TEST_F(Routines, ResumeInTheFrameTheAwaitedRoutineEnds) {
    const RoutineHandle outer = m_worker.StartRoutine(m_worker.Outer());
    m_worker.StartRoutine(m_worker.Join(outer));
    RunFrames(2);
    EXPECT_EQ(m_worker.m_log, "outer 01end after joined ");
    m_worker.StartRoutine(m_worker.Join(outer)); // already ended, so this does not wait
    EXPECT_TRUE(m_worker.m_log.ends_with("joined joined "));
}

TEST_F(Routines, SecondsAreGameTimeAndZeroStillWaits) {
    m_worker.StartRoutine(m_worker.Wait(0));
    EXPECT_EQ(m_worker.m_log, "");
    Time::SetScale(0);
    RunFrames(3);
    EXPECT_EQ(m_worker.m_log, "");
    Time::SetScale(2);
    m_worker.StartRoutine(m_worker.Wait(1));
    RunFrames(29);
    EXPECT_EQ(m_worker.m_log, "waited ");
    RunFrames(2);
    EXPECT_EQ(m_worker.m_log, "waited waited ");
}

TEST_F(Routines, ResumeAfterEachStepAndAtTheEndOfTheFrame) {
    m_worker.StartRoutine(m_worker.Steps());
    m_engine.RunFrame(2.0 / 60);
    EXPECT_EQ(m_worker.m_log, "ss");
    RunFrames(1);
    EXPECT_EQ(m_worker.m_log, "sss"
                              "e");
}

TEST_F(Routines, RunToTheNextWaitAfterStoppingThemselves) {
    m_worker.m_self = m_worker.StartRoutine(m_worker.StopSelf());
    RunFrames(3);
    EXPECT_EQ(m_worker.m_log, "rest ");
}

TEST_F(Routines, StopOnDeactivationButNotOnDisable) {
    const RoutineHandle frames = m_worker.StartRoutine(m_worker.Frames(100));
    m_worker.SetEnabled(false);
    RunFrames(1);
    EXPECT_TRUE(frames.IsRunning());
    m_object.SetActive(false);
    EXPECT_FALSE(frames.IsRunning());
    EXPECT_FALSE(m_worker.StartRoutine(m_worker.Frames(1)).IsRunning());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Routines, AnExceptionEndsTheRoutineAndIsLogged) {
    const RoutineHandle failing = m_worker.StartRoutine(m_worker.Fail());
    RunFrames(2);
    EXPECT_FALSE(failing.IsRunning());
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{"Worker.routine on \"worker\": std::runtime_error: broken"});
}

TEST_F(Routines, MayDestroyTheirOwnObject) {
    m_worker.StartRoutine(m_worker.DestroyOwner());
    RunFrames(2);
    EXPECT_EQ(Scenes::FindObject("worker"), nullptr);
}

TEST_F(Routines, StoppingEndsTheNestedRoutineAndResumesWaiters) {
    const RoutineHandle outer = m_worker.StartRoutine(m_worker.Outer());
    m_worker.StartRoutine(m_worker.Join(outer));
    outer.Stop();
    EXPECT_EQ(m_worker.m_log, "outer 0");
    RunFrames(3);
    EXPECT_EQ(m_worker.m_log, "outer 0joined ");
}

TEST_F(Routines, DoNotResumeAfterANestedRoutineStopsThem) {
    m_worker.StartRoutine(m_worker.AwaitDeactivate());
    RunFrames(1);
    EXPECT_EQ(m_worker.m_log, "");
}

} // namespace
