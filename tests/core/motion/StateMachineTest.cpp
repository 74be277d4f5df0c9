/*
 * Drives a StateMachine over a small enum, with handlers that it finds on an owner by name, such
 * as Enter_Walking for the state Walking. The handlers append short marks to a string, and
 * TakeCalls hands that string over, so an expectation sees just the calls since the last one.
 * SetState merely records a request; UpdateStateChanges applies it, and Update and LateUpdate then
 * run the handlers of the current state. The last tests use owners that are not components, to
 * check handler lookup and allocations.
 */
#include "core/motion/StateMachine.h"

#include "platform/Errors.h"
#include "shell/time/TimeScaler.h"
#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

namespace {

// The jump to 4 makes the value of Running differ from its position in the list of states.
enum class Gait : int32_t { Standing = 0, Walking = 1, Running = 4 };

} // namespace

DESCRIBE_STATES(Gait, Standing, Walking, Running)

namespace {

using namespace Zephrun;

// Records which methods the state machine calls.
class Walker : public Component {
    REFLECTED
public:
    // std::exchange returns the old marks and leaves an empty string behind, so reading the calls
    // also clears them.
    std::string TakeCalls() { return std::exchange(m_calls, {}); }

    // Optional because the machine needs its owner when it is built, which happens in OnCreate.
    // The fixture dereferences it right after Add.
    std::optional<StateMachine<Gait>> m_machine;
    bool m_disruptsTransition = false;

protected:
    void OnCreate() override { m_machine.emplace(*this); }

