#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace platform {

// The names that the program gives to the 32 object layers.
class Layers {
public:
    static constexpr int Count = 32;

    // The strings are not copied and must live as long as the program.
    static void SetNames(std::span<const std::string_view> names);
    static std::optional<int> Find(std::string_view name);
};

} // namespace platform
