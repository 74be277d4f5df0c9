#pragma once

#include "tests/GameDriver.h"

#include <map>

// Runs that measure what a courier or a companion is worth. Both begin a run in a game that shows the landing
// page, with the profile's team and companions.

// What a run has brought, by name.
using Yield = std::map<std::string_view, double>;

// Plays like somebody who is hardly ever hit and knows what the couriers can do, for at most this time.
Yield PlayWell(GameDriver& game, double seconds);
// Plays like a beginner, until the run ends.
Yield PlayCasually(GameDriver& game, int seed);
