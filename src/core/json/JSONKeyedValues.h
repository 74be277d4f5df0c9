#pragma once

#include "core/json/JSONArray.h"

namespace Zephrun {

class JSONHashtable;

// How values are read from a node that holds them by keys. The node has `Get(key)`.
template <class Node, class Key>
class JSONKeyedValues {
public:
    JSONArray* GetArray(Key key) const { return dynamic_cast<JSONArray*>(NodeAt(key)); }
    template <class Table = JSONHashtable> // which is not complete yet
    Table* GetObject(Key key) const {
        return dynamic_cast<Table*>(NodeAt(key));
    }

    // The value as ConvertTo gives it, or what stands in for it.
    template <class T>
    std::optional<T> TryGet(Key key) const {
        return ConvertTo<T>(NodeAt(key));
    }
    std::string GetString(Key key, std::string_view defaultIfFail = {}) const {
        return TryGet<std::string>(key).value_or(std::string(defaultIfFail));
    }
    int32_t GetInt(Key key, int32_t defaultIfFail = 0) const {
        return TryGet<int32_t>(key).value_or(defaultIfFail);
    }
    int64_t GetLong(Key key, int64_t defaultIfFail = 0) const {
        return TryGet<int64_t>(key).value_or(defaultIfFail);
    }
    float GetFloat(Key key, float defaultIfFail = 0) const {
        return TryGet<float>(key).value_or(defaultIfFail);
    }
    double GetDouble(Key key, double defaultIfFail = 0) const {
        return TryGet<double>(key).value_or(defaultIfFail);
    }
    bool GetBool(Key key, bool defaultIfFail = false) const {
        return TryGet<bool>(key).value_or(defaultIfFail);
    }

private:
    IJsonObject* NodeAt(Key key) const { return static_cast<const Node&>(*this).Get(key); }
};

} // namespace Zephrun
