#pragma once

#include <functional>
#include <string>
#include <vector>

namespace platform {
struct Pixels;
}

// Finds what a player could not read on the current screen: identifiers in place of words, texts that are
// larger than their rectangle, and texts on top of each other. Returns one line for each.
std::vector<std::string> FindTextFaults();

// Finds the texts of this page that stand out too little from what lies behind them, in a photograph of the
// screen that this takes without them. Returns one line for each.
std::vector<std::string> FindPaleTexts(std::string_view page,
                                       const std::function<platform::Pixels()>& photograph);

// Finds the texts of a page of which the images of this object, such as a stamp, hide a part.
std::vector<std::string> FindTextsBehind(std::string_view name);
