#include "app/Program.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments) {
    try {
        Zephrun::Program(Zephrun::ProgramOptions::Read(count, arguments)).Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
