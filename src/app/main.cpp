#include "app/Process.h"
#include "app/Program.h"
#include "platform/files/Files.h"
#include "shell/PQBuildConfiguration.h"

#include <cstdio>
#include <exception>

// Builds both programs; CMakeLists.txt defines ZEPHRUN_BUILD for each.
int main(int count, char** arguments) {
    using Zephrun::PQBuildConfiguration, Zephrun::ProgramOptions;
    PQBuildConfiguration::SetCurrent(PQBuildConfiguration::Build::ZEPHRUN_BUILD);
    // Each program rejects the other's saves, so they must not share a folder.
    if (PQBuildConfiguration::IsForDevelopers()) platform::Files::SetUserFolderName("zephrun-development");
    Zephrun::PrepareProcess();
    try {
        const ProgramOptions options = ProgramOptions::Read(count, arguments);
        if (!options.ShowsHelp) return Zephrun::Program(options).Run();
        std::puts(ProgramOptions::Help);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
