#pragma once

#include "core/json/JSONHashtable.h"

namespace Zephrun {

// A map from nodes to nodes, in insertion order. It is encoded as a JSON object whose first member is a
// marker. Keys are compared by identity, not by value.
class JSONDictionary : public JSONObjectPooled<JSONDictionary>,
                       public JSONKeyedValues<JSONDictionary, const IJsonObject*> {
public:
    // The marker member's name and value, exactly as they appear in the JSON text.
    static constexpr std::string_view TokenDictionaryKey = R"("TokenDictionaryKey")";
    static constexpr std::string_view TokenDictionaryValue = R"("TokenDictionaryValue")";

    struct Entry {
        JSONPtr<IJsonObject> Key;   // never null
        JSONPtr<IJsonObject> Value; // null for JSON null
    };

    static JSONPtr<JSONDictionary> Create() { return Spawn(); }

    void Add(JSONPtr<IJsonObject> key, JSONPtr<IJsonObject> value) {
        m_container.push_back({std::move(key), std::move(value)});
    }
    void Add(JSONPtr<IJsonObject> key, const JSONContent auto& value) { Add(std::move(key), NodeOf(value)); }
    // Replaces the value of one of the dictionary's keys by another of the same type. Throws
    // TypeMismatchError if the old value has another type, and DuplicateKeyError if it is null.
    void Add(const IJsonObject* key, const JSONContent auto& value) {
        if (!ContainsKey(key)) throw platform::KeyNotFoundError("The key is not in the JSON dictionary");
        if (!Replace(key, value)) throw platform::DuplicateKeyError("The key already has the value null");
    }

    // Returns null if the key is missing or its value is JSON null.
    IJsonObject* Get(const IJsonObject* key) const;
    bool ContainsKey(const IJsonObject* key) const { return Find(key) != nullptr; }
    std::size_t Count() const { return m_container.size(); }
    auto begin() const { return m_container.begin(); }
    auto end() const { return m_container.end(); }

    void Encode(std::string& builder) const override;
    // Appends the opening brace and the marker.
    static void EncodeHeader(std::string& builder);
    JSONPtr<IJsonObject> Clone() const override;

protected:
    void Reset() override { m_container.clear(); }

private:
    const Entry* Find(const IJsonObject* key) const;

    std::vector<Entry> m_container;
};

} // namespace Zephrun
