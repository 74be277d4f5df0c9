#pragma once

#include "core/json/IJsonObject.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Zephrun {

// A node that holds a number or a bool.
template <class T, class Node>
class JSONValue : public JSONObjectPooled<Node> {
public:
    static JSONPtr<Node> Create(T value) {
        JSONPtr<Node> node = Node::Spawn();
        node->SetValue(value);
        return node;
    }

    T Value() const { return m_value; }
    void SetValue(T value) { m_value = value; }

    JSONPtr<IJsonObject> Clone() const override { return Create(m_value); }

protected:
    void Reset() override { m_value = T(); }

private:
    T m_value{};
};

// A node that holds true or false.
class JSONBool : public JSONValue<bool, JSONBool> {
public:
    static constexpr int PoolSize = 150;
    void Encode(std::string& builder) const override { builder.append(Value() ? "true" : "false"); }
};

// A node that holds a 64-bit integer.
class JSONLong : public JSONValue<int64_t, JSONLong> {
public:
    static constexpr int PoolSize = 500;
    void Encode(std::string& builder) const override;
};

// Written with up to four decimals.
class JSONDouble : public JSONValue<double, JSONDouble> {
public:
    void Encode(std::string& builder) const override;
};

// A string node. A node without a value is encoded as the quoted string "null".
class JSONString : public JSONObjectPooled<JSONString> {
public:
    static constexpr int PoolSize = 1000;

    static JSONPtr<JSONString> Create(std::optional<std::string_view> value) {
        JSONPtr<JSONString> node = Spawn();
        node->SetValue(value);
        return node;
    }

    std::optional<std::string_view> Value() const {
        return m_hasValue ? std::optional<std::string_view>(m_value) : std::nullopt;
    }
    void SetValue(std::optional<std::string_view> value) {
        m_value = value.value_or("");
        m_hasValue = value.has_value();
    }

    void Encode(std::string& builder) const override;
    JSONPtr<IJsonObject> Clone() const override { return Create(Value()); }

protected:
    void Reset() override { m_hasValue = false; }

private:
    std::string m_value; // keeps its capacity while the node is in the pool
    bool m_hasValue = false;
};

// Wraps a bool, a number or a string in a node.
inline JSONPtr<JSONBool> NodeOf(bool value) { return JSONBool::Create(value); }
inline JSONPtr<JSONLong> NodeOf(std::integral auto value) { return JSONLong::Create(value); }
inline JSONPtr<JSONDouble> NodeOf(std::floating_point auto value) { return JSONDouble::Create(value); }
inline JSONPtr<JSONString> NodeOf(std::string_view value) { return JSONString::Create(value); }
inline JSONPtr<JSONString> NodeOf(const char* value) { return JSONString::Create(value); } // avoids bool
inline JSONPtr<JSONString> NodeOf(const std::same_as<std::optional<std::string>> auto& value) {
    return JSONString::Create(value);
}

// Converts the node's value to T: bool, int32_t, int64_t, float, double or std::string. Integers convert to
// floating point, but not the reverse. The strings "true" and "false" convert to bool; converting any other
// string to bool throws FormatError. Returns nullopt for a null node or any other type mismatch.
template <class T>
std::optional<T> ConvertTo(const IJsonObject* node);

} // namespace Zephrun
