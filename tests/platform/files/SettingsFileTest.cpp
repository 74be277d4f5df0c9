/*
 * Checks how SettingsFile merges its sources and reports mistakes in them. Load reads a main file
 * and then the file named by ZEPHRUN_SETTINGS, whose values win; Override wins over both until the
 * next Load. Settings are named element.attribute, such as server.key. They are reached through
 * static calls and so outlive a test, which is why the fixture loads the project's own settings
 * again at the end.
 */
#include "platform/files/SettingsFile.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "tests/TestFolder.h"

namespace platform {
namespace {

class SettingsFileTest : public testing::Test {
protected:
    ~SettingsFileTest() override {
        SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
    } // for other tests

    // The folder must be declared before the path, as members are initialised in this order and
    // the path is built from the folder.
    const TestFolder m_folder;
    const std::string m_path = m_folder / "settings.xml";
};

TEST_F(SettingsFileTest, TheUsersFileAndOverridesTakePrecedence) {
    Files::WriteWhole(m_path, R"(<settings>
        <!-- a comment -->
        <server address="https://a.example/?x=1&amp;y=2" key="from the file"/>
        <save passPhrase="p"/>
    </settings>)");
    const std::string own = m_folder / "own.xml";
    // The misspelt adress is deliberate: a name that the main file lacks must be reported, while
    // the key beside it still takes effect.
    Files::WriteWhole(own, R"(<settings><server key="the user's" adress="x"/></settings>)");

    setenv("ZEPHRUN_SETTINGS", own.c_str(), 1);
    testing::internal::CaptureStderr();
    SettingsFile::Load(m_path);
    // The variable must be gone before the second Load below, which expects the main file's key
    // again.
    unsetenv("ZEPHRUN_SETTINGS");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              own + ": there is no setting server.adress, so it has no effect\n");
    EXPECT_EQ(SettingsFile::Get("server.address"), "https://a.example/?x=1&y=2");
    EXPECT_EQ(SettingsFile::Get("server.key"), "the user's");
    SettingsFile::Override("server.key", "the test's");
    EXPECT_EQ(SettingsFile::Get("server.key"), "the test's");
    // Loading again drops the override as well as the user's file.
    SettingsFile::Load(m_path);
    EXPECT_EQ(SettingsFile::Get("server.key"), "from the file");
}

TEST_F(SettingsFileTest, LogsAMissingKeyOnce) {
    Files::WriteWhole(m_path, R"(<settings><server adress="x"/></settings>)");
    SettingsFile::Load(m_path);
    std::vector<std::string> errors;
    // The listener holds a reference to the local errors, so it must be removed before the test
    // returns.
    const int listener = Console::AddListener(
        [&](std::string_view text, std::string_view, Console::Kind) { errors.emplace_back(text); });
    EXPECT_EQ(SettingsFile::Get("server.address"), "");
    // The second call gives the same empty result but must add no second message.
    EXPECT_EQ(SettingsFile::Get("server.address"), "");
    Console::RemoveListener(listener);
    EXPECT_EQ(errors, std::vector<std::string>{m_path + ": the setting server.address is missing"});
}

TEST_F(SettingsFileTest, ReportsABrokenFileWithItsLine) {
    EXPECT_THROW(SettingsFile::Load(m_path), DataError) << "no file";
    for (const char* broken : {"<settings>\n<save passPhrase=secret/>\n</settings>",
                               "<settings>\n<save><passPhrase>secret</passPhrase></save></settings>",
                               "<!-- no settings -->\n<save passPhrase=\"secret\"/>"}) {
        Files::WriteWhole(m_path, broken);
        try {
            SettingsFile::Load(m_path);
            // This records a failure without leaving the test, so the remaining broken files are
            // still tried.
            ADD_FAILURE() << "accepted: " << broken;
        } catch (const DataError& error) {
            EXPECT_TRUE(std::string_view(error.what()).starts_with(m_path + ":2: ")) << error.what();
            EXPECT_EQ(std::string_view(error.what()).find("secret"), std::string_view::npos);
        }
    }
}

} // namespace
} // namespace platform
