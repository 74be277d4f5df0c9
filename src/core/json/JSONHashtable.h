#pragma once

#include "core/json/JSONKeyedValues.h"

#include <concepts>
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
    // These overloads replace an existing value of the same type. They throw TypeMismatchError if the
    // existing value has another type, and DuplicateKeyError if it is null.
    void Add(std::string_view key, bool value) { Set<JSONBool>(key, value); }
    void Add(std::string_view key, std::integral auto value) {
        Set<JSONLong>(key, static_cast<int64_t>(value));
    }
    void Add(std::string_view key, std::floating_point auto value) {
        Set<JSONDouble>(key, static_cast<double>(value));
    }
    void Add(std::string_view key, std::string_view value) { Set<JSONString>(key, value); }
    void Add(std::string_view key, const std::same_as<std::optional<std::string>> auto& value) {
        Set<JSONString>(key, std::optional<std::string_view>(value));
    }
    void Add(std::string_view key, const char* value) { Add(key, std::string_view(value)); }
    template <ValueList Values>
    void Add(std::string_view key, const Values& values) {
        if (!Get(key)) return Add(std::string(key), JSONArray::Create(values));
        ValueOf<JSONArray>(*Find(key)).Assign(values);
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
    template <class Node, class T>
    void Set(std::string_view key, T value) {
        const Member* const known = Find(key);
        if (!known || !known->Value) return Add(std::string(key), Node::Create(value));
        ValueOf<Node>(*known).SetValue(value);
    }
    template <class Node>
    static Node& ValueOf(const Member& member) {
        if (auto* node = dynamic_cast<Node*>(member.Value.get())) return *node;
        ThrowTypeMismatch(member.Key);
    }
    [[noreturn]] static void ThrowTypeMismatch(const std::string& key);
    const Member* Find(std::string_view key) const;

    std::vector<Member> m_container;
    std::unordered_map<std::string, std::size_t> m_indices; // key to index; only for large objects
};

} // namespace Zephrun
