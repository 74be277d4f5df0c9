#include "publisher/session/MarovoPlugin.h"
#include "shell/flow/GameFlow.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"

namespace {

using namespace Zephrun;

class EditorLoaderTest : public RunTest {
protected:
    void StartEditor() {
        Launch("editor");
        RunUntil([] { return MarovoPlugin::Instance().IsInitFinish(); });
        StartRun();
    }
    static std::string SegmentNames(Track::Type type) {
        std::string names;
        for (const Ref<TrackSegment>& segment : TracksManager::Instance()->GetTrack(type)->Segments())
            names += segment->Name().substr(segment->Name().size() - 1);
        return names;
    }
};

TEST_F(EditorLoaderTest, LaysTheScenesSectionsByNameAndThenTheFill) {
    ReplaceData("scenes/editor.xml", R"(<scene>
        <use template="boot/start" EntryPoint.m_entryMode="Editor"/>
        <object><EditorLoader m_gameSceneName="s_game" m_fillSection="fill" m_amountToFill="2"/></object>
        <section name="fill" active="false"><segment name="Plain-9"/></section>
        <section name="B"><segment name="Plain-2"/></section>
        <section name="a"><segment name="Plain-1"/></section>
        <section name="R1" m_type="Rails"><segment name="High-7" m_type="Rail"/></section>
        </scene>)");
    StartEditor();
    EXPECT_TRUE(std::string("1299129912991299").find(SegmentNames(Track::Type::Main)) < 3)
        << SegmentNames(Track::Type::Main);
}

TEST_F(EditorLoaderTest, TheExampleSceneCanBePlayed) {
    StartEditor();
    Autopilot(*this).PlayFor(8);
    EXPECT_TRUE(GameFlow::Instance()->RunInProgress());
    EXPECT_GT(Runner().CurrentPosition().z, 120);
}

} // namespace
