#pragma once

#include "core/collections/CollectionUtils.h"

namespace Zephrun {

// Checks and shuffling for arrays and other ranges.
class ArrayExtensions {
public:
    // Returns true if no element is null. The elements are pointers or Refs.
    static bool IsArrayValid(const std::ranges::range auto& array) {
        return std::ranges::all_of(array, [](const auto& element) { return static_cast<bool>(element); });
    }
    static bool IsIndexValid(const std::ranges::sized_range auto& list, int32_t index) {
        return index >= 0 && index < std::ranges::ssize(list);
    }
    static void Shuffle(std::ranges::random_access_range auto& array) { CollectionUtils::Shuffle(array); }
};

} // namespace Zephrun
