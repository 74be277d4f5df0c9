#include "app/Program.h"
#include "platform/Errors.h"

namespace Zephrun {
namespace {

ProgramOptions Read(std::vector<std::string> arguments) {
    std::vector<char*> pointers{nullptr};
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    return ProgramOptions::Read(static_cast<int>(pointers.size()), pointers.data());
}

TEST(ProgramOptions, AreReadAndChecked) {
    const ProgramOptions options = Read({"--width", "500", "--scene", "editor"});
    EXPECT_EQ(options.Size, glm::ivec2(500, 1280));
    EXPECT_EQ(options.Scene, "editor");
    EXPECT_FALSE(options.ShowsHelp);
    EXPECT_TRUE(Read({"--width", "500", "--help"}).ShowsHelp);

    const std::vector<std::string> wrong[] = {{"--hepl"}, {"--scene"}, {"--width", "0"}, {"--after", "inf"}};
    for (const std::vector<std::string>& arguments : wrong)
        EXPECT_THROW(Read(arguments), InvalidArgumentError) << arguments[0];
}

} // namespace
} // namespace Zephrun
