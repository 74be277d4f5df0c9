/*
 * Plays the runner in tests by simulating the road ahead and choosing swipes. Each step copies the
 * real runner into a small Model, and a Planner searches depth first through simulated ticks for a
 * course without a hit. Waiting is tried before swiping, so a swipe is sent only when it can't be
 * put off. No plan is kept: the next step observes and searches again, and m_lastSwipe keeps the
 * swipes apart. PlayFor and PlayUntil repeat Step until their condition holds or the run ends.
 */
#include "tests/Autopilot.h"

#include "content/scoring/Dashing.h"
#include "platform/Errors.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "shell/flow/GameFlow.h"
#include "tests/RoadAhead.h"

#include <unordered_set>

using namespace Zephrun;

namespace {

using Direction = TouchDriver::Direction;
using State = MainTrackMovementController::State;

constexpr float tick = 0.05f; // the planner's time step; also the delay of a swipe
// 26 ticks of 0.05 seconds make the plan look 1.3 seconds ahead.
constexpr int ticksAhead = 26;
// Equals 0.2 seconds. Step and TrySwipe keep the same interval in real time, so that a planned
// series of swipes can really be sent.
constexpr int ticksBetweenSwipes = 4;
constexpr float bodyRadius = 0.4f;
constexpr float standingHeight = 1.6f;
constexpr float rollingHeight = 0.8f;

// The planner's simplified runner.
struct Model {
    enum class Mode { Running, Jumping, Rolling, Falling, Slamming };

    Mode Move = Mode::Running;
    // Exactly zero marks a move that has not advanced yet; Advance then starts its hazard check
    // earlier.
    float TimeInMove = 0;
    float Z = 0;
    float Y = 0;
    float VerticalSpeed = 0; // of a fall
    float RollEndZ = 0;      // a roll goes on at least until here
    int Lane = 1;
    int FromLane = 1; // differs from Lane during a lane change
    float LaneChangeLeft = 0;
    int TicksUntilSwipe = 0;

    bool IsOnGround() const { return Move == Mode::Running || Move == Mode::Rolling; }
    // Clears what belonged to the previous move, so that a fall starts without speed and a roll
    // looks up its own end.
    void Begin(Mode move) {
        Move = move;
        TimeInMove = VerticalSpeed = RollEndZ = 0;
    }
};
using Mode = Model::Mode;

// A hop takes no swipe until it has landed, which is a tick after its lane change.
float LaneChangeTime(const MainTrackMovementControllerParameters& tuning, bool isOnRail) {
    return isOnRail ? tuning.m_laneChangeRatioRails.EndTime() + tick : tuning.m_laneChangeRatio.EndTime();
}

// What a plan does about the entrance of a detour.
enum class DetourGoal { Take, Avoid, Ignore };

// Searches for swipes that get the runner through the next second, each as late as it safely can be.
class Planner {
public:
    // The plan keeps `margin` seconds away from every hazard and gap.
    Planner(const RoadAhead& road, const Character& runner, float margin, DetourGoal detourGoal)
        : m_road(road),
          m_tuning(runner.MainTrackMovementController().Parameters()),
          m_speed(runner.CurrentActualSpeed()),
          m_margin(margin * m_speed),
          m_canRoll(runner.MainTrackMovementController().IsRollPossible()),
          m_detourGoal(detourGoal) {}

    // Returns false if every plan ends in a hit.
    bool Plan(Model model) {
        Advance(model, 0); // nothing can change the tick that a swipe needs to arrive
        return Search(model, 1);
    }
    // The swipe that is due now, if any.
    std::optional<Direction> FirstSwipe() const { return m_firstSwipe; }
    // Returns false if every plan that begins with this swipe ends in a hit. Use a planner only once.
    bool Allows(Model model, Direction swipe) {
        Advance(model, 0);
        return ApplySwipe(model, swipe) && Advance(model, 1) && Search(model, 2);
    }

private:
    bool Search(const Model& model, int now);
    bool ApplySwipe(Model& model, Direction swipe) const;
    bool Advance(Model& model, int now) const;
    void MoveVertically(Model& model, float ground) const;
    bool KeepsRolling(Model& model) const;
    bool TouchesHazard(const Model& model, float fromZ, int now) const;
    bool MissesDetourGoal(const Model& model, float fromZ) const;
    bool IsInLanes(const Model& model, const platform::Aabb& bounds) const;

