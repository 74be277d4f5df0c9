#pragma once

#include "core/json/IJsonObject.h"

#include <cstdint>
#include <optional>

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

// The node's value as a T: a bool, int32_t, int64_t, float, double or text. Whole numbers are decimals too,
// but not the other way round, and the words true and false are bools. None for no node and any other kind.
template <class T>
std::optional<T> ConvertTo(const IJsonObject* node);

} // namespace Zephrun
