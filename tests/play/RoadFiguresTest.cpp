#include "content/placeables/Spring.h"
#include "platform/objects/Time.h"
#include "platform/text/Parse.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "tests/Autopilot.h"
#include "track/segments/TrackSegment.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iomanip>

namespace {

using namespace Zephrun;
using Courier = CharacterDefines::Type;
using Direction = TouchDriver::Direction;
using State = MainTrackMovementController::State;

constexpr int minutes = 8;

// What a run has met. All times are in seconds since its start.
struct RoadLog {
    std::vector<double> Moves;
    std::vector<double> Springs; // those on the road, whether they are used or not
    int Tethers = 0;             // those that were ridden
    double Pauses = 0;           // the sum of the pauses of more than four seconds
};

std::ptrdiff_t CountWithin(const std::vector<double>& times, double from, double to) {
    return std::ranges::count_if(times, [&](double time) { return time >= from && time < to; });
}

class Observer {
public:
    // Call this after every frame.
    void Look(RoadLog& log) {
        const Character& runner = *Team::RunningCharacter();
        const double now = Time::Scaled() - m_start;
        const bool isOnSideTrack = runner.CurrentTrack()->TrackType() != Track::Type::Main;
        const bool hasMoved = HasMoved(runner);
        if (hasMoved) log.Moves.push_back(now);
        const bool isCarried = runner.MainTrackMovementController().IsSpringJumping() || runner.isOnRails();
        if (hasMoved || isOnSideTrack || isCarried) {
            const double pause = now - std::exchange(m_lastActive, now);
            if (pause > 4) log.Pauses += pause;
        }
        const bool isOnTether = runner.isOnGrapplex();
        log.Tethers += !std::exchange(m_wasOnTether, isOnTether) && isOnTether;

        const TrackSegment* segment = runner.CurrentSegment();
        if (!segment || isOnSideTrack || std::exchange(m_segment, segment) == segment) return;
        const auto* spring = segment->Owner().GetInSubtree<Spring>();
        if (spring && spring->TargetLevel() == Track::Type::Main) log.Springs.push_back(now);
    }

private:
    bool HasMoved(const Character& runner) {
        const State state = runner.MainTrackMovementController().CurrentState();
        const bool changesLanes = runner.TrackRunner()->ChangingLanes();
        const bool hasNewState = std::exchange(m_state, state) != state;
        const bool hasChangedLanes = !std::exchange(m_changedLanes, changesLanes) && changesLanes;
        return hasChangedLanes || (hasNewState && (state == State::Jumping || state == State::Rolling ||
                                                   state == State::Slamming));
    }

    const double m_start = Time::Scaled();
    double m_lastActive = 0;
    State m_state{};
    bool m_changedLanes = false;
    bool m_wasOnTether = false;
    const void* m_segment = nullptr; // only compared
};

// Plays the real road without dying. Those who take all detours need a team for the tunnels.
RoadLog Play(int seed, double seconds, bool takesDetours, bool seeksPrizes) {
    GameDriver game(static_cast<std::uint64_t>(seed));
    game.Start();
    if (takesDetours) GameDriver::SetTeam(Courier::Brakka, Courier::Velko, Courier::Umbrik);
    game.StartRun();
    CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
    Autopilot autopilot(game);
    autopilot.SetTakesDetours(takesDetours);
    autopilot.SetSeeksPrizes(seeksPrizes);
    RoadLog log;
    Observer observer;
    for (const double end = Time::Scaled() + seconds; Time::Scaled() < end;) {
        autopilot.Step();
        observer.Look(log);
    }
    return log;
}

// How long a player lives who swipes once and then does nothing.
double PlayIdly(int seed, Direction direction) {
    GameDriver game(static_cast<std::uint64_t>(seed));
    game.Start();
    game.StartRun();
    const double start = Time::Scaled();
    game.RunFor(1);
    game.Swipe(direction);
    while (!Team::RunningCharacter()->MainTrackMovementController().IsDeadState()) game.RunFrame();
    return Time::Scaled() - start;
}

double MedianOf(std::vector<double> values) {
    std::ranges::nth_element(values, values.begin() + std::ssize(values) / 2);
    return values[values.size() / 2];
}

// ZEPHRUN_ROAD_RUNS=16 ./test --optimised RoadFigures plays that many runs of eight minutes with each kind of
// player, and writes what the main road asks of them and gives them to build/road_figures.txt.
TEST(RoadFigures, LongMeasurement) {
    const char* value = std::getenv("ZEPHRUN_ROAD_RUNS");
    const int runs = ParseNumber<int>(value ? value : "").value_or(0);
    if (runs <= 0) GTEST_SKIP() << "only on request";

    std::array<double, minutes> moves{};
    int runsWithSpring = 0, tethers = 0;
    double pauses = 0;
    std::vector<double> livesOnTheLeft, livesOnTheRight;
    for (int seed = 1; seed <= runs; ++seed) {
        const RoadLog careful = Play(seed, 60 * minutes, false, false);
        for (int minute = 0; minute < minutes; ++minute)
            moves.at(minute) += CountWithin(careful.Moves, 60 * minute, 60 * (minute + 1)) / 6.0;
        runsWithSpring += CountWithin(careful.Springs, 0, 180) > 0;
        tethers += Play(seed, 60 * minutes, true, false).Tethers;
        pauses += Play(seed, 60, false, true).Pauses;
        for (int i = 0; i < 4; ++i) {
            livesOnTheLeft.push_back(PlayIdly(1000 * i + seed, Direction::Left));
            livesOnTheRight.push_back(PlayIdly(1000 * i + seed, Direction::Right));
        }
    }

    std::ofstream table("build/road_figures.txt");
    table << std::fixed << std::setprecision(1) << "minute:                 ";
    for (int minute = 1; minute <= minutes; ++minute) table << std::setw(6) << minute;
    table << "\nmoves needed in 10 s:   ";
    for (const double amount : moves) table << std::setw(6) << amount / runs;
    table << "\n% of runs with a spring within three minutes: " << 100.0 * runsWithSpring / runs
          << "\nseconds between two tethers, for a player who takes every detour: "
          << 60.0 * minutes * runs / std::max(tethers, 1)
          << "\n% of the first minute in pauses of more than 4 s: " << 100 * pauses / 60 / runs
          << "\nseconds that half of the players live who swipe once, to the left: "
          << MedianOf(livesOnTheLeft) << ", to the right: " << MedianOf(livesOnTheRight) << "\n";
}

} // namespace
