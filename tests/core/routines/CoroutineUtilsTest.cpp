#include "core/routines/CoroutineUtils.h"

#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

// Each frame lasts a tenth of a second. Frame 0 is the call that starts the coroutine.
class DeferredCalls : public EngineTest {
protected:
    static constexpr double frame = 0.1;

    // Runs six frames and returns the numbers of the frames in which the action was called.
    std::string FramesOf(const std::function<RoutineHandle(CoroutineUtils::Action)>& start) {
        m_frame = 0;
        std::string calls;
        RoutineHandle handle = start([&] { calls += std::to_string(m_frame) + " "; });
        for (m_frame = 1; m_frame <= 6; ++m_frame) RunFrames(1, frame);
        CoroutineUtils::StopUtilCoroutine(handle);
        RunFrames(2, frame);
        return calls;
    }
    CoroutineUtils::Test Until(int last) {
        return [this, last] { return m_frame <= last; };
    }

    int m_frame = 0;
};

TEST_F(DeferredCalls, RunAfterTheirDelay) {
    using Utils = CoroutineUtils;
    using Action = CoroutineUtils::Action;
    EXPECT_THROW(Utils::OnNextFrame([] {}), NullReferenceError);
    Object::Make("host").Add<CoroutineUtils>();

    const std::pair<std::string_view, std::function<RoutineHandle(Action)>> cases[] = {
        {"1 ", Utils::OnFrameEnd},
        {"1 ", Utils::OnNextFrame},
        {"1 ", Utils::OnFixedUpdate},
        {"2 ", Utils::WaitForUI},
        {"0 ", [](Action a) { return Utils::WaitNumberOfFrames(a, -1); }},
        {"1 ", [](Action a) { return Utils::Delay(a, 0); }},
        {"3 ", [](Action a) { return Utils::Delay(a, 0.25f); }},
        {"0 ", [&](Action a) { return Utils::OnPredicateActive(a, Until(3)); }},
        {"4 ", [&](Action a) { return Utils::OnPredicateActive(a, [this] { return m_frame > 3; }); }},
        {"0 1 2 3 4 5 6 ", Utils::Update},
        {"0 1 2 ", [&](Action a) { return Utils::Predicate(a, Until(2)); }},
        {"", [&](Action a) { return Utils::Predicate(a, Until(-1)); }},
        {"0 3 6 ", [](Action a) { return Utils::Interval(a, 0.25f); }},
        {"0 3 ", [&](Action a) { return Utils::PredicateInterval(a, Until(5), 0.25f); }},
        {"4 6 ", [&](Action a) { return Utils::PredicateActiveInterval(Until(1), a, Until(9), 0.15f); }},
        {"", [&](Action a) { return Utils::PredicateActiveInterval(Until(1), a, Until(3), 0.15f); }},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(FramesOf(cases[i].second), cases[i].first) << "case " << i;

    Time::SetScale(0);
    RunFrames(1);
    EXPECT_EQ(FramesOf([](Action a) { return Utils::Interval(a, 0.1f); }), "0 ");
    EXPECT_EQ(FramesOf(Utils::OnNextFrame), "1 ");
}

} // namespace