    const RoadAhead& m_road;
    const MainTrackMovementControllerParameters& m_tuning;
    const float m_speed;
    const float m_margin; // as a distance
    const bool m_canRoll;
    const DetourGoal m_detourGoal;
    // Holds every state that the search has entered, not just the failed ones. A success ends the
    // whole search at once, so a state that turns up again must have failed. This is also why a
    // planner serves for one search only.
    std::unordered_set<uint64_t> m_deadEnds;
    std::optional<Direction> m_firstSwipe;
};

// Packs seven parts into a byte each. Z is left out because the speed is constant, so `now`
// already fixes it. Heights are rounded to half units and times to ticks, which lets nearly equal
// states share one entry and keeps the search small. The time in a run is dropped because it has
// no effect on what follows.
uint64_t KeyOf(const Model& model, int now) {
    uint64_t key = 0;
    for (const int part :
         {now, model.Lane * 3 + model.FromLane, static_cast<int>(model.LaneChangeLeft / tick),
          static_cast<int>(model.Move), model.TicksUntilSwipe, static_cast<int>(model.Y * 2),
          model.Move == Mode::Running ? 0 : static_cast<int>(model.TimeInMove / tick)})
        key = key << 8 | static_cast<uint8_t>(part);
    return key;
}

bool Planner::Search(const Model& model, int now) {
    if (now == ticksAhead) return true;
    if (!m_deadEnds.insert(KeyOf(model, now)).second) return false;
    // Each branch works on its own copy, so a failed attempt leaves no trace in the model.
    if (Model waiting = model; Advance(waiting, now) && Search(waiting, now + 1)) return true;
    // The order is a preference: among swipes that work at the same tick, a lane change wins over
    // a jump, and a jump over a roll.
    for (const Direction swipe : {Direction::Left, Direction::Right, Direction::Up, Direction::Down}) {
        Model next = model;
        if (!ApplySwipe(next, swipe) || !Advance(next, now) || !Search(next, now + 1)) continue;
        // Tick 0 is the time a swipe needs to arrive, so tick 1 is the first that a swipe sent now
        // can affect. Later swipes only prove that the course can be survived.
        if (now == 1) m_firstSwipe = swipe;
        return true;
    }
    return false;
}

// Returns false if the game would ignore the swipe.
bool Planner::ApplySwipe(Model& model, Direction swipe) const {
    if (model.TicksUntilSwipe > 0) return false;
    // The model changes before the remaining checks, so a caller must throw it away when the
    // result is false.
    model.TicksUntilSwipe = ticksBetweenSwipes;
    const bool isOnRail = m_road.IsRail(model.FromLane, model.Z);
    if (swipe == Direction::Up) {
        // On the ground a jump may interrupt a lane change, but on a rail it has to wait until the
        // hop is over.
        if (!model.IsOnGround() || (isOnRail && model.Lane != model.FromLane)) return false;
        model.Begin(Mode::Jumping);
    } else if (swipe == Direction::Down) {
        if (!m_canRoll || isOnRail || model.Move == Mode::Rolling || model.Move == Mode::Slamming)
            return false;
        // In the air the same swipe starts a slam, which MoveVertically turns into a roll on
        // landing.
        model.Begin(model.IsOnGround() ? Mode::Rolling : Mode::Slamming);
    } else {
        if (model.Lane != model.FromLane) return false;
        model.Lane += swipe == Direction::Left ? -1 : 1;
        model.LaneChangeLeft = LaneChangeTime(m_tuning, isOnRail);
    }
    return model.Lane >= 0 && model.Lane < TrackSegment::LanesPerSegment;
}

// Moves the model on by one tick. Returns false if it gets hurt.
bool Planner::Advance(Model& model, int now) const {
    // The checks below cover the whole stretch from here to the new Z. At 20 units per second a
    // tick is one unit long, and a thin hazard could otherwise be skipped.
    const float fromZ = model.Z;
    const float fromY = model.Y;
    const bool isBeginning = model.TimeInMove == 0;
    model.Z += m_speed * tick;
    model.TimeInMove += tick;
    model.TicksUntilSwipe = std::max(model.TicksUntilSwipe - 1, 0);

    const float ground = m_road.Height(model.Lane, model.Z);
    const bool isChangingLanes = model.Lane != model.FromLane;
    const float highestStep =
        isChangingLanes ? m_tuning.m_laneChangeAcceptableHightLimit : m_tuning.m_groundIntersectionTolerance;
    // Compares with the height before the move, because following the ground would lift the model
    // onto the wall and hide it.
    const bool hitsWall = m_road.Height(model.Lane, isChangingLanes ? fromZ : model.Z) > fromY + highestStep;
    MoveVertically(model, ground);
    // Tested after the vertical move, so a model that lands in this tick already counts. During a
    // lane change a gap in either lane is a hit.
    const bool fallsIntoGap =
        model.IsOnGround() && (m_road.HasGap(model.Lane, fromZ - m_margin, model.Z + m_margin) ||
                               m_road.HasGap(model.FromLane, fromZ - m_margin, model.Z + m_margin));
    const bool fallsOffRail = m_road.LacksRail(model.Lane, fromZ, model.Z + m_margin);
    // The body has its new shape during the whole physics step in which a move begins.
    const float hazardsFromZ = fromZ - (isBeginning ? m_speed * Time::StepLength() : 0);
    const bool isHurt = hitsWall || fallsIntoGap || fallsOffRail || TouchesHazard(model, hazardsFromZ, now) ||
                        MissesDetourGoal(model, fromZ);

    // Comes after the checks, so the last tick of a lane change still counts both lanes.
    model.LaneChangeLeft = std::max(model.LaneChangeLeft - tick, 0.0f);
    if (model.LaneChangeLeft == 0) model.FromLane = model.Lane;
    return !isHurt;
}

void Planner::MoveVertically(Model& model, float ground) const {
    if (model.IsOnGround()) {
        // A drop of more than one unit becomes a fall; smaller steps and slopes are simply
        // followed.
        if (model.Y - ground > 1) return model.Begin(Mode::Falling);
        model.Y = ground;
        if (model.Move == Mode::Rolling && (m_road.IsRail(model.Lane, model.Z) || !KeepsRolling(model)))
            model.Begin(Mode::Running);
        return;
    }
    if (model.Move == Mode::Jumping) {
        const Curve& arc = m_tuning.m_jumpingHeight;
        // Adds only the curve's rise during this tick. The jump's starting height therefore
        // needn't be known, which matters when the runner is observed in mid-jump.
        model.Y += m_tuning.m_jumpHeight * (arc.At(model.TimeInMove) - arc.At(model.TimeInMove - tick));
        if (model.TimeInMove >= arc.EndTime()) model.Begin(Mode::Falling);
    } else if (model.Move == Mode::Falling) {
        model.VerticalSpeed -= m_tuning.m_fallingAcceleration * tick;
        model.Y += model.VerticalSpeed * tick;
    } else {
        model.Y -= m_tuning.m_slamSpeed.At(model.TimeInMove) * tick;
    }
    // This also applies to a jump on its way up, so a floor that rises to the feet ends it.
    if (model.Y > ground + 0.01f) return;
    model.Y = ground;
    model.Begin(model.Move == Mode::Slamming ? Mode::Rolling : Mode::Running);
    model.TicksUntilSwipe = std::max(model.TicksUntilSwipe, 1); // a swipe just before the landing is lost
}

// Like the game, extends a finished roll until the next overhead obstacle is passed.
bool Planner::KeepsRolling(Model& model) const {
    if (model.TimeInMove < m_tuning.m_rollingSpeedMultiplier.EndTime()) return true;
    // The end is looked up once, when the basic roll is over, and then kept. Obstacles further on
    // don't prolong the roll again.
    if (model.RollEndZ != 0) return model.Z < model.RollEndZ;
    // Two margins shorter than the assist's reach, so that the plan counts on the assist only for
    // obstacles well inside it.
    const float range = m_speed * m_tuning.m_rollUnderAssistTime - 2 * m_margin;
    for (const RoadAhead::Hazard& hazard : m_road.Hazards()) {
        const float endZ = hazard.Bounds.Max.z + bodyRadius + m_margin + m_speed * tick;
        if (!hazard.KeepsRolling || !IsInLanes(model, hazard.Bounds) || endZ < model.Z ||
            hazard.Bounds.Min.z > model.Z + range)
            continue;
        // Keeps the nearest end, since several obstacles may match and the roll lasts only until
        // the first is passed.
        if (model.RollEndZ == 0 || endZ < model.RollEndZ) model.RollEndZ = endZ;
    }
    return model.RollEndZ != 0;
}

// During a lane change the model fills both lanes.
bool Planner::IsInLanes(const Model& model, const platform::Aabb& bounds) const {
    // From lane 1 to lane 2, the body reaches from 0.4 left of lane 1's centre to 0.4 right of
    // lane 2's.
    const auto [left, right] = std::minmax(model.Lane, model.FromLane);
    return TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(left)) - bodyRadius < bounds.Max.x &&
           TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(right)) + bodyRadius > bounds.Min.x;
}

