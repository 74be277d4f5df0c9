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

class FilmedPlay : public RunTest {
protected:
    void RunFrame() override {
        RunTest::RunFrame();
        m_film.Shoot();
    }
    // Until the results page, or until the time is over.
    static double Seconds(double usual) {
        const char* setting = std::getenv("ZEPHRUN_FILM_SECONDS");
        return ParseNumber<double>(setting ? setting : "").value_or(usual);
    }

    Film m_film{testing::UnitTest::GetInstance()->current_test_info()->name()};
};

TEST_F(FilmedPlay, Moves) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Low" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"><use template="track/crab" m_lane="Left" Distance="15"/>
                   <use template="track/crab" m_lane="Right" Distance="15"/>
                   <obstacle m_type="High" m_lane="Left" Distance="25"/></segment>
               <segment name="A-3"><obstacle m_type="Low" m_lane="Left" Distance="15"/>
                   <obstacle m_type="High" m_lane="Right" Distance="25"/></segment>
               <segment name="A-4"><use template="track/spring" m_lane="Left" Distance="15"/></segment>
               <segment name="A-5"/>)");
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
}

TEST_F(FilmedPlay, Road) {
    Start();
    SetFullTeam();
    SetJunctionInterval(15);
    StartRun();
    Autopilot autopilot(*this);
    const double end = Time::Real() + Seconds(60);
    for (double lastDash = 0; Time::Real() < end && GameFlow::IsRunInProgress(); autopilot.Step()) {
        if (Time::Scaled() < lastDash + 17) continue;
        lastDash = Time::Scaled();
        Dashing::Instance()->RequestInstantDash();
    }
}

TEST_F(FilmedPlay, Lessons) {
    PlayTutorial();
    Start();
    StartRun();
    TutorialPlayer(*this).Finish();
}

TEST_F(FilmedPlay, Storm) {
    Start();
    StartEventRun(MakeEventWith("boss", "vorbek"));
    Autopilot(*this).PlayFor(Seconds(40));
}

} // namespace
