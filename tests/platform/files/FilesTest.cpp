/*
 * Checks Files against real folders on disk, from plain reads and writes to a writer process that
 * is killed at work. Each test makes its own TestFolder, so the tests share no files. A missing
 * file is an ordinary answer, nullopt or size 0, while a path that cannot be used throws
 * FileError. The last test changes state of the whole process, the XDG variables and the data
 * folder, and puts the variables back at its end.
 */
#include "platform/files/Files.h"
#include "platform/Errors.h"
#include "tests/TestFolder.h"

#include <csignal>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace platform {
namespace {

TEST(Files, WritesReadsListsAndDeletesFiles) {
    const TestFolder folder;
    const std::string path = folder / "风 1.txt";
    // The explicit length 4 keeps the zero byte, at which a plain literal would end. \xFF is never
    // valid UTF-8, so the content must pass through as bytes.
    const std::string content("a\0\n\xFF", 4);
    EXPECT_EQ(Files::ReadWhole(path), std::nullopt);
    EXPECT_EQ(Files::Size(path), 0);
    EXPECT_EQ(Files::LastWriteTime(path), DateTime());

    // The first write is 16 bytes long and the second 4, so a write that left the old end in place
    // would fail the read below.
    Files::WriteWhole(path, "a longer content");
    Files::WriteWhole(path, content);
    EXPECT_EQ(Files::ReadWhole(path), content);
    Files::Append(path, std::string(100000, 'x'));
    EXPECT_EQ(Files::ReadWhole(path), content + std::string(100000, 'x'));
    EXPECT_EQ(Files::Size(path), 100004);
    const TimeSpan age = DateTime::FromClock(std::chrono::system_clock::now()) - Files::LastWriteTime(path);
    EXPECT_LT(std::abs(age.count()), TimeSpan(std::chrono::minutes(1)).count());

    Files::MakeFolder(folder / "parent/child");
    Files::Append(folder / "b", "");
    // The empty append has created b, and the folder parent is not listed because List returns
    // files.
    EXPECT_EQ(Files::List(folder.Path()), (std::vector<std::string>{"b", "风 1.txt"}));
    EXPECT_TRUE(Files::List(folder / "missing").empty());

    Files::Delete(path);
    // The second call finds no file and must not throw.
    Files::Delete(path);
    EXPECT_FALSE(Files::Exists(path));
}

TEST(Files, OnlyReadTextStripsTheByteOrderMark) {
    const TestFolder folder;
    Files::WriteWhole(folder / "text", std::string(Files::ByteOrderMark) + "{}");
    EXPECT_EQ(Files::ReadText(folder / "text"), "{}");
    EXPECT_EQ(Files::ReadWhole(folder / "text"), "\uFEFF{}");
}

TEST(Files, ThrowsWithThePathAndTheReason) {
    const TestFolder folder;
    const std::string inMissingFolder = folder / "missing/file";
    EXPECT_THROW(Files::WriteWhole(inMissingFolder, "x"), FileError);
    EXPECT_THROW(Files::Append(inMissingFolder, "x"), FileError);
    EXPECT_THROW(Files::Rename(inMissingFolder, folder / "new"), FileError);
    EXPECT_THROW(Files::Delete(folder.Path()), FileError);
    EXPECT_THROW(Files::WriteWhole(folder.Path(), "x"), FileError);
    try {
        Files::ReadWhole(folder.Path());
        FAIL() << "a folder was read";
    } catch (const FileError& error) {
        EXPECT_EQ(error.what(), "cannot read " + folder.Path() + ": Is a directory");
    }
}

TEST(Files, OwnerOnlyFilesAreNotReadableByOthers) {
    const TestFolder folder;
    const auto modeOf = [](const std::string& path) {
        struct stat state {};
        stat(path.c_str(), &state);
        return state.st_mode & 0777;
    };
    Files::WriteWhole(folder / "identity", "x");
    // The leftover has ordinary permissions. If the write took it over as it is and renamed it,
    // the identity would end up with a wider mode than 0600.
    Files::WriteWhole(folder / ".identity.tmp", "left behind by a crash");
    Files::WriteWhole(folder / "identity", "x", Files::Access::OwnerOnly);
    EXPECT_EQ(modeOf(folder / "identity"), 0600u);
}

TEST(Files, AKilledWriterLeavesTheOldOrTheNewContent) {
    const TestFolder folder;
    const std::string path = folder / "save";
    constexpr std::size_t length = 300000;
    Files::WriteWhole(path, std::string(length, 'a'));
    for (int round = 0; round < 20; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            // The child never leaves this loop, so it cannot return into the test runner and run
            // the remaining tests a second time. SIGKILL ends it.
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : letter + 1) {
                Files::WriteWhole(path, std::string(length, letter));
            }
        }
        // The delay grows from 1 ms to 14.3 ms over the 20 rounds, so the kill hits the writer at
        // different points of its work.
        usleep(1000 + round * 700);
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        const std::string content = Files::ReadWhole(path).value();
        // Content from two writes would mix letters, and a partial write would be too short. An
        // empty file fails too, as content[0] is then a zero character and the lengths differ.
        ASSERT_EQ(content, std::string(length, content[0])) << "round " << round;
    }
    EXPECT_EQ(Files::List(folder.Path()), std::vector<std::string>{"save"});
    // List does not show temporary files, so the folder is counted directly. One completed write
    // must also clear away what the killed writers left.
    Files::WriteWhole(path, "x");
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(folder.Path())), 1)
        << "temporary files are left behind";
}

TEST(Files, UsesTheXdgFoldersUnlessOverridden) {
    const TestFolder folder;
    // Both variables must be set when the test starts, as a string cannot be made from the null
    // that getenv returns otherwise.
    const std::string dataHome = std::getenv("XDG_DATA_HOME"), cacheHome = std::getenv("XDG_CACHE_HOME");
    setenv("XDG_DATA_HOME", (folder / "share").c_str(), 1);
    setenv("XDG_CACHE_HOME", (folder / "cache").c_str(), 1);
    EXPECT_EQ(Files::DataFolder(), folder / "share/zephrun");
    EXPECT_EQ(Files::TemporaryFolder(), folder / "cache/zephrun");
    EXPECT_TRUE(Files::Exists(folder / "cache/zephrun"));

    // Also an existing folder is closed to other users.
    std::filesystem::permissions(folder / "share/zephrun", std::filesystem::perms::all);
    // The call itself narrows the mode from 0777 to 0700, so the folder is corrected each time it
    // is asked for and not just when it is created.
    EXPECT_EQ(std::filesystem::status(Files::DataFolder()).permissions(), std::filesystem::perms::owner_all);

    Files::SetDataFolder(folder / "given");
    EXPECT_EQ(Files::DataFolder(), folder / "given");
    Files::SetDataFolder("");
    EXPECT_EQ(Files::DataFolder(), folder / "share/zephrun");
    setenv("XDG_DATA_HOME", dataHome.c_str(), 1);
    setenv("XDG_CACHE_HOME", cacheHome.c_str(), 1);
}

} // namespace
} // namespace platform