bool Planner::TouchesHazard(const Model& model, float fromZ, int now) const {
    // With the feet at 0, an obstacle whose underside is at 1.0 hits a standing body of 1.6 but
    // clears a rolling one of 0.8.
    const float top = model.Y + (model.Move == Mode::Rolling ? rollingHeight : standingHeight);
    return std::ranges::any_of(m_road.Hazards(), [&](const RoadAhead::Hazard& hazard) {
        // The bounds date from the start of the plan, so a moving hazard is shifted: at a speed of
        // -10 it has moved by -10 * 0.05 * 4 = -2 units at tick 4.
        const float moved = hazard.Speed * tick * static_cast<float>(now);
        const float reach = bodyRadius + m_margin;
        // An enemy counts only against a running model; every other move gets past it.
        return model.Z + reach > hazard.Bounds.Min.z + moved && fromZ - reach < hazard.Bounds.Max.z + moved &&
               (!hazard.IsEnemy || model.Move == Mode::Running) && model.Y < hazard.Bounds.Max.y &&
               top > hazard.Bounds.Min.y && IsInLanes(model, hazard.Bounds);
    });
}

bool Planner::MissesDetourGoal(const Model& model, float fromZ) const {
    // A detour comes first. Only a planner that wants to take one falls back to a boost when there
    // is none.
    const std::optional<platform::Aabb>& entrance =
        m_road.Detour() || m_detourGoal != DetourGoal::Take ? m_road.Detour() : m_road.Boost();
    const float reach = bodyRadius + m_margin;
    if (!entrance || model.Z + reach < entrance->Min.z || fromZ - reach > entrance->Max.z) return false;
    const bool touches = IsInLanes(model, *entrance) && model.Y < entrance->Max.y;
    // Taking the entrance means touching it in every tick that reaches it, with the lane change
    // already finished.
    if (m_detourGoal == DetourGoal::Take) return !touches || model.Lane != model.FromLane;
    return m_detourGoal == DetourGoal::Avoid && touches;
}

