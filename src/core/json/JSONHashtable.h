#pragma once

#include "core/json/JSONArray.h"

#include <concepts>
#include <unordered_map>

namespace Zephrun {

// An object of a JSON text: nodes by name, in the order in which they were added.
class JSONHashtable : public JSONObjectPooled<JSONHashtable> {
public:
    static constexpr int PoolSize = 200;

    struct Member {
        std::string Key;
        JSONPtr<IJsonObject> Value; // none for null
    };

    static JSONPtr<JSONHashtable> Create() { return Spawn(); }

    // A DuplicateKeyError when the key is there.
    void Add(std::string key, JSONPtr<IJsonObject> value);
    // Replaces an earlier value of the same kind; a TypeMismatchError when it is of another one.
    void Add(std::string_view key, bool value) { Set<JSONBool>(key, value); }
    void Add(std::string_view key, std::integral auto value) {
        Set<JSONLong>(key, static_cast<int64_t>(value));
    }
    void Add(std::string_view key, std::floating_point auto value) {
        Set<JSONDouble>(key, static_cast<double>(value));
    }
    void Add(std::string_view key, std::string_view value) { Set<JSONString>(key, std::string(value)); }
    void Add(std::string_view key, const char* value) { Add(key, std::string_view(value)); }
    template <ValueList Values>
    void Add(std::string_view key, const Values& values) {
        if (!Find(key)) Add(std::string(key), JSONArray::Create());
        ValueOf<JSONArray>(*Find(key)).Assign(values);
    }

    // None when the key is absent or holds null.
    IJsonObject* Get(std::string_view key) const;
    bool ContainsKey(std::string_view key) const { return Find(key) != nullptr; }
    JSONHashtable* GetObject(std::string_view key) const { return dynamic_cast<JSONHashtable*>(Get(key)); }
    JSONArray* GetArray(std::string_view key) const { return dynamic_cast<JSONArray*>(Get(key)); }

    // The value as ConvertTo gives it, or what stands in for it.
    template <class T>
    std::optional<T> TryGet(std::string_view key) const {
        return ConvertTo<T>(Get(key));
    }
    std::string GetString(std::string_view key, std::string_view defaultIfFail = {}) const {
        return TryGet<std::string>(key).value_or(std::string(defaultIfFail));
    }
    int32_t GetInt(std::string_view key, int32_t defaultIfFail = 0) const {
        return TryGet<int32_t>(key).value_or(defaultIfFail);
    }
    int64_t GetLong(std::string_view key, int64_t defaultIfFail = 0) const {
        return TryGet<int64_t>(key).value_or(defaultIfFail);
    }
    double GetDouble(std::string_view key, double defaultIfFail = 0) const {
        return TryGet<double>(key).value_or(defaultIfFail);
    }
    bool GetBool(std::string_view key, bool defaultIfFail = false) const {
        return TryGet<bool>(key).value_or(defaultIfFail);
    }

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
        if (!known) return Add(std::string(key), Node::Create(std::move(value)));
        ValueOf<Node>(*known).Value = std::move(value);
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
