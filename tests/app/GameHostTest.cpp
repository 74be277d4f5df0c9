#include "app/GameHost.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "server/ServerDispatch.h"
#include "tests/BlockedSave.h"
#include "tests/GameTest.h"
#include "tests/TestFolder.h"

namespace Zephrun {
namespace {

TEST(GameHost, NamesASettingThatCannotBeUsed) {
    const TestFolder folder;
    const std::string own = folder / "own.xml";
    const std::pair<const char*, const char*> cases[] = {
        {"save.passPhrase", R"(<save passPhrase=""/>)"},
        {"save.passPhrase", R"(<save passPhrase="secret"/>)"},
        {"save.initialisationVector", R"(<save initialisationVector="too long for sixteen"/>)"},
        {"textCipher.key", R"(<textCipher key="secret"/>)"}};
    for (const auto& [key, setting] : cases) {
        Files::WriteWhole(own, Format("<settings>\n{0}</settings>", setting));
        setenv("ZEPHRUN_SETTINGS", own.c_str(), 1);
        try {
            const GameHost game;
            ADD_FAILURE() << setting << " was accepted";
        } catch (const DataError& error) {
            const std::string_view message = error.what();
            EXPECT_TRUE(message.starts_with(Format("{0}:2: the setting {1}", own, key))) << message;
            EXPECT_EQ(message.find("secret"), message.npos);
        }
        unsetenv("ZEPHRUN_SETTINGS");
    }
}

TEST_F(GameTest, AMissingSceneEndsTheStart) {
    const TestFolder data;
    std::filesystem::copy(GameHost::FindData(), data.Path(), std::filesystem::copy_options::recursive);
    Files::Delete(data / "scenes/s_missions.xml");
    Resources::Reset();
    Resources::AddFolder(GameHost::FindGeneratedData());
    Resources::AddFolder(data.Path());
    EXPECT_THROW(Start(), DataError);
    TakeErrors();
}

// Without the folder the game's own server cannot run either, but the network is not to blame.
TEST_F(GameTest, TheFirstMessageNamesADataFolderThatCannotBeWritten) {
    Files::SetDataFolder("/proc/zephrun");
    OfferDailyBonus();
    Start();
    EXPECT_TRUE(Shows("进度存不下来|")) << ScreenText();
    BackAndWait();
    TapAndWait("start");
    EXPECT_FALSE(Shows("进度存不下来|")) << "the player has just read it";
    Stop();
    TakeErrors(); // one for each file that could not be written
}

// The server is running then, but without its database.
TEST_F(GameTest, AFullDiskIsNotBlamedOnTheNetworkAndTheServerWorksAfterIt) {
    const std::string accounts = Files::DataFolder() + "/server/accounts.db";
    Files::MakeFolder(accounts); // so that no file can be opened
    Start();
    TapAndWait("start");
    {
        const BlockedSave fullDisk;
        PQPropertyStore::Save();
        EXPECT_FALSE(ServerDispatch::EnsureConnectionNotifyUser());
        WaitForPages();
        EXPECT_TRUE(Shows("进度存不下来")) << ScreenText();
    }
    std::filesystem::remove(accounts);
    RunUntil([] { return ServerDispatch::IsServerOnline(); }, 120);
    EXPECT_FALSE(TakeErrors().empty());
}

} // namespace
} // namespace Zephrun
