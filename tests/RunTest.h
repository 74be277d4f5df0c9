#pragma once

#include "content/scoring/Scoring.h"
#include "platform/files/Files.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "tests/GameTest.h"
#include "ui/stacks/MenuSystem.h"

// The fixture for tests of a run in the whole game.
//
//     TEST_F(RunTest, AJumpClearsAHurdle) {
//         StartOn(R"(<segment name="A-1"><obstacle m_type="Low" m_lane="Middle" Distance="15"/></segment>)");
//         RunTo(10);
//         Swipe(Direction::Up);
//         RunTo(25);
//         EXPECT_FALSE(Movement().IsDeadState());
//     }
class RunTest : public GameTest {
protected:
    using State = Zephrun::MainTrackMovementController::State;
    using Stat = Zephrun::PlayerStats::Stat;
    static constexpr std::string_view PlainRoad = R"(<segment name="Plain-01"/>)";
    // Where the segments of StartOn() begin.
    static constexpr float RoadStart = 60;

    using GameTest::GameTest;

    // Replaces every occurrence of a text in a data file. Call it before Start().
    void EditData(const std::string& file, const std::string& from, const std::string& to) {
        std::string text = *platform::Files::ReadText(SOURCE_FOLDER "/data/" + file);
        ASSERT_NE(text.find(from), std::string::npos) << file << " no longer contains " << from;
        for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
            text.replace(at, from.size(), to);
        ReplaceData(file, text);
    }

    // Starts the game and a run on these segments, which repeat endlessly, at a constant speed.
    void StartOn(std::string_view segments, float speed = 14) {
        SetRoad(segments);
        Start();
        SetRunSpeed(speed);
        SetJunctionInterval(m_secondsUntilRebasing);
        StartRun();
    }
    // Runs until the runner is this far into the segments, or dead. It works only until the world moves back
    // to the origin.
    void RunTo(float distance, std::source_location caller = std::source_location::current()) {
        RunUntil([&] { return Distance() >= distance || Movement().IsDeadState(); }, 30, caller);
    }
    // Runs until the results page takes touches.
    void WaitForResults(std::source_location caller = std::source_location::current()) {
        using namespace Zephrun;
        RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; }, 30,
                 caller);
        WaitForPages(caller);
    }

    static Zephrun::Character& Runner() { return *Zephrun::Team::RunningCharacter(); }
    static Zephrun::MainTrackMovementController& Movement() { return Runner().MainTrackMovementController(); }
    static Zephrun::Scoring& Score() { return *Zephrun::Scoring::Instance(); }
    static float Distance() { return Runner().CurrentPosition().z - RoadStart; }
    // The runner's segment and the distance into it, for failure messages.
    static std::string Whereabouts() {
        const platform::Object& segment = Runner().LastKnownSegment()->Owner();
        return segment.Name() + " at " + std::to_string(Runner().CurrentPosition().z - segment.Position().z);
    }
    static int64_t GetStat(Stat stat) { return Zephrun::PlayerStats::GetStat(stat); }

    float m_secondsUntilRebasing = 60; // for StartOn()
};
