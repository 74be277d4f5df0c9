#include <filesystem>

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    // Tests name files from the root of the project, wherever they are started.
    std::filesystem::current_path(PROJECT_ROOT);
    return RUN_ALL_TESTS();
}
