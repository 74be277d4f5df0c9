#pragma once

#include "core/json/JSONKeyedValues.h"

#include <unordered_map>

namespace Zephrun {

// A JSON object: nodes keyed by name, in insertion order.
class JSONHashtable : public JSONObjectPooled<JSONHashtable>,
                      public JSONKeyedValues<JSONHashtable, std::string_view> {
public:
    static constexpr int PoolSize = 200;

    struct Member {
        std::string Key;
        JSONPtr<IJsonObject> Value; // null for JSON null
    };

    static JSONPtr<JSONHashtable> Create() { return Spawn(); }

    // Throws DuplicateKeyError if the key already exists.
    void Add(std::string key, JSONPtr<IJsonObject> value);
    // Replaces an existing value of the same type. Throws TypeMismatchError if the existing value has another
    // type, and DuplicateKeyError if it is null.
    void Add(std::string_view key, const JSONContent auto& value) {
        if (!Replace(key, value)) Add(std::string(key), NodeOf(value));
    }

    // Returns null if the key is missing or its value is JSON null.
    IJsonObject* Get(std::string_view key) const;
    bool ContainsKey(std::string_view key) const { return Find(key) != nullptr; }
    std::size_t Count() const { return m_container.size(); }
    auto begin() const { return m_container.begin(); }
    auto end() const { return m_container.end(); }

    void Encode(std::string& builder) const override;
    JSONPtr<IJsonObject> Clone() const override;

protected:
    void Reset() override;

private:
    const Member* Find(std::string_view key) const;

    std::vector<Member> m_container;
    std::unordered_map<std::string, std::size_t> m_indices; // key to index; only for large objects
};

} // namespace Zephrun
