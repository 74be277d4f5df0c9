#include "platform/sound/SoundOutput.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <sys/stat.h>
#include <unistd.h>

namespace platform {
namespace {

// OpenAL reads its configuration only once, so each test opens the device in a new process.
class SoundOutputDeathTest : public testing::Test {
protected:
    SoundOutputDeathTest() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }

    // Makes OpenAL's file output the only device, and begins to open it.
    static void BeginOpening(SoundOutput& output, const TestFolder& folder, const std::string& file) {
        constexpr unsigned timeout = 30; // in seconds
        alarm(timeout);
        Files::WriteWhole(folder / "openal.conf", "[wave]\nfile = " + folder / file + "\n");
        setenv("ALSOFT_CONF", (folder / "openal.conf").c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
        output.BeginOpening();
    }
};

TEST_F(SoundOutputDeathTest, WithoutADeviceItPrintsOneLine) {
    const auto play = [] {
        const TestFolder folder;
        SoundOutput output;
        BeginOpening(output, folder, "no such folder/mix.wav");
        while (output.IsOpening()) output.Update();
        output.Update();
    };
    EXPECT_EXIT((play(), _exit(0)), testing::ExitedWithCode(0), "^There is no sound device[^\n]*\n$");
}

TEST_F(SoundOutputDeathTest, ADeviceThatNeverOpensDoesNotPreventQuitting) {
    const auto quitAtOnce = [] {
        const TestFolder folder;
        mkfifo((folder / "pipe").c_str(), S_IRWXU); // opening it waits for a reader
        SoundOutput output;
        BeginOpening(output, folder, "pipe");
    };
    EXPECT_EXIT((quitAtOnce(), _exit(0)), testing::ExitedWithCode(0), "^$");
}

} // namespace
} // namespace platform
