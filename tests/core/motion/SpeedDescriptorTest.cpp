#include "core/motion/SpeedDescriptor.h"

#include "core/unused/motion/SpeedGraphExaminer.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class SpeedLadder : public EngineTest {
protected:
    SpeedLadder() {
        const Curve line = Curve::Line(0, 0, 1, 1);
        m_ladder.m_speeds = {{line, 10, 20, 10}, {line, 20, 24, 20}, {line, 24, 30, 30}};
    }

    SpeedDescriptor& m_ladder = Object::Make("ladder").Add<SpeedDescriptor>();
};

TEST_F(SpeedLadder, MapsProgressToLevelAndSpeed) {
    struct Case {
        float Progress;
        int32_t Level;
        float LocalProgress;
        float Speed;
    };
    const Case cases[] = {{-1, 0, -1, 10}, {5, 0, 5, 15},  {9.5f, 0, 9.5f, 19.5f}, {10, 1, 0, 20},
                          {20, 1, 10, 22}, {30, 2, 0, 24}, {100, 2, 70, 30}};
    for (const auto& [progress, level, localProgress, speed] : cases) {
        float local = 0;
        EXPECT_EQ(m_ladder.GetProgressLevelWithExtraProgress(progress, local), level) << progress;
        EXPECT_EQ(local, localProgress) << progress;
        EXPECT_EQ(m_ladder.GetSpeedAtProgress(progress), speed) << progress;
    }
    EXPECT_EQ(m_ladder.GetProgress(), 0);
    EXPECT_EQ(m_ladder.GetMaxProgress(), 60);
    EXPECT_EQ(m_ladder.GetNeededProgressForLevel(-1), 0);
}

TEST_F(SpeedLadder, WrapsProgressWithinAHeldLevel) {
    const std::tuple<float, bool, float> cases[] = {{45, false, 25}, {5, false, 10}, {45, true, 10}};
    for (const auto& [progress, fromStart, expected] : cases) {
        m_ladder.ResetProgress();
        m_ladder.IncreaseProgress(progress);
        m_ladder.SetProgressToLevel(1, fromStart);
        EXPECT_EQ(m_ladder.GetProgress(), expected);
    }
}

TEST_F(SpeedLadder, ReportsTheLevelItWasSetToDespiteRounding) {
    m_ladder.m_speeds.assign(20, {Curve::Line(0, 0, 1, 1), 1, 2, 12.7f});
    for (int32_t level = 0; level < 20; ++level) {
        m_ladder.SetProgressToLevel(level, true);
        float local = 0;
        EXPECT_EQ(m_ladder.GetProgressLevel(local), level);
    }
}

TEST_F(SpeedLadder, WritesItsSpeedGraphAsCsv) {
    const TestFolder folder;
    Files::SetDataFolder(folder.Path());
    m_ladder.m_speeds = {{Curve::Line(0, 0, 1, 1), 1, 2, 1.25f}};
    auto& examiner = m_ladder.Owner().Add<SpeedGraphExaminer>();
    examiner.LogOutGraph(); // does nothing without a descriptor
    Property(examiner.Class(), "m_speedDescriptor")
        .Write(&examiner, &static_cast<const Ref<SpeedDescriptor>&>(&m_ladder));
    examiner.LogOutGraph();
    EXPECT_EQ(Files::ReadWhole(Files::DataFolder() + "/SpeedGraphLog.csv"),
              "Time,Speed\n0,1\n0.5,1.4\n1,1.8\n");
    Files::SetDataFolder({});
}

} // namespace
