#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/text/Parse.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "tests/SwapTest.h"

#include <random>

namespace {

using namespace Zephrun;

class SwapSoak : public SwapTest {
protected:
    SwapSoak() : SwapTest(GTEST_FLAG_GET(random_seed) + 1) {} // fixed unless --gtest_random_seed is given

    int Draw(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }
    // Between 0 and `seconds`, and often very short.
    double DrawTime(double seconds) { return seconds * std::pow(Draw(1000) / 1000.0, 3); }

    void StartWithRandomTeam() {
        std::array team{Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan};
        std::ranges::shuffle(team, m_random);
        const int empty = Draw(4);
        SetTeam(empty == 0 ? None : team[0], team[1], empty == 2 ? None : team[2]);
        StartRun();
    }

    // Plays a swap from its start. Returns false if the run was quit.
    bool PlaySwap() {
        constexpr double never = 1000, lineUpTime = 2, longestSwap = 25;
        const double choiceTime = lineUpTime + DrawTime(12); // the page times out after 10 s
        double interruption = Draw(3) == 0 ? (choiceTime + 2.5) * Draw(1000) / 1000 : never;
        for (const double start = Time::Real(); TheTeam().TeamSwapState() != SwapState::None; RunFrame()) {
            const double time = Time::Real() - start;
            if (time > longestSwap) throw std::runtime_error("The swap hangs on " + ScreenText());
            if (time > choiceTime) TapRandomCard();
            if (time < interruption) continue;
            interruption = never;
            PauseSystem::Instance()->RequestPause(true);
            RunFor(DrawTime(2));
            WaitForPages();
            const bool quits = Draw(2);
            Tap(quits ? "quit" : "resume");
            if (quits) return false;
        }
        return true;
    }

private:
    // The taps go on after the choice, when they must not count.
    void TapRandomCard() { TapAt({126 + 234 * Draw(3), 200}); }

    std::mt19937 m_random{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

// ZEPHRUN_SOAK_SWAPS=200 makes this the long soak.
TEST_F(SwapSoak, NoSwapHangsWheneverThePlayerChoosesPausesOrQuits) {
    const char* setting = std::getenv("ZEPHRUN_SOAK_SWAPS");
    const int swaps = ParseNumber<int>(setting ? setting : "").value_or(6);
    PrepareTeam(None, Velko, None);
    int quits = 0;
    for (int swap = 0; swap < swaps; ++swap) {
        SCOPED_TRACE("swap " + std::to_string(swap));
        SetFrameRate(60);
        if (!GameFlow::RunInProgress()) StartWithRandomTeam();
        SetFrameRate(std::array{20, 30, 60, 60, 120}[Draw(5)]);
        EnterTunnel();
        if (PlaySwap()) {
            LeaveTunnel();
            ASSERT_TRUE(Runner().NearMissDetector()) << "a side model runs";
            ASSERT_TRUE(Runner().EnableInput() && IsCameraOn() && IsVisible("pause"));
            ASSERT_LT(glm::distance(Runner().CurrentPosition(), Runner().TrackRunner()->Position()), 1);
            ASSERT_LE(Scenes::FindAll<Character>().size(), Team::Slots);
        } else {
            ++quits;
            WaitForResults();
        }
        ASSERT_EQ(TakeErrors(), std::vector<std::string>{});
    }
    std::cout << swaps << " swaps, of which " << quits << " were quit\n";
}

} // namespace
