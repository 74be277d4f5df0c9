#include "platform/input/Input.h"
#include "platform/text/Format.h"
#include "tests/runner/motion/MovementTest.h"
#include "track/supply/TrackResourcesManager.h"

namespace {

using namespace Zephrun;

// Plays many timings of one or two swipes at the same place of the road. The parameter is the speed.
class LaneChanges : public MovementTest, public testing::WithParamInterface<float> {
protected:
    using Lane = TrackPiece::Lane;
    static constexpr float GapStart = 12;
    static constexpr float GapEnd = 18;
    static constexpr float LaneBorder = -TrackPiece::Width / 2; // between the left and the middle lane
#ifdef __SANITIZE_ADDRESS__
    static constexpr float Spacing = 1.8f;
    static constexpr int Frames = 5;
#else
    static constexpr float Spacing = 0.8f; // between the places at which the player swipes
    static constexpr int Frames = 1;
#endif

    // `lanes` and `content` are those of the second segment, which begins at 0.
    void StartOnRoad(const std::string& lanes, const std::string& content = "") {
        EditData("scenes/s_tracks.xml", R"(m_segmentRatioToDespawnPrevious="0.5")",
                 R"(m_segmentRatioToDespawnPrevious="2")"); // the runner comes back
        StartOn(R"(<segment name="A-01" Lanes=")" + lanes + "\">" + content +
                    R"(</segment><segment name="Plain-02"/><segment name="Plain-03"/>)",
                GetParam());
        RunTo(-15);
    }
    // Puts a fresh runner there, also after a death.
    static void PlaceRunner(Lane lane, float distance) {
        const glm::vec3 place(TrackPiece::LaneOffset(lane), 0, RoadStart + distance);
        Movement().Reset(TrackResourcesManager::Instance()->GetSpeedDescriptor());
        TrackRunner& runner = *Runner().TrackRunner();
        runner.RecalculatePosition(*runner.GetCurrentTrack(), place, lane);
        Runner().Teleport(place);
        Dashing::Instance()->ResetState();
        Score().SetCurrentHeldRings(0);
    }
    // Swipes at once, and back after this many frames, unless that is 0. Runs until the runner is dead or has
    // got that far.
    void SwipeAndBack(Lane from, int framesUntilBack, float end, const std::function<void()>& watch = {}) {
        const bool isLeft = from == Lane::Middle;
        Input::PressKey(isLeft ? Key::Left : Key::Right);
        for (int frame = 1; Distance() < end && !Movement().IsDeadState(); ++frame) {
            if (frame == framesUntilBack) Input::PressKey(isLeft ? Key::Right : Key::Left);
            RunFrame();
            if (watch) watch();
        }
    }
    // Lists the timings that went wrong.
    void Expect(bool isRight, const char* what, float from, int frames) {
        ++m_timings;
        if (!isRight) m_faults += Format("\n{0}: from {1:0.0}, {2} frames", what, from, frames);
    }
    void TearDown() override {
        EXPECT_EQ(m_faults, "") << "of " << m_timings << " timings";
        MovementTest::TearDown();
    }

private:
    int m_timings = 0;
    std::string m_faults;
};

TEST_P(LaneChanges, TheRunnerFallsExactlyWhereTheRoadIsMissingBelow) {
    StartOnRoad("Gap, Straight, Straight");
    for (const Lane lane : {Lane::Middle, Lane::Left}) {
        const float last = lane == Lane::Left ? GapStart : GapEnd;
        for (float from = GapStart - 0.3f * GetParam(); from < last; from += Spacing) {
            for (int framesUntilBack = 0; framesUntilBack <= 15; framesUntilBack += Frames) {
                PlaceRunner(lane, from);
                int framesAboveGap = 0;
                SwipeAndBack(lane, framesUntilBack, GapEnd + 1, [&] {
                    // The fall begins a physics step later, when the runner may be back at the border.
                    constexpr float step = 0.15f;
                    const glm::vec3 body = Runner().CharacterRigidBody()->Position(); // the picture lags
                    framesAboveGap += body.x < LaneBorder + step && body.z > RoadStart + GapStart - 0.1f &&
                                      body.z < RoadStart + GapEnd;
                });
                const bool hasFallen = Movement().IsDeadState();
                Expect(!hasFallen || framesAboveGap > 0, "falls on solid road", from, framesUntilBack);
                Expect(hasFallen || framesAboveGap <= 4, "crosses the gap", from, framesUntilBack);
                if (!hasFallen) continue;
                RunFor(0.3);
                Expect(Position().x < LaneBorder, "sinks into solid road", from, framesUntilBack);
            }
        }
    }
}

// The curtain hangs in the left lane.
TEST_P(LaneChanges, ARollGoesOnUnderTheCurtainOfTheNewLane) {
    constexpr float curtain = 15;
    StartOnRoad("Straight, Straight, Straight", R"(<obstacle m_type="High" m_lane="Left" Distance="15"/>)");
    for (const Lane lane : {Lane::Middle, Lane::Left}) {
        for (float from = curtain - 0.8f * GetParam(); from < curtain - 1; from += 2 * Spacing) {
            for (int framesUntilSwipe = 1; framesUntilSwipe < 34; framesUntilSwipe += 2 * Frames) {
                PlaceRunner(lane, from);
                Input::PressKey(Key::Down);
                RunFor(framesUntilSwipe / 60.0);
                SwipeAndBack(lane, lane == Lane::Middle ? 0 : 8, curtain + 4);
                Expect(!Movement().IsDeadState(), "stands up under the curtain", from, framesUntilSwipe);
            }
        }
    }
}

TEST_P(LaneChanges, ADashDoesNotEndBeforeTheGapOfTheNewLane) {
    StartOnRoad("Gap, Straight, Straight");
    for (float from = GapStart - 0.6f * GetParam(); from < GapStart; from += Spacing) {
        for (int framesUntilEmpty = 2; framesUntilEmpty < 16; framesUntilEmpty += Frames) {
            PlaceRunner(Lane::Middle, from);
            Dashing::Instance()->RequestInstantDash();
            RunFrame();
            int frame = 0;
            SwipeAndBack(Lane::Middle, 0, GapEnd + 1, [&] {
                if (++frame == framesUntilEmpty) Dashing::Instance()->DepleteDashMeter();
            });
            Expect(!Movement().IsDeadState(), "falls after the dash", from, framesUntilEmpty);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Speeds, LaneChanges, testing::Values(14, 26));

} // namespace
