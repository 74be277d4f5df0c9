#include "content/sprites/DurableSprite.h"
#include "platform/text/Parse.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "shell/flow/GameFlow.h"
#include "tests/CasualPlayer.h"
#include "tests/GameTest.h"

#include <fstream>
#include <iomanip>
#include <limits>
#include <numeric>

namespace {

using namespace Zephrun;

// Lets all missions of both chains count at the same time, to find out how many runs each one takes.
class MissionPace : public GameTest {
protected:
    struct Goal {
        Ref<Mission> Subject;
        int32_t Target;
        std::vector<int64_t> Gains; // the most that each run has counted
    };

    MissionPace() : GameTest(GTEST_FLAG_GET(random_seed) + 1) { SetFrameRate(30); }

    // Two couriers, of which Velko has reached level 4, and an evolved companion. It only makes shields last
    // longer, so it does not help much.
    void StartWithATeam() {
        Start();
        PlayerStateWriter writer("Buying and upgrading the test's couriers");
        writer.PlayerState.SetCharacterUnlocks(PlayerState::Instance()->CharacterUnlocks |
                                               1 << CharacterDefines::GetCharacterID(Courier::Fenlo));
        writer.PlayerState.SetCharacterState(Courier::Velko, {.UpgradableLevel = 3});
        writer.Dispose();
        SetTeam(Courier::Fenlo, Courier::Velko, Courier::None);
        EquipSprite("penny", SpriteType::Consumable); // leaves the left slot free again after the first run
        EquipSprite("bastion", SpriteType::Durable, static_cast<int>(DurableSprite::TeenLevelStart));
    }

    void CountAllMissions() {
        for (Mission* mission : Scenes::FindAll<Mission>(Object::Include::Inactive)) {
            if (mission->m_IsFTUEMission) continue;
            // None may be completed, because it would stop counting.
            const int32_t target =
                std::exchange(mission->m_NumericalTarget, std::numeric_limits<int32_t>::max());
            m_goals.push_back({mission, target, {}});
        }
    }

    void RunFrame() override {
        GameTest::RunFrame();
        const bool wasRunning = std::exchange(m_isRunning, GameFlow::RunInProgress());
        if (!m_isRunning && !wasRunning) return;
        for (auto& [mission, target, gains] : m_goals) {
            if (!wasRunning) {
                mission->StartMission();
                mission->m_progress = 0;
                gains.push_back(0);
            }
            gains.back() = std::max(gains.back(), mission->CalculateProgress());
            if (!m_isRunning) mission->EndRun();
        }
    }

    // The player works on jumps, changes of lane and rolls only if a current mission asks for them, so each
    // has its turn. Every fourth run includes what the player can simply decide to use.
    void PrepareRun(int run) {
        // Their positions in the two chains. At -1 there is no mission.
        constexpr std::pair<int, int> currentMissions[] = {{2, -1}, {-1, 0}, {-1, 2}};
        const auto [missionA, missionB] = currentMissions[run % std::size(currentMissions)];
        PlayerStateWriter writer("Choosing the current missions");
        MissionManager::Instance()->SetFTUEMission(-1, writer);
        writer.PlayerState.SetChainAMission(missionA);
        writer.PlayerState.SetChainBMission(missionB);
        writer.Dispose();
        MissionManager::Instance()->UpdateIndicies(MissionManager::BothChains);

        const bool usesEverything = run % 4 == 3;
        if (usesEverything) EquipSprite("penny", SpriteType::Consumable);
        SetPremiumRings(2);
        SetReviveChoice(usesEverything ? ReviveChoice::Pay : ReviveChoice::GiveUp);
    }

    // Returns how many runs a player needs who gets the mission before run `start`. After the last run, the
    // first one follows again.
    static int CountRunsNeeded(const Goal& goal, int64_t target, int start) {
        constexpr int tooMany = 100;
        int64_t progress = 0;
        for (int run = 0; run < tooMany; ++run) {
            const int64_t gain = goal.Gains[static_cast<std::size_t>(start + run) % goal.Gains.size()];
            progress = goal.Subject->m_InOneRun ? gain : progress + gain;
            if (progress >= target) return run + 1;
        }
        return tooMany;
    }

    std::vector<Goal> m_goals;
    bool m_isRunning = false;
};

// A few runs only show that nobody gets stuck in chain A. To measure chain B too, whose goals are rarer, and
// to write how many runs each mission takes to build/mission_pace.txt, call
//     ZEPHRUN_MISSION_RUNS=60 ./test --optimised MissionPace
TEST_F(MissionPace, LetsABeginnerFinishEveryMission) {
    const char* wish = std::getenv("ZEPHRUN_MISSION_RUNS");
    const int longPlay = ParseNumber<int>(wish ? wish : "").value_or(0);
    const int runs = longPlay > 0 ? longPlay : 8;
    const bool isMeasured = runs >= 40;
    StartWithATeam();
    CountAllMissions();
    CasualPlayer player(*this, static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
    for (int run = 0; run < runs; ++run) {
        PrepareRun(run);
        player.PlayRun();
    }

    std::ofstream table;
    if (longPlay > 0) table.open("build/mission_pace.txt");
    table << std::fixed << std::setprecision(1) << "runs   worst    target   a run  mission\n";
    for (const Goal& goal : m_goals) {
        const Mission& mission = *goal.Subject;
        // A few runs depend on luck, so half of the target is enough in them.
        const int64_t target = isMeasured ? goal.Target : (goal.Target + 1) / 2;
        const int limit = mission.m_IsChainA ? 10 : 50;
        int sum = 0, worst = 0, late = 0;
        for (int start = 0; start < runs; ++start) {
            const int needed = CountRunsNeeded(goal, target, start);
            sum += needed;
            worst = std::max(worst, needed);
            late += needed > limit;
        }
        table << std::setw(4) << 1.0 * sum / runs << std::setw(8) << worst << std::setw(10) << goal.Target
              << std::setw(8) << std::accumulate(goal.Gains.begin(), goal.Gains.end(), 0.0) / runs << "  "
              << mission.Name() << "\n";
        if (mission.m_IsChainA || isMeasured) {
            EXPECT_LE(late, runs / 10) << mission.Name() << " takes too long";
        }
    }
}

} // namespace
