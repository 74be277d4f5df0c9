#include "server/abtests/ABFileUpdater.h"
#include "platform/files/Files.h"
#include "profile/prizes/SpriteDropManager.h"
#include "server/abtests/ABTesting.h"
#include "tests/GameTest.h"

namespace Zephrun {
namespace {

class ABFileUpdaterTest : public GameTest {
protected:
    static std::vector<int32_t> Thresholds() {
        Value value;
        Property(SpriteDropManager::s_class, "m_priceThresholdsInMinutes")
            .Read(SpriteDropManager::Instance(), value);
        return *value.As<std::vector<int32_t>>();
    }
};

TEST_F(ABFileUpdaterTest, TheFileOfThePlayersGroupTunesTheGame) {
    const std::string content = DataFolder() / "content.xml";
    Files::WriteWhole(content, R"(<server><abTest cohort="companion prices">
        {"SpriteDrop": {"prices": {"component_type": "SpriteDropManager", "component_index": 0,
                                   "m_priceThresholdsInMinutes[2]": {"value": "4"}}}}
        </abTest></server>)");
    SetSetting("standInServer.content", content);
    Start();
    RunUntil(&ABFileUpdater::IsUpToDate);
    EXPECT_EQ(Thresholds(), (std::vector<int32_t>{0, 2, 4}));

    // A failed download leaves the local copy.
    ABTesting::SetOverrides(std::nullopt);
    ABFileUpdater::Instance()->StartRoutine(
        ABFileUpdater::RequestFileFromServer("https://127.0.0.1:1/", "companion prices"));
    RunUntil([] { return ABTesting::FindObjectOverrides("SpriteDrop") != nullptr; });

    // So does a server that names no group.
    SetSetting("standInServer.content", "");
    Restart();
    RunUntil([] { return Thresholds()[2] == 4; });
    EXPECT_FALSE(ABFileUpdater::IsUpToDate());

    Files::Delete(DataFolder() / std::string(ABFileUpdater::FileName));
    ABFileUpdater::GetLocalABFile();
    EXPECT_FALSE(ABTesting::FindObjectOverrides("SpriteDrop"));
}

} // namespace
} // namespace Zephrun