    void Enter_Walking() { m_calls += "+w "; }
    void Update_Walking() { m_calls += "w "; }
    void Exit_Walking() {
        m_calls += "-w ";
        // Requests another state while the machine is still leaving Walking, which redirects the
        // transition in progress.
        if (m_disruptsTransition) m_machine->SetState(Gait::Running);
    }
    void Enter_Running() {
        m_calls += "+r ";
        if (m_disruptsTransition) throw InvalidOperationError("out of breath");
    }
    void LateUpdate_Running() { m_calls += "late "; }
    // Takes an argument and returns a float, so that calls with a wrong signature can be told from
    // right ones.
    float Speed_Walking(int32_t load) { return 5.0f - static_cast<float>(load); }
    bool Tires_Running() { return true; }

private:
    std::string m_calls;
};
DESCRIBE(Walker, Component, Enter_Walking, Update_Walking, Exit_Walking, Enter_Running, LateUpdate_Running,
         Speed_Walking, Tires_Running)

class StateMachines : public EngineTest {
protected:
    Walker& m_walker = Object::Make("walker").Add<Walker>();
    // Must stay below m_walker, because members are initialised in the order of their declaration.
    StateMachine<Gait>& m_machine = *m_walker.m_machine;
};

TEST_F(StateMachines, ApplyTransitionsInUpdateStateChanges) {
    m_machine.SetState(Gait::Running);
    // Replaces the pending request for Running, so no "+r" shows up below.
    m_machine.SetState(Gait::Walking);
    EXPECT_TRUE(m_machine.HasPendingState());
    EXPECT_EQ(m_walker.TakeCalls(), "");
    m_machine.UpdateStateChanges();
    RunFrames(1);
    m_machine.Update();
    EXPECT_EQ(m_walker.TakeCalls(), "+w w ");
    // The state was entered at time 0 and one frame of 1/60 s has passed since.
    EXPECT_FLOAT_EQ(m_machine.getTimeInState(), 1.0f / 60);

    // A request for the current state does nothing unless the second argument forces it. A forced
    // one exits and enters again, which sets the time in the state back to 0.
    m_machine.SetState(Gait::Walking);
    m_machine.UpdateStateChanges();
    EXPECT_EQ(m_walker.TakeCalls(), "");
    m_machine.SetState(Gait::Walking, true);
    m_machine.UpdateStateChanges();
    EXPECT_EQ(m_walker.TakeCalls(), "-w +w ");
    EXPECT_EQ(m_machine.getTimeInState(), 0);

    m_machine.SetState(Gait::Running);
    m_machine.UpdateStateChanges();
    m_machine.LateUpdate();
    EXPECT_EQ(m_walker.TakeCalls(), "-w +r late ");
    EXPECT_EQ(m_machine.getPreviousState(), Gait::Walking);
}

TEST_F(StateMachines, RestartTheStateUntilAnEnterHandlerHasRun) {
    for (int i = 0; i < 2; ++i) {
        // Standing has no Enter handler, so the time is back at 0 here in the second round too,
        // although a frame and an Update came between.
        m_machine.UpdateStateChanges();
        EXPECT_EQ(m_machine.getTimeInState(), 0);
        RunFrames(1);
        m_machine.Update();
    }
    EXPECT_EQ(m_machine.getState(), Gait::Standing);
}

TEST_F(StateMachines, OnlyApplyForcedTransitionsWhilePaused) {
    m_machine.SetState(Gait::Walking);
    TimeScaler::SetGame(0);
    m_machine.UpdateStateChanges();
    EXPECT_TRUE(m_machine.HasPendingState());
    // Passing true applies the request although game time stands still. The Update that follows
    // adds no "w " and no time in the state.
    m_machine.UpdateStateChanges(true);
    RunFrames(1);
    m_machine.Update();
    EXPECT_EQ(m_walker.TakeCalls(), "+w ");
    EXPECT_EQ(m_machine.getTimeInState(), 0);
}

TEST_F(StateMachines, LetExitRedirectTheTransitionAndPropagateExceptions) {
    m_machine.SetState(Gait::Walking);
    m_machine.UpdateStateChanges();
    m_walker.m_disruptsTransition = true;
    m_machine.SetState(Gait::Standing);
    // Exit_Walking turns the request for Standing into one for Running, and Enter_Running then
    // throws. The machine is already in Running by then and stays there.
    EXPECT_THROW(m_machine.UpdateStateChanges(), InvalidOperationError);
    EXPECT_EQ(m_machine.getState(), Gait::Running);
}

TEST_F(StateMachines, CallTheCurrentStatesExtendedMethod) {
    // Registers a prefix; the call joins it with the current state, so "Speed" reaches
    // Speed_Walking while Walking.
    const auto speed = m_machine.RegisterExtendedMethod("Speed");
    const auto tires = m_machine.RegisterExtendedMethod("Tires");
    // Standing has no Speed method, which gives an empty optional rather than an error. In
    // Walking, the load of 2 gives 5 - 2 = 3.
    EXPECT_EQ(m_machine.CallExtendedMethod<float>(speed, 2), std::nullopt);
    m_machine.SetState(Gait::Walking);
    m_machine.UpdateStateChanges();
    EXPECT_EQ(m_machine.CallExtendedMethod<float>(speed, 2), 3);
    EXPECT_FALSE(m_machine.CallExtendedMethod<bool>(tires).value_or(false));

    // The first call leaves out the load and the second asks for a bool where the method returns a
    // float.
    EXPECT_THROW(m_machine.CallExtendedMethod(speed), TypeMismatchError);
    EXPECT_THROW(m_machine.CallExtendedMethod<bool>(speed, 2), TypeMismatchError);
    EXPECT_THROW(m_machine.RegisterExtendedMethod("Speed"), DuplicateKeyError);
    EXPECT_THROW(m_machine.CallExtendedMethod({}), KeyNotFoundError);
}

// Declares two handlers but describes just one, so that building a machine for it reports the
// other.
class Forgetful {
public:
    REFLECTED_RECORD
private:
    void Enter_Walking() {}
    void Exit_Walking() {}
};
DESCRIBE_RECORD(Forgetful, Enter_Walking)

TEST_F(StateMachines, ReportAHandlerThatTheirOwnerDoesNotList) {
    Forgetful owner;
    StateMachine<Gait> machine(owner);
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{
                                "Forgetful.Exit_Walking is never called. Add it to the class's DESCRIBE."});
}

// An owner that is not a component.
struct Counter {
    REFLECTED_RECORD
    void Update_Standing() { ++m_updates; }
    float Value_Standing() { return 1; }
    int m_updates = 0;
};
DESCRIBE_RECORD(Counter, Update_Standing, Value_Standing)

TEST_F(StateMachines, AllocateNothingPerStep) {
    Counter counter;
    StateMachine<Gait> machine(counter);
    const auto value = machine.RegisterExtendedMethod("Value");
    // Runs one step before the count starts, so that work done once at first use is not counted.
    // It also makes the total 1 + 10 = 11 updates.
    machine.Update();
    const AllocationCount allocations;
    for (int i = 0; i < 10; ++i) {
        machine.UpdateStateChanges();
        machine.Update();
        machine.CallExtendedMethod<float>(value);
    }
    EXPECT_EQ(allocations.SinceStart(), 0);
    EXPECT_EQ(counter.m_updates, 11);
}

} // namespace
