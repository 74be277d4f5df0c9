#pragma once

#include "platform/objects/Random.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <ranges>

namespace Zephrun {

// Searching and shuffling for any range.
class CollectionUtils {
public:
    // Returns the first item whose score is closest to 0, or null if there are no items.
    template <class Items, class Comparison>
    static const std::ranges::range_value_t<Items>* BestMatch(const Items& items, Comparison comparison) {
        const std::ranges::range_value_t<Items>* best = nullptr;
        int64_t minDistance = std::numeric_limits<int32_t>::max();
        for (const auto& item : items) {
            const int64_t distance = std::abs(int64_t{comparison(item)});
            if (distance >= minDistance) continue;
            best = &item;
            minDistance = distance;
        }
        return best;
    }

    // Fisher-Yates shuffle from the back. Takes size - 1 numbers from the engine's random generator.
    static void Shuffle(std::ranges::random_access_range auto& list) {
        for (auto n = static_cast<int32_t>(std::ranges::size(list)); n > 1; --n)
            std::swap(list[platform::Random::Range(0, n)], list[n - 1]);
    }
};

} // namespace Zephrun
