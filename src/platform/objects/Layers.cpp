/*
 * Maps layer names to their indices through one table shared by the whole process.
 */
#include "platform/objects/Layers.h"

#include <algorithm>
#include <array>

namespace platform {
namespace {

std::array<std::string_view, Layers::Count> s_names{"Default"};

} // namespace

void Layers::SetNames(std::span<const std::string_view> names) {
    std::ranges::copy_n(names.begin(), std::min<std::ptrdiff_t>(std::ssize(names), Count), s_names.begin());
}

std::optional<int> Layers::Find(std::string_view name) {
    const auto found = std::ranges::find(s_names, name);
    // Unnamed layers hold empty names, so an empty search would otherwise match the first of them.
    if (name.empty() || found == s_names.end()) return std::nullopt;
    return static_cast<int>(found - s_names.begin());
}

} // namespace platform