// Returns nothing in the states in which the runner needs no steering or takes none.
std::optional<Mode> ModeOf(State state) {
    // Several states share a mode because the model only needs to know how the body moves:
    // DashPadding counts as a roll and SpringJump as a fall. Without a mode, Observe gives no
    // model and no swipe is chosen.
    switch (state) {
    case State::Running:
    case State::RailGrinding:
    case State::RailGrindingLaneChanging:
        return Mode::Running;
    case State::Jumping:
        return Mode::Jumping;
    case State::Rolling:
    case State::DashPadding:
        return Mode::Rolling;
    case State::Falling:
    case State::SpringJump:
        return Mode::Falling;
    case State::Slamming:
        return Mode::Slamming;
    default:
        return std::nullopt;
    }
}

std::optional<Model> Observe(const Character& runner) {
    const MainTrackMovementController& movement = runner.MainTrackMovementController();
    const std::optional<Mode> move = ModeOf(movement.CurrentState());
    if (!move || Dashing::IsDashing() || !runner.EnableInput() || !RoadAhead::RunsAlongZ(runner))
        return std::nullopt;
    const TrackRunner& lanes = *runner.TrackRunner();
    const glm::vec3 position = runner.CharacterRigidBody()->Position();
    // TicksUntilSwipe stays 0, because Step and TrySwipe wait out the interval before they plan.
    Model model{.Move = *move, .TimeInMove = movement.TimeInState(), .Z = position.z, .Y = position.y};
    // A displacement of -0.1 in a step of 0.02 seconds would give -5 units per second.
    model.VerticalSpeed = runner.CharacterRigidBody()->Displacement().y / Time::StepLength();
    model.Lane = model.FromLane = static_cast<int>(lanes.GetCurrentLane());
    if (lanes.ChangingLanes()) {
        model.Lane = static_cast<int>(lanes.GetTargetLane());
        // Only the unfinished share is left: at a progress of 0.75, a change of 0.2 seconds has
        // 0.05 to go.
        model.LaneChangeLeft =
            LaneChangeTime(movement.Parameters(), runner.isOnRails()) * (1 - lanes.ChangingLaneProgress());
    }
    return model;
}

