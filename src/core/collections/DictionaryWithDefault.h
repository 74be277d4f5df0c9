#pragma once

#include "core/collections/DictionaryExtensions.h"

#include <map>

namespace Zephrun {

// A map in which a missing key reads as a new value and stays missing.
template <class TKey, class TValue, class Order = std::less<>>
class DictionaryWithDefault : public std::map<TKey, TValue, Order> {
public:
    using std::map<TKey, TValue, Order>::map;

    // Only reads; insert_or_assign writes.
    const TValue operator[](const TKey& key) const {
        return DictionaryExtensions::TryGetWithDefault(*this, key, {});
    }
    // The first value for which the test holds, or none.
    template <class Test>
    const TValue* FindValue(Test match) const {
        for (const auto& [key, value] : *this) {
            if (match(value)) return &value;
        }
        return nullptr;
    }
};

// Its twin, in which reading a missing key adds a new value, is the standard library's own.
template <class TKey, class TValue, class Order = std::less<>>
using DictionaryWithNew = std::map<TKey, TValue, Order>;

} // namespace Zephrun
