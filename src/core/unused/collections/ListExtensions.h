#pragma once

#include "core/collections/CollectionUtils.h"

#include <random>
#include <vector>

namespace Zephrun {

// Helpers that modify a std::vector.
class ListExtensions {
public:
    template <class T>
    static void AddUnique(std::vector<T>& list, const std::type_identity_t<T>& entry) {
        if (std::ranges::find(list, entry) == list.end()) list.push_back(entry);
    }

    template <class T>
    static void Shuffle(std::vector<T>& list) {
        CollectionUtils::Shuffle(list);
    }
    // Fisher-Yates shuffle from the front, with the caller's random generator.
    template <class T>
    static void Shuffle(std::vector<T>& list, std::uniform_random_bit_generator auto& random) {
        for (std::size_t i = 0; i + 1 < list.size(); ++i)
            std::swap(list[i], list[std::uniform_int_distribution(i, list.size() - 1)(random)]);
    }
};

// Helpers that only read a list.
class ReadOnlyListExtensions {
public:
    // Returns the first element that matches the predicate, or null.
    template <class List, class Test>
    static const std::ranges::range_value_t<List>* Find(const List& list, Test func) {
        const auto found = std::ranges::find_if(list, func);
        return found == std::ranges::end(list) ? nullptr : &*found;
    }
};

} // namespace Zephrun
