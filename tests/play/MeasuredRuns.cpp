/*
 * Plays a single run through a GameDriver and returns its results as named numbers. A run is
 * played either by the autopilot, which also dashes and attacks whenever it can, or by a seeded
 * casual player. Both start the run themselves and read the figures as the last step, from the
 * singletons that the run has filled.
 */
#include "tests/play/MeasuredRuns.h"

#include "content/placeables/Enemy.h"
#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/CasualPlayer.h"

#include <gtest/gtest.h>

using namespace Zephrun;

namespace {

// Reads the counters as they stand at the call, so it has to come after the play and before
// anything resets them.
Yield CurrentYield() {
    using enum PlayerStats::Stat;
    const Scoring& scoring = *Scoring::Instance();
    const auto comboPoints = scoring.GetTotalScoreFromCriteria(Scoring::ScoreCriteria::Combo);
    Yield yield{{"score", static_cast<double>(scoring.GetTotalScore())},
                {"combo points", static_cast<double>(comboPoints)},
                {"longest combo", Combo::Instance()->MaxComboAmountThisRun()}};
    // The first entry spells out std::pair because the braced ones cannot give the list its
    // element type.
    for (const auto& [name, stat] : {std::pair("metres", DistanceRun_Run),
                                     {"dashes", UsedDash_Run},
                                     {"dashed metres", DashDistance_Run},
                                     {"tethers", UsedGrapplex_Run},
                                     {"tether metres", GrapplexDistance_Run},
                                     {"magnets", CollectedMagnet_Run},
                                     {"shields", CollectedShield_Run},
                                     {"doublers", CollectedScoreDoubler_Run},
                                     {"junctions", Junctions_Run},
                                     {"enemies", EnemiesDestroyed_Run},
                                     {"mines", MinesDestroyed_Run},
                                     {"rings", RingsCollected_Run},
                                     {"banked rings", RingsBanked_Run},
                                     {"free revives", FreeCharacterAbilityRevive_Run}})
        yield[name] = static_cast<double>(PlayerStats::GetStat(stat));
    return yield;
}

// Makes the move that sets off the running courier's attack, if that is safe. Returns the seconds until the
// next one.
double Attack(Autopilot& autopilot) {
    using Courier = CharacterDefines::Type;
    using enum TouchDriver::Direction;
    const Character& runner = *Team::RunningCharacter();
    // Looks from the runner's current position along its forward direction, in any lane.
    const auto isEnemyWithin = [&](float reach) {
        std::vector<Enemy*> enemies;
        Enemy::GetEnemiesWithinArc(runner.CurrentPosition(), runner.Owner().Forward(), 40, reach,
                                   TrackPiece::Lane::Any, enemies);
        return !enemies.empty();
    };
    // In the air, the swipe would end a jump, perhaps just before the ledge that it was for.
    const auto roll = [&] { return !runner.isInAir() && autopilot.TrySwipe(Down); };
    // A result of 0 means that nothing was swiped, so the caller may ask again on its next pass.
    switch (Team::Instance()->CurrentCharacterType()) {
    case Courier::Brakka:
        // This attack takes two calls. On the ground it swipes up and returns 0.2; the call after
        // that finds the runner in the air, swipes down and returns 0.8. If no enemy is within 20
        // by then, the second swipe is left out.
        if (!isEnemyWithin(20)) return 0;
        if (!runner.isInAir()) return autopilot.TrySwipe(Up) ? 0.2 : 0;
        return autopilot.TrySwipe(Down) ? 0.8 : 0;
    case Courier::Crocan:
        return isEnemyWithin(38) && roll() ? 1.5 : 0;
    case Courier::Umbrik:
        return roll() ? 1.5 : 0;
    default:
        return 0;
    }
}

} // namespace

// Returns when the run ends or the seconds are up, whichever is first, so the run may still be in
// progress afterwards.
Yield PlayWell(GameDriver& game, double seconds) {
    game.StartRun();
    Autopilot autopilot(game);
    autopilot.SetSeeksPrizes(true);
    const double end = Time::Real() + seconds;
    double nextAttack = 0;
    while (GameFlow::RunInProgress() && Time::Real() < end) {
        // A charged dash goes before an attack. Attacks also wait while a dash or a tether is
        // under way.
        if (Dashing::Instance()->CurrentState() == Dashing::State::Charged && Dashing::Instance()->CanDash())
            for (int tap = 0; tap < 2; ++tap) game.TapAt(Screen::Size() / 2);
        else if (Time::Real() >= nextAttack && !Dashing::IsDashing() &&
                 !Team::RunningCharacter()->isOnGrapplex())
            nextAttack = Time::Real() + Attack(autopilot);
        // Runs on every pass, also after a tap or an attack, so the autopilot keeps steering.
        autopilot.Step();
    }
    // Does not abort on errors, so the caller still gets the figures.
    EXPECT_EQ(game.TakeErrors(), std::vector<std::string>());
    return CurrentYield();
}

// Has no time limit, unlike PlayWell, and leaves the errors untaken.
Yield PlayCasually(GameDriver& game, int seed) {
    game.StartRun();
    CasualPlayer(game, seed).FinishRun();
    return CurrentYield();
}
