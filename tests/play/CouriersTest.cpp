#include "platform/text/Parse.h"
#include "profile/PlayerStateWriter.h"
#include "tests/play/MeasuredRuns.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iomanip>

namespace {

using namespace Zephrun;
using Courier = CharacterDefines::Type;

// Starts a new player's game with this courier alone.
void StartWith(GameDriver& game, Courier courier, int32_t level) {
    game.Start();
    GameDriver::SetTeam(Courier::None, courier, Courier::None);
    PlayerStateWriter writer("Setting the test's upgrade level");
    writer.PlayerState.SetCharacterState(courier, {.UpgradableLevel = level});
    writer.Dispose();
}

Yield PlayWell(Courier courier, int32_t level, int seed, double seconds, std::string_view road = {}) {
    GameDriver game(seed);
    if (!road.empty()) game.SetRoad(road);
    StartWith(game, courier, level);
    return PlayWell(game, seconds);
}

Yield PlayCasually(Courier courier, int32_t level, int seed) {
    GameDriver game(seed);
    StartWith(game, courier, level);
    return PlayCasually(game, seed);
}

// Each courier is compared with Fenlo, whose ability needs a death, on a short road that repeats.
TEST(Couriers, EachIsTheBestAtSomething) {
    const auto play = [](Courier courier) {
        return PlayWell(courier, 0, 1, 60, R"(
            <segment name="A-1">
              <use template="track/crab" m_lane="Left" Distance="8"/><use template="track/bee" m_lane="Right" Distance="20"/>
            </segment>
            <segment name="A-1">
              <obstacle m_type="Mine" m_lane="Middle" Distance="14"/><obstacle m_type="Mine" m_lane="Left" Distance="20"/>
              <use template="track/rings" m_lane="Right" Distance="5" Length="20"/>
            </segment>
            <segment name="A-1">
              <use template="track/rings" m_lane="Left" Distance="5" Length="20"/>
              <use template="track/hoop" m_lane="Middle" Distance="15"/>
            </segment>
            <segment name="A-1">
              <use template="track/orbs" m_lane="Left" Distance="5"/><use template="track/orbs" m_lane="Middle" Distance="5"/>
              <use template="track/orbs" m_lane="Right" Distance="5"/>
            </segment>)");
    };
    const Yield plain = play(Courier::Fenlo);
    for (const auto& [courier, strength, factor] : {std::tuple(Courier::Brakka, "enemies", 1.5),
                                                    {Courier::Pella, "combo points", 3.0},
                                                    {Courier::Wyndie, "rings", 1.1},
                                                    {Courier::Crocan, "enemies", 1.5},
                                                    {Courier::Umbrik, "mines", 1.5}}) {
        const Yield yield = play(courier);
        EXPECT_GE(yield.at(strength), factor * plain.at(strength)) << EnumName(courier) << ": " << strength;
        EXPECT_GT(yield.at("score"), plain.at("score")) << EnumName(courier);
    }
}

// ZEPHRUN_COURIER_RUNS=8 ./test --optimised play Couriers plays that many runs with each courier, at the
// lowest and the highest upgrade level, and writes their averages to build/couriers.txt.
TEST(Couriers, LongComparison) {
    const char* value = std::getenv("ZEPHRUN_COURIER_RUNS");
    const int runs = ParseNumber<int>(value ? value : "").value_or(0);
    if (runs <= 0) GTEST_SKIP() << "only on request";
    std::ofstream table("build/couriers.txt");
    table << std::fixed << std::setprecision(0);
    const auto compare = [&](std::string_view player, int32_t level, const auto& play) {
        for (int id = 0; id < 7; ++id) {
            const Courier courier = CharacterDefines::GetCharacterTypeFromID(id);
            table << player << ", level " << level << ", " << EnumName(courier) << ":";
            Yield sum;
            for (int seed = 1; seed <= runs; ++seed) {
                for (const auto& [name, amount] : play(courier, level, seed)) sum[name] += amount;
            }
            for (const auto& [name, amount] : sum) table << "  " << name << " " << amount / runs;
            table << std::endl;
        }
    };
    for (const int32_t level : {0, 14}) {
        compare("good player", level, [](Courier courier, int32_t courierLevel, int seed) {
            return PlayWell(courier, courierLevel, seed, 200);
        });
        compare("beginner", level, PlayCasually);
    }
}

} // namespace
