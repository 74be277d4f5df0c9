#include "app/GameHost.h"

#include <gtest/gtest.h>

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    // Paths in tests start at the project's root, wherever the test program is started.
    std::filesystem::current_path(Zephrun::GameHost::FindData().parent_path());
    return RUN_ALL_TESTS();
}
