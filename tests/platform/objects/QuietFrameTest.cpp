#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class Busy : public Component {
    REFLECTED
protected:
    void OnStart() override { StartRoutine(Count()); }
    void OnStep() override { ++m_calls; }
    void OnFrame() override { Owner().SetLocalPosition({0, 0, static_cast<float>(++m_calls)}); }
    void OnLate() override { m_seen = Owner().Position(); }

private:
    Routine Count() {
        while (true) {
            co_await NextFrame();
            co_await Seconds(0.01f);
            co_await NextStep();
            Routine pause = Wait();
            co_await pause;
        }
    }
    Routine Wait() { co_await NextFrame(); }

    int m_calls = 0;
    glm::vec3 m_seen{0};
};
DESCRIBE(Busy, Component)

using QuietFrame = EngineTest;

TEST_F(QuietFrame, AllocatesNothing) {
    for (int i = 0; i < 100; ++i) Object::Make("busy").Add<Busy>();
    RunFrames(10);
    const AllocationCount allocations;
    RunFrames(100);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
