/*
 * Gives movement tests a trace to check: Record stores the current state and position, RunFrame
 * then extends both lists frame by frame, and the helpers at the end reduce the positions to
 * extremes and largest steps. Nothing is gathered before the first Record, because an empty state
 * list keeps recording off.
 */
#pragma once

#include "content/scoring/Dashing.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "tests/RunTest.h"

// A run that records the runner's states and its position in every frame.
class MovementTest : public RunTest {
protected:
    using enum Zephrun::MainTrackMovementController::State;
    using States = std::vector<State>;
    using Cause = Zephrun::MainTrackMovementController::CauseOfDeath;
    // The gap lies between 12 and 18.
    static constexpr std::string_view GapRoad =
        R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/><segment name="Plain-01"/><segment name="Plain-02"/>)";
    // The middle lane is 4 higher from 30 on.
    static constexpr std::string_view WallRoad =
        R"(<segment name="Plain-01"/><segment name="Wall-01" Lanes="Straight, Straight 2, Straight">
             <obstacle m_type="HeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)";

    // The obstacle stands at 15 in the middle lane.
    static std::string RoadWithObstacle(const std::string& type) {
        return R"(<segment name="A-01"><obstacle m_lane="Middle" Distance="15" m_type=")" + type +
               R"("/></segment><segment name="Plain-01"/><segment name="Plain-02"/>)";
    }
    // A reference into the shared instance, so other users of that instance see a test's changes
    // too.
    static Zephrun::MainTrackMovementControllerParameters& Tuning() {
        return Zephrun::CharacterDefaultParameters::Instance()->m_mainTrackMovementControllerParameters;
    }
    static glm::vec3 Position() { return Runner().CurrentPosition(); }

    // The default argument is evaluated at the call, so RunUntil gets the test's own line.
    void RunUntilState(State state, std::source_location caller = std::source_location::current()) {
        RunUntil([&] { return Movement().CurrentState() == state; }, 10, caller);
    }

    // Starts a new recording.
    void Record() {
        m_states = {Movement().CurrentState()};
        m_path = {Position()};
    }
    void RunFrame() override {
        RunTest::RunFrame();
        if (m_states.empty() || !Zephrun::Team::RunningCharacter()) return;
        // A state is added only when it differs from the last, but a position every time, so the
        // indexes of the two lists do not correspond.
        if (m_states.back() != Movement().CurrentState()) m_states.push_back(Movement().CurrentState());
        m_path.push_back(Position());
    }
    // Needs at least one position, so Record must come first.
    float Highest() const { return std::ranges::max(m_path, {}, &glm::vec3::y).y; }
    float Lowest() const { return std::ranges::min(m_path, {}, &glm::vec3::y).y; }
    // The greatest distances between two frames.
    float LargestVerticalMove() const { return LargestMove(&glm::vec3::y); }
    float LargestSidewaysMove() const { return LargestMove(&glm::vec3::x); }

    States m_states;
    std::vector<glm::vec3> m_path;

private:
    // Absolute differences make a drop count like a rise: heights 0, 1.5 and 1 give 1.5. A single
    // position gives 0.
    float LargestMove(float glm::vec3::*axis) const {
        float largest = 0;
        for (size_t i = 1; i < m_path.size(); ++i)
            largest = std::max(largest, std::abs(m_path[i].*axis - m_path[i - 1].*axis));
        return largest;
    }
};
