#include "platform/files/SettingsFile.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "tests/TestFolder.h"

namespace platform {
namespace {

TEST(SettingsFile, TheUsersFileAndOverridesTakePrecedence) {
    const TestFolder folder;
    Files::WriteWhole(folder / "settings.xml", R"(<settings>
        <!-- a comment -->
        <server address="https://a.example/?x=1&amp;y=2" key="from the file"/>
        <save passPhrase="p"/>
    </settings>)");
    Files::WriteWhole(folder / "own.xml", R"(<settings><server key="the user's" adress="x"/></settings>)");

    setenv("ZEPHRUN_SETTINGS", (folder / "own.xml").c_str(), 1);
    testing::internal::CaptureStderr();
    SettingsFile::Load(folder / "settings.xml");
    unsetenv("ZEPHRUN_SETTINGS");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              folder / "own.xml" + ": there is no setting server.adress, so it has no effect\n");
    EXPECT_EQ(SettingsFile::Get("server.address"), "https://a.example/?x=1&y=2");
    EXPECT_EQ(SettingsFile::Get("server.key"), "the user's");
    SettingsFile::Override("server.key", "the test's");
    EXPECT_EQ(SettingsFile::Get("server.key"), "the test's");
    SettingsFile::Load(folder / "settings.xml");
    EXPECT_EQ(SettingsFile::Get("server.key"), "from the file");
}

TEST(SettingsFile, LogsAMissingKeyOnce) {
    std::vector<std::string> errors;
    const int listener = Console::AddListener(
        [&](std::string_view text, std::string_view, Console::Kind) { errors.emplace_back(text); });
    EXPECT_EQ(SettingsFile::Find("missing.key"), std::nullopt);
    EXPECT_EQ(SettingsFile::Get("missing.key"), "");
    EXPECT_EQ(SettingsFile::Get("missing.key"), "");
    Console::RemoveListener(listener);
    EXPECT_EQ(errors, std::vector<std::string>{"The setting missing.key is missing"});
}

TEST(SettingsFile, ReportsABrokenFileWithItsLine) {
    const TestFolder folder;
    const std::string path = folder / "settings.xml";
    EXPECT_THROW(SettingsFile::Load(path), DataError);
    Files::WriteWhole(path, "<settings>\n<save passPhrase=secret/>\n</settings>");
    try {
        SettingsFile::Load(path);
        FAIL() << "a broken file was accepted";
    } catch (const DataError& error) {
        EXPECT_TRUE(std::string_view(error.what()).starts_with(path + ":2: ")) << error.what();
        EXPECT_EQ(std::string_view(error.what()).find("secret"), std::string_view::npos);
    }
}

} // namespace
} // namespace platform
