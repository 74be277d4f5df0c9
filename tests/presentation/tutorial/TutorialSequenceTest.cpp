// The parts of pages that follow the phases of the tutorial.
#include "platform/objects/Scene.h"
#include "presentation/tutorial/FTUEManager.h"
#include "presentation/tutorial/FTUESequenceStep.h"
#include "profile/PlayerStateWriter.h"
#include "tests/GameTest.h"

using namespace Zephrun;

namespace {

using Phase = FTUEManager::Phase;

class TutorialSequenceTest : public GameTest {
protected:
    // The scene data has to be replaced before Scenes::Load asks for it by name. The expectations
    // straight after Open rely on the two frames having passed.
    void Open(const std::string& content) {
        ReplaceData("scenes/tutorial_test.xml", "<scene>" + content + "</scene>");
        Start();
        Scenes::Load("tutorial_test");
        RunFrame();
        RunFrame();
    }

    // Every call makes and disposes its own writer, so none is left open when the test goes on to
    // check the phase.
    static void Activate(Phase phase) {
        PlayerStateWriter writer("Test");
        FTUEManager::ActivatePhases(static_cast<int32_t>(phase), writer);
        writer.Dispose();
    }

    // Neither lookup is checked, so a page has to wrap its content in an object called "part" and
    // hold a child of the name asked for. Inactive children are found as well, or IsOn could not
    // report an object that is off.
    static Object& Find(std::string_view name) { return *Scenes::FindObject("part")->FindChild(name); }
    static bool IsOn(std::string_view name) { return Find(name).IsActive(); }
    static void CompleteStep(std::string_view name) { Find(name).Get<FTUESequenceStep>()->Complete(); }
};

} // namespace

TEST_F(TutorialSequenceTest, TheStepsFollowEachOtherAndCompleteThePhase) {
    PlayTutorial();
    Open(R"xml(<object name="part">
        <FTUESequence m_activePhase="FTUE_Sprite_Get_Second_Drop" m_PhasesInactiveOn="FTUE_TurboCharger"
                      m_autoCompletePhase="true" m_steps="first, second" m_onSequenceWaiting="waiting.SetActive(true)"
                      m_onSequenceStart="started.SetActive(true)" m_onSequenceComplete="ended.SetActive(true)"/>
        <object name="first">
          <FTUESequenceStep m_onStart="one.SetActive(true)" m_onComplete="one.SetActive(false)"/>
        </object>
        <object name="second">
          <FTUESequenceStep m_onStart="two.SetActive(true)" m_onComplete="two.SetActive(false)"/>
        </object>
        <object name="waiting" active="false"/><object name="started" active="false"/>
        <object name="ended" active="false"/><object name="one" active="false"/><object name="two" active="false"/>
      </object>)xml");
    EXPECT_TRUE(IsOn("waiting"));
    // The sequence lists this phase in m_PhasesInactiveOn, so while it is active the sequence's
    // own phase does not start it.
    Activate(Phase::FTUE_TurboCharger);
    Activate(Phase::FTUE_Sprite_Get_Second_Drop);
    EXPECT_FALSE(IsOn("started")) << "another phase holds the sequence back";

    FTUEManager::CompletePhase(Phase::FTUE_TurboCharger, false);
    Activate(Phase::FTUE_Sprite_Get_Second_Drop);
    // The start event and the m_onStart of the first step both run within the activation, with no
    // frame in between.
    EXPECT_TRUE(IsOn("started") && IsOn("one"));
    CompleteStep("second"); // it has not begun, so this is ignored
    CompleteStep("first");
    // The next step does not begin inside Complete; it takes up to two frames.
    EXPECT_FALSE(IsOn("two"));
    RunFrame();
    RunFrame();
    EXPECT_TRUE(IsOn("two"));

    CompleteStep("second");
    // The end is delayed too: the next frame raises m_onSequenceComplete and, through
    // m_autoCompletePhase, completes the phase.
    EXPECT_FALSE(FTUEManager::IsPhaseComplete(Phase::FTUE_Sprite_Get_Second_Drop));
    RunFrame();
    EXPECT_TRUE(IsOn("ended"));
    EXPECT_TRUE(FTUEManager::IsPhaseComplete(Phase::FTUE_Sprite_Get_Second_Drop));
}

TEST_F(TutorialSequenceTest, APartOfAPageFollowsThePhaseAndTheRunner) {
    PlayTutorial();
    Open(R"xml(<object name="part">
        <FTUEUIComponent m_PhasesActiveOn="FTUE_Sprite_Get_Second_Drop" m_onActivate="any.SetActive(true)"
                         m_onDeactivate="any.SetActive(false)" m_onWaiting="waiting.SetActive(true)"/>
        <FTUEUIComponent m_PhasesActiveOn="FTUE_Sprite_Get_Second_Drop" m_requiredCharacter="Fenlo"
                         m_onActivate="fenlo.SetActive(true)"/>
        <object name="any" active="false"/><object name="waiting" active="false"/><object name="fenlo" active="false"/>
      </object>)xml");
    EXPECT_TRUE(IsOn("waiting") && !IsOn("any"));
    Activate(Phase::FTUE_Sprite_Get_Second_Drop);
    // Both components wait for the same phase, but the second also requires Fenlo, who is not
    // running yet.
    EXPECT_TRUE(IsOn("any") && !IsOn("fenlo"));
    FTUEManager::CompletePhase(Phase::FTUE_Sprite_Get_Second_Drop, false);
    EXPECT_FALSE(IsOn("any"));

    // Fenlo joins before the phase is activated anew, so the second component then finds both of
    // its conditions met.
    SetTeam(Courier::None, Courier::Fenlo, Courier::None);
    Activate(Phase::FTUE_Sprite_Get_Second_Drop);
    EXPECT_TRUE(IsOn("fenlo"));
}
