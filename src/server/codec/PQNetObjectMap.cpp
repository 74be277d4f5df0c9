/*
 * Moves data between C++ records and JSON members with the help of reflection. ToJson and FromJson
 * switch on the kind of a type and recurse for lists and records. Serialize and Deserialize wrap
 * them to handle optional members, and the record methods apply those to each reflected member.
 * DeserializeRecord is strict and gives up at the first bad member, while FillRecord takes what it
 * can.
 */
#include "server/codec/PQNetObjectMap.h"

#include "core/Platform.h"
#include "platform/Errors.h"

namespace Zephrun {

namespace {

using Kind = ValueType::Kind;
using Array = std::vector<PQNetValue>;

PQNetValue ToJson(const ValueType& type, const void* value) {
    switch (type.ValueKind) {
    case Kind::Bool:
        return *static_cast<const bool*>(value);
    case Kind::Int32:
        // PQNetValue has a single integer type, so 32-bit values are widened here and checked for
        // range when they are read back.
        return int64_t{*static_cast<const int32_t*>(value)};
    case Kind::Int64:
        return *static_cast<const int64_t*>(value);
    case Kind::Float:
        return *static_cast<const float*>(value);
    case Kind::Double:
        return *static_cast<const double*>(value);
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::List: {
        Array array(type.List->Size(value));
        for (std::size_t i = 0; i < array.size(); ++i)
            array[i] = ToJson(*type.List->Element, type.List->At(const_cast<void*>(value), i));
        return array;
    }
    case Kind::Record: {
        PQNetObjectMap map;
        map.SerializeRecord(type.Class(), value);
        return map;
    }
    default:
        throw TypeMismatchError("Unsupported type for JSON: " + std::string(type.Tag->Name));
    }
}

// Rounds a floating-point value to the nearest integer (ties to even).
std::optional<int64_t> ToInteger(const PQNetValue& json) {
    if (const int64_t* integer = json.As<int64_t>()) return *integer;
    const float* single = json.As<float>();
    const double* fraction = json.As<double>();
    if (!single && !fraction) return {};
    const double rounded = std::nearbyint(single ? *single : *fraction);
    constexpr double limit = 0x1p63;
    // Written as a negated range so that NaN, which fails every comparison, is refused too. -2^63
    // fits an int64_t and 2^63 does not, hence the different comparisons.
    if (!(rounded >= -limit && rounded < limit)) return {};
    return static_cast<int64_t>(rounded);
}

template <class T>
bool ReadWhole(const PQNetValue& json, void* value) {
    const std::optional<int64_t> integer = ToInteger(json);
    // A value outside T's range is refused and not wrapped: 3000000000 fails for an int32_t.
    if (!integer || !std::in_range<T>(*integer)) return false;
    *static_cast<T*>(value) = static_cast<T>(*integer);
    return true;
}

template <class T>
bool ReadFloat(const PQNetValue& json, void* value) {
    T& fraction = *static_cast<T*>(value);
    if (const int64_t* integer = json.As<int64_t>())
        fraction = static_cast<T>(*integer);
    else if (const float* single = json.As<float>())
        fraction = *single;
    else if (const double* longer = json.As<double>())
        fraction = static_cast<T>(*longer);
    else
        return false;
    return true;
}

template <class T>
bool ReadExactType(const PQNetValue& json, void* value) {
    // No conversion takes place: the number 1 is not accepted as a bool, nor 12 as a string.
    const T* stored = json.As<T>();
    if (stored) *static_cast<T*>(value) = *stored;
    return stored;
}

bool FromJson(const PQNetValue& json, const ValueType& type, void* value);

bool ReadArray(const PQNetValue& json, const ValueType::ListAccess& list, void* value) {
    const Array* array = json.As<Array>();
    if (!array) return false;
    // Drops the old elements first, so that each element read below starts out new and not with
    // earlier content.
    list.Resize(value, 0);
    for (std::size_t i = 0; i < array->size(); ++i) {
        // One by one, so that a long list of invalid entries ends at the first one, before it takes any
        // memory.
        list.Resize(value, i + 1);
        if (!FromJson((*array)[i], *list.Element, list.At(value, i))) return false;
    }
    return true;
}

bool FromJson(const PQNetValue& json, const ValueType& type, void* value) {
    switch (type.ValueKind) {
    case Kind::Bool:
        return ReadExactType<bool>(json, value);
    case Kind::Int32:
        return ReadWhole<int32_t>(json, value);
    case Kind::Int64:
        return ReadWhole<int64_t>(json, value);
    case Kind::Float:
        return ReadFloat<float>(json, value);
    case Kind::Double:
        return ReadFloat<double>(json, value);
    case Kind::Text:
        return ReadExactType<std::string>(json, value);
    case Kind::List:
        return ReadArray(json, *type.List, value);
    case Kind::Record: {
        const PQNetObjectMap* map = json.As<PQNetObjectMap>();
        return map && map->DeserializeRecord(type.Class(), value);
    }
    default:
        throw TypeMismatchError("Unsupported type for JSON: " + std::string(type.Tag->Name));
    }
}

// Besides an absent member, null counts as missing for a string or list, and any non-object for a record.
bool IsMissing(const PQNetValue* json, const ValueType& type) {
    if (!json) return true;
    // A record given as null, a number or a list therefore counts as absent, which an optional
    // member accepts. A null number or bool is not missing and goes on to FromJson, which refuses
    // it.
    if (type.ValueKind == Kind::Record) return !json->As<PQNetObjectMap>();
    return json->IsNull() && (type.ValueKind == Kind::Text || type.ValueKind == Kind::List);
}

// Cuts off the first two characters without checking them, so `m_playerId` gives "playerId".
// Reflected members must have the prefix.
std::string_view KeyOf(const Member& member) { return member.Name.substr(std::string_view("m_").size()); }

} // namespace

const PQNetValue* PQNetObjectMap::Find(std::string_view name) const {
    const auto found = std::find_if(m_members.rbegin(), m_members.rend(),
                                    [&](const Member& member) { return member.Name == name; });
    return found == m_members.rend() ? nullptr : &found->Value;
}

void PQNetObjectMap::Add(std::string name, PQNetValue value) {
    // Does not look for an existing member of that name. Duplicates stay in the list and are all
    // written by Encode; only Find prefers the last.
    m_members.push_back({std::move(name), std::move(value)});
}

void PQNetObjectMap::Serialize(std::string_view name, const ValueType& type, const void* value) {
    if (!type.Optional) return Add(std::string(name), ToJson(type, value));
    // An empty optional gives null here, and no member is added. Otherwise the value inside is
    // serialised under the same name.
    if (const void* present = type.Optional->Get(value)) Serialize(name, *type.Optional->Element, present);
}

bool PQNetObjectMap::Deserialize(std::string_view name, const ValueType& type, void* value) const {
    const PQNetValue* json = Find(name);
    const ValueType& element = type.Optional ? *type.Optional->Element : type;
    // For a missing optional this succeeds without touching `value`, so whatever it held before
    // remains.
    if (IsMissing(json, element)) return type.Optional;
    // `Make` fills the optional before the value is read into it, so after a failure it is no
    // longer empty.
    return FromJson(*json, element, type.Optional ? type.Optional->Make(value) : value);
}

void PQNetObjectMap::SerializeRecord(const ClassInfo& recordClass, const void* record) {
    m_members.reserve(m_members.size() + recordClass.Members().size());
    for (const platform::Member& member : recordClass.Members())
        Serialize(KeyOf(member), *member.Field, member.FieldOf(const_cast<void*>(record)));
}

bool PQNetObjectMap::DeserializeRecord(const ClassInfo& recordClass, void* record) const {
    // Stops at the first member that fails, which leaves the later ones unread and the record
    // partly filled.
    return std::ranges::all_of(recordClass.Members(), [&](const platform::Member& member) {
        return Deserialize(KeyOf(member), *member.Field, member.FieldOf(record));
    });
}

void PQNetObjectMap::FillRecord(const ClassInfo& recordClass, void* record) const {
    for (const platform::Member& member : recordClass.Members()) {
        const std::string_view key = KeyOf(member);
        if (!Find(key)) continue;
        Value value;
        value.Make(*member.Field);
        // The member is read into a temporary, so a failure halfway, say in the third entry of a
        // list, never leaves half a value in the record. Making the temporary anew discards such
        // remains, and the empty value is then assigned.
        if (!Deserialize(key, *member.Field, value.Address())) value.Make(*member.Field);
        member.Field->Assign(member.FieldOf(record), value.Address());
    }
}

bool PQNetObjectMap::isNumeric(const PQNetValue& value) {
    return value.As<int64_t>() || value.As<float>() || value.As<double>();
}

} // namespace Zephrun
