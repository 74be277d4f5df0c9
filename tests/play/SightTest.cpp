#include "platform/text/Parse.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "track/segments/TrackSection.h"
#include "track/supply/TrackResourcesManager.h"

#include <fstream>

namespace {

using namespace Zephrun;

class SeeingPlayer : public RunTest {
protected:
    SeeingPlayer() : RunTest(GTEST_FLAG_GET(random_seed) + 1) {} // fixed unless --gtest_random_seed is given

    static std::string NearestHazard() {
        const std::vector<RoadAhead::Hazard> hazards = RoadAhead(Runner()).HazardsAndGaps();
        const glm::vec3 body = Runner().CurrentPosition() + glm::vec3(0, 0.8f, 0);
        const auto distance = [&](const RoadAhead::Hazard& hazard) {
            return glm::distance(body, glm::clamp(body, hazard.Bounds.Min, hazard.Bounds.Max));
        };
        const auto nearest = std::ranges::min_element(hazards, {}, distance);
        return nearest == hazards.end() ? "nothing" : nearest->Describe();
    }
};

// ZEPHRUN_SIGHT_MINUTES=60 ./test --optimised SeeingPlayer plays the main road at top speed for that long, as
// a player who only knows what the screen has shown, and writes each hit to build/hits_N.txt (N is the seed).
TEST_F(SeeingPlayer, LongRunAtTopSpeed) {
    const char* value = std::getenv("ZEPHRUN_SIGHT_MINUTES");
    const int minutes = ParseNumber<int>(value ? value : "").value_or(0);
    if (minutes <= 0) GTEST_SKIP() << "only on request";
    Start();
    StartRun();
    SpeedDescriptor& ladder = *TrackResourcesManager::Instance()->GetSpeedDescriptor();
    ladder.IncreaseProgress(ladder.GetMaxProgress());
    Autopilot autopilot(*this);
    autopilot.SetTakesDetours(false);
    autopilot.SetTrustsItsEyes(true);
    std::ofstream file("build/hits_" + std::to_string(GTEST_FLAG_GET(random_seed)) + ".txt");
    int hits = 0;
    bool wasHurt = false;
    for (const double end = Time::Real() + 60 * minutes; Time::Real() < end;) {
        Runner().SetShieldMode(false); // it would hide a hit
        Score().SetCurrentHeldRings(1);
        autopilot.Step();
        const bool isHurt = Movement().IsDeadState() || Runner().Invincibility().Invincible();
        if (std::exchange(wasHurt, isHurt) || !isHurt) continue;
        ++hits;
        file << NearestHazard() << std::endl;
        if (Movement().IsDeadState()) Movement().ResurrectNoDialog();
    }
    file << hits * 60.0 / minutes << " hits per hour" << std::endl;
}

} // namespace
