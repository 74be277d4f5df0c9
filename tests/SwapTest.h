#pragma once

#include "presentation/camera/CameraController.h"
#include "tests/RunTest.h"

// The fixture for tests of the team swap. The road is plain, and every few seconds a fork takes
// the runner into a tunnel without any steering.
//
//     TEST_F(SwapTest, TheLeftMemberTakesOver) {
//         StartWithTeam(Fenlo, Velko, Brakka);
//         SwapTo(0);
//         EXPECT_EQ(Runner().GetCharacterType(), Fenlo);
//     }
class SwapTest : public RunTest {
protected:
    using enum Zephrun::CharacterDefines::Type;
    using SwapState = Zephrun::Team::SwapState;
    using SegmentType = Zephrun::TrackSegment::Type;
    using RunTest::RunTest;

    // Starts the game, but no run yet.
    void PrepareTeam(Courier left, Courier middle, Courier right) {
        ReplaceData("Track/Main.xml", R"(<object>
            <section name="Plain" m_difficultyMax="10"><segment name="Plain-01"/></section>
            <section name="Exit" m_difficultyMax="10" m_isTunnelExit="true"><segment name="Exit-01"/></section>
            </object>)");
        ReplaceData("Track/Junctions.xml", R"(<object><section name="Split">
            <segment name="Splitter-01"><use template="track/splitter" m_lane="Middle" Distance="27"/></segment>
            <use template="track/fork_split"/></section></object>)");
        Start();
        SetRunSpeed(26);
        SetTeam(left, middle, right);
        SetJunctionInterval(3);
    }
    void StartWithTeam(Courier left, Courier middle, Courier right) {
        PrepareTeam(left, middle, right);
        StartRun();
    }

    // Returns when the members have been called.
    void EnterTunnel() { WaitFor(SwapState::Starting); }
    void WaitFor(SwapState state, std::source_location caller = std::source_location::current()) {
        RunUntil([&] { return TheTeam().TeamSwapState() == state; }, 60, caller);
    }
    // Waits for the switch page and taps the lane's button.
    void Choose(int lane) {
        WaitFor(SwapState::Selecting);
        WaitForPages();
        Tap("lane" + std::to_string(lane));
    }
    // One whole swap. The runner is still in the tunnel afterwards.
    void SwapTo(int lane) {
        EnterTunnel();
        Choose(lane);
        WaitFor(SwapState::None);
    }
    void LeaveTunnel() {
        RunUntil([] { return Runner().CurrentSegment()->SegmentType() != SegmentType::Tunnel; });
        RunFrame();
    }

    static Zephrun::Team& TheTeam() { return *Zephrun::Team::Instance(); }
    static bool IsCameraOn() { return Zephrun::CameraController::Instance()->CameraEnabled(); }
};
