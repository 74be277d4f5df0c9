#pragma once

#include "core/json/IJsonObject.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Zephrun {

// A node that holds one value.
template <class T, class Node>
class JSONValue : public JSONObjectPooled<Node> {
public:
    static JSONPtr<Node> Create(const T& value) {
        JSONPtr<Node> node = Node::Spawn();
        node->Value = value;
        return node;
    }
    JSONPtr<IJsonObject> Clone() const override { return Create(Value); }

    T Value{};

protected:
    void Reset() override { Value = T(); }
};

class JSONBool : public JSONValue<bool, JSONBool> {
public:
    static constexpr int PoolSize = 150;
    void Encode(std::string& builder) const override { builder.append(Value ? "true" : "false"); }
};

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

class JSONString : public JSONValue<std::string, JSONString> {
public:
    static constexpr int PoolSize = 1000;
    void Encode(std::string& builder) const override { Append(Value, builder); }

    // The text between quotes and with its escapes.
    static void Append(std::string_view text, std::string& builder);

protected:
    void Reset() override { Value.clear(); } // keeps its memory
};

// A node for one value of the program.
inline JSONPtr<IJsonObject> NodeOf(bool value) { return JSONBool::Create(value); }
inline JSONPtr<IJsonObject> NodeOf(std::integral auto value) { return JSONLong::Create(value); }
inline JSONPtr<IJsonObject> NodeOf(std::floating_point auto value) { return JSONDouble::Create(value); }
inline JSONPtr<IJsonObject> NodeOf(std::string_view value) { return JSONString::Create(std::string(value)); }

// The node's value as a T: a bool, int32_t, int64_t, float, double or text. Whole numbers are decimals too,
// but not the other way round, and the words true and false are bools. None for no node and any other kind.
template <class T>
std::optional<T> ConvertTo(const IJsonObject* node);

} // namespace Zephrun
