#include "app/GameHost.h"
#include "app/Process.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    // Code under test must not write into the developer's own data folder.
    const TestFolder userFolder;
    setenv("XDG_DATA_HOME", userFolder.Path().c_str(), /*overwrite*/ 1);
    setenv("XDG_CACHE_HOME", userFolder.Path().c_str(), /*overwrite*/ 1);
    Zephrun::PrepareProcess();
    // Paths in tests start at the project's root, wherever the test program is started.
    std::filesystem::current_path(Zephrun::GameHost::FindData().parent_path());
    return RUN_ALL_TESTS();
}
