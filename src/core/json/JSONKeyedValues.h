#pragma once

#include "core/json/JSONArray.h"

namespace Zephrun {

class JSONHashtable;

// Typed access to a node that stores values by key. Node must provide `Get(key)`.
template <class Node, class Key>
class JSONKeyedValues {
public:
    JSONArray* GetArray(Key key) const { return dynamic_cast<JSONArray*>(NodeAt(key)); }
    template <class Table = JSONHashtable> // a template because JSONHashtable is incomplete here
    Table* GetObject(Key key) const {
        return dynamic_cast<Table*>(NodeAt(key));
    }

    // These convert the value with ConvertTo. If it returns nullopt, the Get methods return `defaultIfFail`.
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

protected:
    // Gives the key another value of the same type. Throws TypeMismatchError if the old value has another
    // type. Returns false if there is none or it is JSON null.
    bool Replace(Key key, const JSONContent auto& value) {
        IJsonObject* const old = NodeAt(key);
        if (!old) return false;
        using ValueNode = typename decltype(NodeOf(value))::element_type;
        auto* const node = dynamic_cast<ValueNode*>(old);
        if (!node)
            throw platform::TypeMismatchError("The JSON member " + TextOf(key) + " has a different type");
        node->SetValue(value);
        return true;
    }

private:
    IJsonObject* NodeAt(Key key) const { return static_cast<const Node&>(*this).Get(key); }
    static std::string TextOf(const IJsonObject* key) {
        std::string text;
        key->Encode(text);
        return text;
    }
    static std::string TextOf(std::string_view key) { return TextOf(NodeOf(key).get()); }
};

} // namespace Zephrun
