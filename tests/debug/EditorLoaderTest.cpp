/*
 * Starts the game in an editor scene and checks which segments EditorLoader lays and what follows
 * a death there. Two tests replace the scene's XML before launching, so that the launch finds it,
 * and then wait until the runner can be steered and enough track is laid. LaidSections turns a
 * track into one letter per segment, so that an expected order reads as a short string.
 */
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/BonusReviveController.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class EditorLoaderTest : public RunTest {
protected:
    // Returns when the runner can be steered. No run needs a touch.
    void WaitForRun() {
        RunUntil(GameFlow::RunInProgress);
        RunUntil([] { return Runner().EnableInput(); });
    }
    void StartEditor() {
        Launch("editor");
        WaitForRun();
    }
    // The last letter of each segment's name, which is that of its section.
    static std::string LaidSections(Track::Type track = Track::Type::Main) {
        std::string names;
        for (const Ref<TrackSegment>& segment : TracksManager::Instance()->GetTrack(track)->Segments())
            names += segment->Name().substr(segment->Name().size() - 1);
        return names;
    }
};

TEST_F(EditorLoaderTest, LaysTheScenesSectionsByNameAndThenTheFill) {
    ReplaceData("scenes/editor.xml", R"(<scene>
        <use template="boot/start" EntryPoint.m_entryMode="Editor"/>
        <object><EditorLoader m_gameSceneName="s_game" m_fillSection="C" m_amountToFill="2"/></object>
        <section name="C"><segment name="Plain-9"/></section>
        <section name="B"><segment name="Plain-2"/></section>
        <section name="a"><segment name="Plain-1"/></section>
        <section name="R1" m_type="Rails"><segment name="High-7" m_type="Rail"/></section>
        </scene>)");
    StartEditor();
    RunUntil([] { return LaidSections().size() == 9; });
    // One pass is a, B, C, by name and regardless of case, and then two more C as the fill. The
    // next pass gives the remaining four letters, aBCC. R1 is a rail section and so is not on the
    // main track.
    EXPECT_EQ(LaidSections(), "aBCCCaBCC");
}

TEST_F(EditorLoaderTest, LaysIncludedFilesOnTheirTracksAndBeginsAgainInEveryRun) {
    ReplaceData("Track/Draft.xml", R"(<object>
        <section name="B"><segment name="Spring-1">
          <use template="track/rails_spring" m_lane="Left" Distance="12"/></segment></section>
        <section name="R" m_type="Rails"><segment name="High-1" m_type="Rail"/></section>
        </object>)");
    ReplaceData("scenes/editor.xml", R"(<scene>
        <use template="boot/start" EntryPoint.m_entryMode="Editor"/>
        <object><EditorLoader m_gameSceneName="s_game"/></object>
        <section name="C"><segment name="Plain-1"/></section>
        <include File="Track/Draft"/>
        <section name="A"><segment name="Plain-1"/><segment name="Plain-2"/></section>
        </scene>)");
    Launch("editor");
    // The second turn expects the same letters from the start, so a new run may not go on where
    // the last one stopped in the sequence.
    for (int run = 0; run < 2; ++run) {
        WaitForRun();
        RunUntil([] { return LaidSections().size() == 9; });
        // Without a fill, a pass is AABC: the two segments of A, then B from the included file,
        // then C. Nine segments are two passes and the first A of a third.
        EXPECT_EQ(LaidSections(), "AABCAABCA");
        EXPECT_TRUE(LaidSections(Track::Type::Rails).starts_with("R"));
        Runner().KillPlayer();
    }
}

TEST_F(EditorLoaderTest, ACrashStartsTheNextRunAndQuittingLeadsToTheResults) {
    SetReviveChoice(ReviveChoice::Leave);
    StartEditor();
    Movement().ForceDeath();
    // The old run may still count as in progress right after the death, and WaitForRun could then
    // return for it, so its end is awaited first.
    RunUntil([] { return !GameFlow::RunInProgress(); }, 3);
    WaitForRun();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    PauseSystem::Instance()->RequestPause(true);
    WaitForPages();
    Tap("quit");
    WaitForResults();
}

TEST_F(EditorLoaderTest, ACourierWithAFreeReviveUsesIt) {
    StartEditor();
    BonusReviveController::Instance()->m_characterSetups = {{{true, Runner().GetCharacterType()}, 1, 1}};
    Movement().ForceDeath();
    RunUntil([] { return Movement().IsResurrecting(); }, 5);
}

TEST_F(EditorLoaderTest, TheExampleSceneCanBePlayedWithANewProfile) {
    PlayTutorial();
    StartEditor();
    EXPECT_LT(Time::Real(), 3) << "the time that the game itself waits";
    EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress()); // its locks would hold for the whole run
    Autopilot(*this).PlayFor(8);
    EXPECT_TRUE(GameFlow::RunInProgress());
    // Each of the two section names gives two segments in a row, shown by its last letter.
    EXPECT_NE(LaidSections().find("ppee"), std::string::npos) << LaidSections(); // "0 Run-up" and "Example"
}

} // namespace
