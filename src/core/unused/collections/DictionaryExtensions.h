#pragma once

#include <utility>
#include <vector>

namespace Zephrun {

// Lookup and insertion helpers for any standard map.
class DictionaryExtensions {
public:
    template <class Map>
    static typename Map::mapped_type TryGetWithDefault(const Map& dictionary,
                                                       const typename Map::key_type& key,
                                                       typename Map::mapped_type defaultValue) {
        const auto found = dictionary.find(key);
        return found == dictionary.end() ? defaultValue : found->second;
    }
    template <class Map>
    static typename Map::mapped_type& TryGetOrNew(Map& dictionary, const typename Map::key_type& key) {
        return dictionary[key];
    }
    template <class Map>
    static void AddOrReplace(Map& dictionary, const typename Map::key_type& key,
                             typename Map::mapped_type value) {
        dictionary.insert_or_assign(key, std::move(value));
    }
    template <class Map>
    static std::vector<typename Map::mapped_type> GetValues(const Map& dictionary) {
        std::vector<typename Map::mapped_type> values;
        for (const auto& [key, value] : dictionary) values.push_back(value);
        return values;
    }
};

} // namespace Zephrun
