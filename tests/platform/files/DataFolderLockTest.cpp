/*
 * Checks that one lock at a time holds the data folder, within a process and between two. The
 * fixture gives each test a folder of its own and resets the path afterwards.
 */
#include "platform/files/DataFolderLock.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace platform {
namespace {

class DataFolderLocking : public testing::Test {
protected:
    DataFolderLocking() { Files::SetDataFolder(m_folder.Path()); }
    ~DataFolderLocking() override { Files::SetDataFolder({}); }

    const TestFolder m_folder;
};

TEST_F(DataFolderLocking, RejectsASecondLockUntilTheFirstIsDestroyed) {
    std::optional<DataFolderLock> first(std::in_place);
    EXPECT_THROW(DataFolderLock{}, FileError);
    EXPECT_THROW(DataFolderLock{}, FileError) << "the failed attempt released the lock";
    first.reset();
    EXPECT_NO_THROW(DataFolderLock{});
}

TEST_F(DataFolderLocking, IsReleasedWhenItsProcessIsKilled) {
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
        const DataFolderLock lock;
        raise(SIGSTOP);
        _exit(0);
    }
    // Returns once the child has stopped, which it does only after taking the lock, so no sleep is
    // needed.
    waitpid(child, nullptr, WUNTRACED);
    EXPECT_THROW(DataFolderLock{}, FileError);
    // A killed process runs no destructor, so the system has to release the lock. The wait below
    // makes sure that the child is gone.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    EXPECT_NO_THROW(DataFolderLock{});
}

TEST_F(DataFolderLocking, AcceptsAFolderThatCannotBeCreated) {
    Files::SetDataFolder("/proc/nothing");
    EXPECT_NO_THROW(DataFolderLock{});
}

} // namespace
} // namespace platform
