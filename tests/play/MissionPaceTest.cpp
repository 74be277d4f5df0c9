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
        const bool wasRunning = std::exchange(m_isRunning, GameFlow::IsRunInProgress());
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

    std::vector<Goal> m_goals;
    bool m_isRunning = false;
};

// A few runs depend on luck, so they only show that nobody gets stuck in chain A. For the real limits, ten
// runs in chain A and twenty in chain B with its rarer goals, call
//     ZEPHRUN_MISSION_RUNS=60 ./test --optimised MissionPace
// It also writes how many runs each mission takes to build/mission_pace.txt.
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
    table << std::fixed << std::setprecision(1) << "runs    target   a run    best  mission\n";
    for (const auto& [mission, target, gains] : m_goals) {
        const double average = std::accumulate(gains.begin(), gains.end(), 0.0) / runs;
        const auto best = static_cast<double>(std::ranges::max(gains));
        const auto successes =
            static_cast<double>(std::ranges::count_if(gains, std::bind_front(std::less_equal(), target)));
        table << std::setw(4) << (mission->m_InOneRun ? runs / successes : target / average) << std::setw(10)
              << target << std::setw(8) << average << std::setw(8) << best << "  " << mission->Name() << "\n";

        if (!isMeasured && !mission->m_IsChainA) continue;
        const int limit = isMeasured && mission->m_IsChainA ? 10 : 20;
        // In fewer runs, the best one is less good too.
        const double reached =
            mission->m_InOneRun ? best * std::max(1.0, 1.0 * limit / runs) : average * limit;
        EXPECT_GE(reached, target) << mission->Name() << " takes more than " << limit << " runs";
    }
}

} // namespace
