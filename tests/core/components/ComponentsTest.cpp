#include "core/components/GameObjectDestroyer.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "tests/FakeBrowser.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class SmallComponents : public EngineTest {
protected:
    ~SmallComponents() override { Resources::Reset(); }

    void Load(std::string_view scene) {
        Files::MakeFolder(m_folder / "scenes");
        Files::WriteWhole(m_folder / "scenes/test.xml", scene);
        Resources::AddFolder(m_folder.Path());
        ASSERT_TRUE(Scenes::Load("test"));
        RunFrames(1, 0.1);
    }
    static bool IsOn(std::string_view object) { return Scenes::FindObject(object)->IsActiveInHierarchy(); }

    TestFolder m_folder;
};

TEST_F(SmallComponents, ActivateAndDestroyObjectsAsTheSceneSpecifies) {
    Load(R"xml(<scene>
        <object name="lamp" active="false"/>
        <object name="late" active="false"/>
        <object><GameObjectActivator m_objectToActivate="late"/></object>
        <object name="switch"><MonoBehaviourEvents m_onEnable="lamp.SetActive(true)" m_onDisable="lamp.SetActive(false)"/></object>
        <object name="spark"><DestroyAfterTime m_delayBeforeDestroy="0.25"/></object>
        <object name="dense"><GameObjectDestroyer m_requiredFeature="DenseScenics"/></object>
      </scene>)xml");
    EXPECT_TRUE(IsOn("late"));
    EXPECT_TRUE(IsOn("lamp"));
    Scenes::FindObject("switch")->SetActive(false);
    EXPECT_FALSE(IsOn("lamp"));
    EXPECT_FALSE(Scenes::FindObject("dense")) << "no feature is supported yet";
    EXPECT_TRUE(Scenes::FindObject("spark"));
    RunFrames(3, 0.1);
    EXPECT_FALSE(Scenes::FindObject("spark"));
}

TEST_F(SmallComponents, OpenALink) {
    FakeBrowser browser;
    Load(R"xml(<scene>
        <object name="nowhere"><OpenURL/></object>
        <object name="shop"><OpenURL url="https://example.org/a?b=c d&amp;e"/></object>
      </scene>)xml");
    Scenes::FindObject("nowhere")->Send("LaunchLink");
    Scenes::FindObject("shop")->Send("LaunchLink");
    EXPECT_EQ(browser.TakeAddress(), "https://example.org/a?b=c d&e");
}

} // namespace
