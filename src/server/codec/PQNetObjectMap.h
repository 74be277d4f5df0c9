#pragma once

#include "platform/reflection/ValueType.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Zephrun {

class PQNetValue;

// A JSON object. Requests to the game server are built with it and responses are read from it, by member.
class PQNetObjectMap {
public:
    struct Member;

    const std::vector<Member>& Members() const { return m_members; }
    // Returns null if there is no such member. If the name occurs more than once, the last one wins.
    const PQNetValue* Find(std::string_view name) const;
    void Add(std::string name, PQNetValue value);

    // T is a bool, number, string or record, or a list of one of these. An empty std::optional is omitted.
    template <class T>
    void serialize(std::string_view name, const T& value) {
        Serialize(name, platform::valueType<T>, &value);
    }
    // Returns false if the member has the wrong type, or if it is missing and T is not a std::optional. After
    // a failure the content of `value` is unspecified.
    template <class T>
    bool deserialize(std::string_view name, T& value) const {
        return Deserialize(name, platform::valueType<T>, &value);
    }

    // These serialise and deserialise all reflected members of a record. The JSON key of `m_name` is "name".
    void SerializeRecord(const platform::ClassInfo& recordClass, const void* record);
    bool DeserializeRecord(const platform::ClassInfo& recordClass, void* record) const;
    // Reads what it can: a missing member keeps its value, and one of the wrong type is emptied.
    void FillRecord(const platform::ClassInfo& recordClass, void* record) const;

    static bool isNumeric(const PQNetValue& value);

private:
    void Serialize(std::string_view name, const platform::ValueType& type, const void* value);
    bool Deserialize(std::string_view name, const platform::ValueType& type, void* value) const;

    std::vector<Member> m_members;
};

// Any JSON value; std::monostate is null.
class PQNetValue : public std::variant<std::monostate, bool, int64_t, float, double, std::string,
                                       std::vector<PQNetValue>, PQNetObjectMap> {
public:
    using variant::variant;

    template <class T>
    const T* As() const {
        return std::get_if<T>(this);
    }
    bool IsNull() const { return index() == 0; }
};

struct PQNetObjectMap::Member {
    std::string Name;
    PQNetValue Value;
};

} // namespace Zephrun
