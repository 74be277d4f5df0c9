#pragma once

#include <optional>
#include <string_view>

namespace platform {

// One step of the path to a nested field, such as "lanes[2]" in "lanes[2].speed".
struct MemberStep {
    std::string_view Name;
    std::optional<std::string_view> Index; // the text in the brackets, which need not be a number
    bool IsLast = false;

    // Removes the first step from the path, with the dot behind it.
    static MemberStep Take(std::string_view& path);
};

} // namespace platform
