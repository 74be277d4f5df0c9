#pragma once

#include "core/json/JSONHashtable.h"

namespace Zephrun {

// Nodes by nodes, in the order in which they were added. A text shows it as an object that begins with a
// mark. A key is found by itself alone, not by an equal one.
class JSONDictionary : public JSONObjectPooled<JSONDictionary>,
                       public JSONKeyedValues<JSONDictionary, const IJsonObject*> {
public:
    // The mark, a member with its value, as they stand in a text.
    static constexpr std::string_view TokenDictionaryKey = R"("TokenDictionaryKey")";
    static constexpr std::string_view TokenDictionaryValue = R"("TokenDictionaryValue")";

    struct Entry {
        JSONPtr<IJsonObject> Key;   // always there
        JSONPtr<IJsonObject> Value; // none for null
    };

    static JSONPtr<JSONDictionary> Create() { return Spawn(); }

    void Add(JSONPtr<IJsonObject> key, JSONPtr<IJsonObject> value) {
        m_container.push_back({std::move(key), std::move(value)});
    }
    void Add(JSONPtr<IJsonObject> key, const SingleValue auto& value) { Add(std::move(key), NodeOf(value)); }
    void Add(JSONPtr<IJsonObject> key, const ValueList auto& values) {
        Add(std::move(key), JSONArray::Create(values));
    }

    // None when the key is absent or holds null.
    IJsonObject* Get(const IJsonObject* key) const;
    bool ContainsKey(const IJsonObject* key) const { return Find(key) != nullptr; }
    std::size_t Count() const { return m_container.size(); }
    auto begin() const { return m_container.begin(); }
    auto end() const { return m_container.end(); }

    void Encode(std::string& builder) const override;
    // The bracket and the mark.
    static void EncodeOpening(std::string& builder);
    JSONPtr<IJsonObject> Clone() const override;

protected:
    void Reset() override { m_container.clear(); }

private:
    const Entry* Find(const IJsonObject* key) const;

    std::vector<Entry> m_container;
};

} // namespace Zephrun
