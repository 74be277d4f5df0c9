#pragma once

#include "platform/reflection/ValueType.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Zephrun {

class PQNetValue;

// A JSON object: how everything that the game server sends or gets is built, and read member by member.
class PQNetObjectMap {
public:
    struct Member;

    const std::vector<Member>& Members() const { return m_members; }
    // Null without such a member; the last one counts of several.
    const PQNetValue* Find(std::string_view name) const;
    void Add(std::string name, PQNetValue value);

    // T is a bool, a number, a text, a record, or a list of one of these. A std::optional that is empty is
    // left out.
    template <class T>
    void serialize(std::string_view name, const T& value) {
        Serialize(name, platform::valueType<T>, &value);
    }
    // False when the member holds another kind of value, or is missing though T is no std::optional. What it
    // leaves behind then is of no use.
    template <class T>
    bool deserialize(std::string_view name, T& value) const {
        return Deserialize(name, platform::valueType<T>, &value);
    }

    // The same for all members that a record lists. The key of `m_name` is "name".
    void SerializeRecord(const platform::ClassInfo& recordClass, const void* record);
    bool DeserializeRecord(const platform::ClassInfo& recordClass, void* record) const;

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
