#pragma once

#include "core/unused/collections/DictionaryExtensions.h"

#include <map>

namespace Zephrun {

// A map that returns a default value for a missing key without inserting it.
template <class TKey, class TValue, class Order = std::less<>>
class DictionaryWithDefault : public std::map<TKey, TValue, Order> {
public:
    using std::map<TKey, TValue, Order>::map;

    // Read-only. Use insert_or_assign to write.
    const TValue operator[](const TKey& key) const {
        return DictionaryExtensions::TryGetWithDefault(*this, key, {});
    }
    // Returns the first value that matches the predicate, or null.
    template <class Test>
    const TValue* FindValue(Test match) const {
        for (const auto& [key, value] : *this) {
            if (match(value)) return &value;
        }
        return nullptr;
    }
};

// A map that inserts a default value when a missing key is read, which std::map already does.
template <class TKey, class TValue, class Order = std::less<>>
using DictionaryWithNew = std::map<TKey, TValue, Order>;

} // namespace Zephrun
