#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace platform {

// The program's names for the 32 layers of objects.
class Layers {
public:
    static constexpr int Count = 32;

    // The texts must live as long as the program.
    static void SetNames(std::span<const std::string_view> names);
    static std::optional<int> Find(std::string_view name);
};

} // namespace platform