// An optional swipe has to pass with the widest margin that ChooseSwipe tries. Each call makes a
// new planner, since visited states must not carry over.
bool IsSafe(Direction swipe, const RoadAhead& road, const Character& runner, const Model& model) {
    return Planner(road, runner, 0.1f, DetourGoal::Ignore).Allows(model, swipe);
}

// Returns a swipe that is not needed but gains something: it attacks the enemy in the way, or changes to a
// lane with more rings and power-ups.
std::optional<Direction> ChooseSwipeToPrize(const RoadAhead& road, const Character& runner,
                                            const Model& model) {
    if (!model.IsOnGround() || model.Lane != model.FromLane) return std::nullopt;
    const float reach = 0.5f * runner.CurrentActualSpeed();
    const bool canAttack = std::ranges::any_of(road.Hazards(), [&](const RoadAhead::Hazard& hazard) {
        const float side = TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(model.Lane));
        return hazard.IsEnemy && hazard.Bounds.Min.x < side && hazard.Bounds.Max.x > side &&
               hazard.Bounds.Min.z > model.Z && hazard.Bounds.Min.z < model.Z + reach;
    });
    // From a run this swipe starts a roll, and an enemy does not hurt a rolling model.
    if (canAttack && model.Move == Mode::Running && IsSafe(Direction::Down, road, runner, model))
        return Direction::Down;

    const std::array<float, 3> prizes = RoadAhead::CountPrizes(runner);
    const auto richest = static_cast<int>(std::ranges::max_element(prizes) - prizes.begin());
    // With 2 prizes in this lane, another needs at least 5. The test also fails when the current
    // lane is itself the richest.
    if (prizes.at(richest) < prizes.at(model.Lane) + 3) return std::nullopt;
    const Direction swipe = richest < model.Lane ? Direction::Left : Direction::Right;
    return IsSafe(swipe, road, runner, model) ? std::optional(swipe) : std::nullopt;
}

} // namespace

