#pragma once

#include "core/json/JSONKeyedValues.h"

#include <concepts>
#include <unordered_map>

namespace Zephrun {

// An object of a JSON text: nodes by name, in the order in which they were added.
class JSONHashtable : public JSONObjectPooled<JSONHashtable>,
                      public JSONKeyedValues<JSONHashtable, std::string_view> {
public:
    static constexpr int PoolSize = 200;

    struct Member {
        std::string Key;
        JSONPtr<IJsonObject> Value; // none for null
    };

    static JSONPtr<JSONHashtable> Create() { return Spawn(); }

    // A DuplicateKeyError when the key is there.
    void Add(std::string key, JSONPtr<IJsonObject> value);
    // Replaces an earlier value of the same kind; a TypeMismatchError when it is of another one, and a
    // DuplicateKeyError when it is null.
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

    // None when the key is absent or holds null.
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
        FailOnKind(member.Key);
    }
    [[noreturn]] static void FailOnKind(const std::string& key);
    const Member* Find(std::string_view key) const;

    std::vector<Member> m_container;
    std::unordered_map<std::string, std::size_t> m_places; // only of large objects
};

} // namespace Zephrun
