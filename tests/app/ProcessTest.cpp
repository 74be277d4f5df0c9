#include "app/Process.h"

#include <fcntl.h>
#include <unistd.h>

namespace Zephrun {
namespace {

TEST(ProcessDeathTest, AFileNeverReplacesAClosedStandardStream) {
    const auto openFile = [] {
        for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) close(stream);
        PrepareProcess();
        return open("/dev/null", O_RDONLY);
    };
    EXPECT_EXIT(_exit(openFile() <= STDERR_FILENO), testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace Zephrun