std::optional<Direction> Autopilot::ChooseSwipe(const Character& runner) const {
    const std::optional<Model> model = Observe(runner);
    if (!model) return std::nullopt;
    const RoadAhead road = KnownRoad(runner);
    const DetourGoal wanted = m_takesDetours ? DetourGoal::Take : DetourGoal::Avoid;
    // The margins shrink before the goal is dropped, so an entrance is given up only if no margin
    // allows for it. The second round then starts again with the full margin.
    for (const DetourGoal goal : {wanted, DetourGoal::Ignore}) {
        for (const float margin : {0.1f, 0.05f, 0.0f}) {
            Planner planner(road, runner, margin, goal);
            if (!planner.Plan(*model)) continue;
            // A plan without a first swipe means that waiting is fine, which leaves room for
            // prizes. Near a detour they are skipped, because IsSafe ignores the detour goal.
            if (planner.FirstSwipe() || !m_seeksPrizes || road.Detour()) return planner.FirstSwipe();
            return ChooseSwipeToPrize(road, runner, *model);
        }
        // Without an entrance the goal changes nothing, so a second round would fail in the same
        // way.
        if (!road.Detour() && !road.Boost()) break;
    }
    return std::nullopt;
}

RoadAhead Autopilot::KnownRoad(const Character& runner) const {
    RoadAhead road(runner);
    if (m_sight) m_sight->Limit(road);
    return road;
}

void Autopilot::Step() {
    const Character* runner = Team::RunningCharacter();
    // Called even without a runner, so that a key held during a ride is released.
    SwingOnTether(runner && runner->isOnGrapplex());
    if (runner && ChooseRunner()) return;
    // Must come before ChooseSwipe, which limits the road through the same m_sight.
    if (runner && m_sight) m_sight->Look(*runner);
    const bool isReady =
        runner && !runner->isOnGrapplex() && Time::Real() - m_lastSwipe >= ticksBetweenSwipes * tick;
    const std::optional<Direction> swipe = isReady ? ChooseSwipe(*runner) : std::nullopt;
    if (!swipe) return m_game.RunFrame();
    m_lastSwipe = Time::Real();
    m_game.Swipe(*swipe);
}

// On false no frame has run, so a caller that keeps trying must call Step in between to move the
// game on.
bool Autopilot::TrySwipe(TouchDriver::Direction direction) {
    const Character* runner = Team::RunningCharacter();
    const std::optional<Model> model = runner ? Observe(*runner) : std::nullopt;
    if (!model || Time::Real() - m_lastSwipe < ticksBetweenSwipes * tick ||
        !IsSafe(direction, KnownRoad(*runner), *runner, *model))
        return false;
    m_lastSwipe = Time::Real();
    m_game.Swipe(direction);
    return true;
}

// Swings from side to side.
void Autopilot::SwingOnTether(bool isRiding) {
    if (isRiding) {
        // Changes sides with each whole second of scaled time: right from 0 to 1, left from 1 to
        // 2. The exchange below presses the key only when the side changes.
        const Direction side = static_cast<int>(Time::Scaled()) % 2 ? Direction::Left : Direction::Right;
        if (std::exchange(m_heldKey, side) != side) m_game.HoldKey(side);
    } else if (std::exchange(m_heldKey, std::nullopt)) {
        m_game.ReleaseKey();
    }
}

// Picks the left member, the right member and the runner in turn. Returns false if no choice is due.
bool Autopilot::ChooseRunner() {
    const Team& team = *Team::Instance();
    if (team.TeamSwapState() != Team::SwapState::Selecting || team.SelectedSlot() != Team::UnselectedIndex)
        return false;
    m_game.WaitForPages();
    // The counter rises before the button is known to be visible, so a hidden one is passed over
    // and the next step tries another.
    const char* button = std::array{"lane0", "lane2", "lane1"}[m_choices++ % 3];
    if (!m_game.IsVisible(button)) return false;
    m_game.Tap(button);
    return true;
}

void Autopilot::PlayFor(double seconds) {
    const double end = Time::Real() + seconds;
    // The condition comes true a second before the timeout, so a normal end does not raise the
    // error.
    PlayUntil([&] { return Time::Real() >= end; }, seconds + 1);
}

void Autopilot::PlayUntil(const std::function<bool()>& condition, double timeout) {
    const double end = Time::Real() + timeout;
    // The end of the run also stops the loop, without an error, so a caller can't take a return as
    // proof that the condition came true.
    while (GameFlow::RunInProgress() && !condition()) {
        if (Time::Real() > end) throw platform::Error("The autopilot's condition did not come true in time");
        Step();
    }
}
