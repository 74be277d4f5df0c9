#include "content/sprites/SpriteDatabase.h"
#include "platform/text/Parse.h"
#include "tests/play/MeasuredRuns.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iomanip>

namespace {

using namespace Zephrun;

// The averages over runs with the same seeds for each companion. No companion flies along if `name` is empty.
Yield AverageYield(const std::string& name, int level, bool isGoodPlayer, int runs) {
    using Courier = CharacterDefines::Type;
    Yield average;
    for (int seed = 1; seed <= runs; ++seed) {
        GameDriver game(seed);
        game.Start();
        GameDriver::SetTeam(Courier::Fenlo, Courier::Velko, Courier::None);
        if (!name.empty()) GameDriver::EquipSprite(name, GameDriver::SpriteType::Durable, level);
        for (const auto& [what, amount] : isGoodPlayer ? PlayWell(game, 200) : PlayCasually(game, seed))
            average[what] += amount / runs;
    }
    return average;
}

// ZEPHRUN_COMPANION_RUNS=25 ./test --optimised CompanionStrength plays that many runs with each companion, at
// its lowest and its highest level, and writes to build/companions.txt how much more they bring than runs
// without one. ZEPHRUN_COMPANIONS="nova penny" only plays with these.
TEST(CompanionStrength, LongComparison) {
    const char* value = std::getenv("ZEPHRUN_COMPANION_RUNS");
    const int runs = ParseNumber<int>(value ? value : "").value_or(0);
    if (runs <= 0) GTEST_SKIP() << "only on request";
    const char* chosen = std::getenv("ZEPHRUN_COMPANIONS");
    std::vector<std::string> names;
    if (std::istringstream list(chosen ? chosen : ""); chosen) {
        names.assign(std::istream_iterator<std::string>(list), {});
    } else {
        GameDriver game;
        game.Start();
        for (const SpriteDefinition& sprite : SpriteDatabase::GetAllEnabledDurableSprites())
            names.push_back(sprite.Name);
    }
    std::ofstream table(chosen ? "build/companions_" + names.at(0) + ".txt" : "build/companions.txt");
    table << std::fixed << std::setprecision(1);
    for (const bool isGoodPlayer : {false, true}) {
        table << (isGoodPlayer ? "good player" : "beginner") << ", alone:";
        const Yield plain = AverageYield("", 0, isGoodPlayer, runs);
        for (const auto& [what, amount] : plain) table << "  " << what << " " << amount;
        table << std::endl;
        for (const std::string& name : names) {
            for (const int level : {0, 14}) {
                table << name << ", level " << level + 1 << ":";
                for (const auto& [what, amount] : AverageYield(name, level, isGoodPlayer, runs)) {
                    if (plain.at(what) > 0)
                        table << "  " << what << " " << std::showpos << 100 * (amount / plain.at(what) - 1)
                              << std::noshowpos << "%";
                }
                table << std::endl;
            }
        }
    }
}

} // namespace
