#include "tests/Film.h"
#include "content/scoring/Dashing.h"
#include "platform/text/Parse.h"
#include "shell/flow/GameFlow.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "tests/TutorialPlayer.h"

namespace {

using namespace Zephrun;

// Parts of the names of harmless pops.
constexpr std::string_view knownPops[] = {
    // The run ends when the player quits, and the empty meter lies below the shade of the pause page.
    "pause: ingame HUD/SafeZone/meter/lit"};

// In cells. A change of the road's data brings other small coincidences, so there only large pops count.
constexpr int largePop = 24;

class FilmedPlay : public RunTest {
protected:
    void RunFrame() override {
        RunTest::RunFrame();
        if (m_isFilming) m_film.Shoot();
    }
    // ZEPHRUN_FILM_SECONDS=600 makes a long film of the real road or the storm.
    static double Seconds() {
        const char* setting = std::getenv("ZEPHRUN_FILM_SECONDS");
        return ParseNumber<double>(setting ? setting : "").value_or(usualSeconds);
    }
#ifdef __SANITIZE_ADDRESS__
    static constexpr double usualSeconds = 5;
#else
    static constexpr double usualSeconds = 60;
#endif

    void PlayWithDashes() {
        Autopilot autopilot(*this);
        const double end = Time::Real() + Seconds();
        for (; Time::Real() < end && GameFlow::RunInProgress(); autopilot.Step()) {
            Dashing::Instance()->IncreaseCharge(0.1f); // a dash about every 17 s
            Dashing::Instance()->RequestDash();
        }
    }

    Film m_film{testing::UnitTest::GetInstance()->current_test_info()->name()};
    bool m_isFilming = false;
};

TEST_F(FilmedPlay, Moves) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "takes minutes under the sanitisers";
#endif
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Low" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"><use template="track/crab" m_lane="Left" Distance="15"/>
                   <use template="track/crab" m_lane="Right" Distance="15"/>
                   <obstacle m_type="High" m_lane="Left" Distance="25"/></segment>
               <segment name="A-3"><obstacle m_type="Low" m_lane="Left" Distance="15"/>
                   <obstacle m_type="High" m_lane="Right" Distance="25"/></segment>
               <segment name="A-4"><use template="track/spring" m_lane="Left" Distance="15"/></segment>
               <segment name="A-5"/>)");
    m_isFilming = true;
    Start();
    SetPremiumRings(1000);
    SetReviveChoice(ReviveChoice::Pay);
    StartRun();
    RunTo(10);
    Swipe(Direction::Up);
    RunTo(30);
    Swipe(Direction::Down);
    RunFor(1);
    Swipe(Direction::Left); // into crabs and hurdles
    RunFor(12);
    Swipe(Direction::Right);
    Tap("pause");
    RunFor(1);
    Tap("resume");
    RunFor(3);
    Dashing::Instance()->RequestInstantDash();
    RunFor(9);
    Movement().ForceDeath();
    RunFor(5);
    Tap("pause");
    WaitForPages();
    Tap("quit");
    WaitForResults();
    RunFor(3);
    StartRun();
    SetReviveChoice(ReviveChoice::GiveUp);
    Movement().ForceDeath();
    WaitForResults();
    RunFor(4);
    TapAndWait("continue");
    RunFor(2);
    EXPECT_EQ(m_film.Report(knownPops), "");
}

TEST_F(FilmedPlay, Road) {
    Start();
    SetFullTeam();
    SetJunctionInterval(15);
    StartRun();
    m_isFilming = true;
    PlayWithDashes();
    EXPECT_EQ(m_film.Report(knownPops, largePop), "");
}

TEST_F(FilmedPlay, Lessons) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "takes minutes under the sanitisers";
#endif
    PlayTutorial();
    Start();
    StartRun();
    m_isFilming = true;
    TutorialPlayer(*this).Finish();
    EXPECT_EQ(m_film.Report(knownPops), "");
}

TEST_F(FilmedPlay, Storm) {
    Start();
    m_isFilming = true;
    StartEventRun(MakeEventWith("boss", "vorbek"));
    PlayWithDashes();
    EXPECT_EQ(m_film.Report(knownPops, largePop), "");
}

} // namespace
