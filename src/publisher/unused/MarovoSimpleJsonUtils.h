#pragma once

#include "platform/json/JsonTree.h"

#include <set>
#include <span>

namespace Zephrun {

// Converts between JSON arrays and lists of texts. A missing node is null, and gives nullopt.
class MarovoSimpleJsonUtils {
public:
    // Puts any other node into an array of its own.
    static std::optional<platform::JsonTree> EnsureJsonArray(const platform::JsonTree* node);
    // Returns nullopt if there are no items.
    static std::optional<platform::JsonTree> CreateJsonArray(std::span<const std::string> items);

    // These return the texts of the array's elements. Any other node counts as an array of one element.
    static std::optional<std::vector<std::string>> CreateList(const platform::JsonTree* node);
    static std::optional<std::set<std::string>> CreateHashSet(const platform::JsonTree* node);
};

} // namespace Zephrun
