#include "content/sprites/SpriteFollow.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/intro/Cutscene.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

class IntroWatcher : public Component {
    REFLECTED
public:
    std::vector<float> Lengths; // of the intros that have finished, in seconds

protected:
    void OnCreate() override {
        PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
        PQEventDispatch::RegisterInterest(EventNames::CutsceneFinished, this);
    }
    void OnFrame() override { m_elapsed += Time::Delta(); }

private:
    void Event_StartRunning() { m_elapsed = 0; }
    void Event_CutsceneFinished() { Lengths.push_back(m_elapsed); }

    float m_elapsed = 0;
};
DESCRIBE(IntroWatcher, Component, Event_StartRunning, Event_CutsceneFinished)

class Intro : public RunTest {
protected:
    void StartGame() {
        SetRoad(PlainRoad);
        Start();
        m_watcher = &Object::Make("watcher").Add<IntroWatcher>();
    }
    void PlayAgain() {
        Runner().KillPlayer();
        WaitForResults();
        BeginRun();
        RunUntil([] { return CameraStateMachine::IsInState(CameraStates::IntroCutscene); });
    }
    static float CameraAhead() {
        return CameraController::FindMainCamera()->Owner().Position().z - Runner().CurrentPosition().z;
    }

    Ref<IntroWatcher> m_watcher;
};

TEST_F(Intro, IsLongOnceAndThenSwingsQuicklyFromTheFrontToTheBack) {
    StartGame();
    StartRun();
    PlayAgain();
    RunFrame();
    EXPECT_GT(CameraAhead(), 2);
    EXPECT_EQ(Movement().CurrentState(), State::PerformingIntro);
    RunUntil([] { return Movement().CurrentState() == State::Running; }, 4);
    EXPECT_LT(CameraAhead(), -4);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
    EXPECT_EQ(Scenes::FindFirst<Cutscene>(), nullptr);
    ASSERT_EQ(m_watcher->Lengths.size(), 2u);
    EXPECT_NEAR(m_watcher->Lengths[0], 3.6f, 0.1f);
    EXPECT_NEAR(m_watcher->Lengths[1], 1.6f, 0.1f);
}

TEST_F(Intro, WaitsDuringAPauseAndEndsSilentlyWithAQuit) {
    StartGame();
    StartRun();
    PlayAgain();
    PauseSystem::Instance()->RequestPause(true);
    RunFor(3);
    EXPECT_NE(Scenes::FindFirst<Cutscene>(), nullptr);
    PauseSystem::Instance()->RequestQuit();
    RunFor(3);
    EXPECT_EQ(Scenes::FindFirst<Cutscene>(), nullptr);
    EXPECT_EQ(m_watcher->Lengths.size(), 1u);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Off));
}

TEST_F(Intro, NoCompanionComesBetweenTheCourierAndTheCamera) {
    StartGame();
    SetFullTeam();
    for (const bool isFirst : {true, false, false}) { // the shots differ
        if (isFirst)
            BeginRun();
        else
            PlayAgain();
        RunUntil([] { return CameraStateMachine::IsInState(CameraStates::IntroCutscene); });
        RunFrame();
        for (; CameraStateMachine::IsInState(CameraStates::IntroCutscene); RunFrame()) {
            const glm::vec3 courier = Runner().CurrentPosition() + glm::vec3(0, 0.9f, 0);
            const glm::vec3 toCamera = CameraController::FindMainCamera()->Owner().Position() - courier;
            for (const SpriteFollow* companion : Scenes::FindAll<SpriteFollow>()) {
                const glm::vec3 place = companion->Owner().Position() - courier;
                if (glm::dot(place, toCamera) < 0) continue; // behind him
                EXPECT_GT(glm::length(glm::cross(place, glm::normalize(toCamera))), 0.7f)
                    << "at " << place.x << ", " << place.y << ", " << place.z;
            }
        }
        RunFor(1);
    }
}

TEST_F(Intro, WithoutShotsOrLengthStillReleasesTheRunner) {
    ReplaceData("templates/intro/cutscene.xml",
                R"(<object name="cutscene" active="false"><Cutscene m_duration="0"/></object>)");
    StartGame();
    BeginRun();
    RunUntil(GameFlow::RunInProgress);
    RunFor(1.5);
    EXPECT_EQ(Movement().CurrentState(), State::Running);
    EXPECT_EQ(m_watcher->Lengths.size(), 1u);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
