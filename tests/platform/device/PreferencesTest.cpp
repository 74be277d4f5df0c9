/*
 * Checks that stored values outlive the engine. Each Engine in turn stands for one run of the
 * program on the same data folder, so what the second one reads must come from what the first one
 * stored there.
 */
#include "platform/device/Preferences.h"

#include "platform/files/Files.h"
#include "tests/ErrorLog.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

TEST(Preferences, SurviveARestartAndADamagedFile) {
    const TestFolder folder;
    Files::SetDataFolder(folder.Path());
    {
        const Engine engine;
        EXPECT_EQ(Preferences::GetInt("spins", 7), 7);
        Preferences::SetInt("spins", -3);
        Preferences::SetText("day", "风 & \"<1>\"");
        Preferences::SetText("gone", "x");
        Preferences::Delete("gone");
    }
    {
        const Engine engine;
        EXPECT_EQ(Preferences::GetInt("spins"), -3);
        EXPECT_EQ(Preferences::GetText("day"), "风 & \"<1>\"");
        EXPECT_EQ(Preferences::GetInt("day", 5), 5) << "a text is no number";
        EXPECT_FALSE(Preferences::Has("gone"));
    }
    // An unfinished file costs the stored values and reports one error, but new values can still
    // be set.
    Files::WriteWhole(folder / "preferences.xml", "<preferences><item");
    ErrorLog errors;
    const Engine engine;
    EXPECT_FALSE(Preferences::Has("spins"));
    EXPECT_EQ(errors.Take().size(), 1u);
    Preferences::SetInt("spins", 1);
    EXPECT_EQ(Preferences::GetInt("spins"), 1);
    Files::SetDataFolder("");
}

} // namespace
