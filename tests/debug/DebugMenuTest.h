#pragma once

#include "shell/PQBuildConfiguration.h"
#include "tests/GameTest.h"

// Makes the games that start while this exists those of the developers' program.
class DevelopmentBuild {
protected:
    using Configuration = Zephrun::PQBuildConfiguration;
    DevelopmentBuild() { Configuration::SetCurrent(Configuration::Build::Development); }
    ~DevelopmentBuild() { Configuration::SetCurrent(Configuration::Build::Distribution); }
};

// The fixture for tests that play the developers' program, which has the debug menu.
class DebugMenuTest : private DevelopmentBuild, public GameTest {};
