#include "platform/sound/SoundOutput.h"
#include "platform/files/Files.h"
#include "platform/sound/SoundVoice.h"
#include "tests/TestFolder.h"

#include <thread>

#include <fcntl.h>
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

TEST_F(SoundOutputDeathTest, ItPrintsOneLineUntilThereIsADeviceAndReplacesALostOne) {
    const auto play = [] {
        const TestFolder folder;
        const auto pause = [] { std::this_thread::sleep_for(std::chrono::milliseconds(10)); };
        const int terminal = dup(STDERR_FILENO);
        dup2(open((folder / "log").c_str(), O_WRONLY | O_CREAT, 0600), STDERR_FILENO);

        SoundOutput output;
        BeginOpening(output, folder, "device/mix.wav");
        while (Files::Size(folder / "log") == 0) pause();

        Files::MakeFolder(folder / "device");
        std::filesystem::create_symlink("/dev/full", folder / "device/mix.wav"); // opens, but takes no sound
        while (output.IsOpening()) {
            pause();
            output.Update();
        }
        std::filesystem::remove(folder / "device/mix.wav");

        SoundVoice music(output, "musicVolume");
        music.Settings.IsLoop = true;
        music.Play(std::make_shared<SoundClip>(std::vector<int16_t>(1000, 8000), 8000));
        const auto isHeard = [&] {
            constexpr std::size_t header = 100;
            const std::string mix = Files::ReadWhole(folder / "device/mix.wav").value_or("");
            return mix.size() > header && std::any_of(mix.begin() + header, mix.end(),
                                                      [](char part) { return part > 10; }); // no noise
        };
        while (!isHeard()) {
            pause();
            output.Update();
            music.Advance(0.01);
        }
        dup2(terminal, STDERR_FILENO);
        std::fputs(Files::ReadText(folder / "log")->c_str(), stderr);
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
