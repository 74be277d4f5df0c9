#pragma once

#include <string>
#include <vector>

// Finds what a player could not read on the current screen: identifiers in place of words, texts that are
// larger than their rectangle, and texts on top of each other. Returns one line for each.
std::vector<std::string> FindTextFaults();
