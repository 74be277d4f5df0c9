/*
 * Describes C++ types to code that holds only an address, by one constant table of function
 * pointers for each type. ValueKindOf classifies the type, and DescribeType fills the entries that
 * this kind and the type's own members allow. An entry the type cannot support stays null, so
 * callers must check before they call. Lists, maps and optionals point to the description of their
 * element, which lets code walk nested data. Parsing goes through ValueType::Parse to ParseValue,
 * which picks a parser by kind.
 */
#pragma once

#include "platform/reflection/Enumeration.h"
#include "platform/reflection/TypeTag.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <new>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace platform {

class Asset;
class ClassInfo;
class CopyMap;
class Entity;
template <class T>
class Ref;

// Type-erased operations for one value type: construct, copy, compare and parse.
struct ValueType {
    enum class Kind : std::uint8_t {
        Bool,
        // Any integer of up to four bytes, signed or not, so code that reads one must also look at
        // Size.
        Int32,
        Int64,
        Float,
        Double,
        Text,
        Enum,
        Floats, // a point, a colour or a rotation
        List,
        Map, // with string keys
        Optional,
        Record,
        Reference,
        Asset,
        // Matches no other kind, yet may still have Parse, RemapReferences or SetMember.
        Other
    };
    // At does not check the index. Resize may move the elements, so addresses from At must be
    // fetched again after it.
    struct ListAccess {
        const ValueType* Element;
        std::size_t (*Size)(const void* list);
        void (*Resize)(void* list, std::size_t size);
        void* (*At)(void* list, std::size_t index);
    };
    struct MapAccess {
        using Visit = std::function<void(std::string_view key, const void* value)>;
        const ValueType* Element;
        void* (*At)(void* map, std::string_view key); // inserts the key if it is missing
        // Visits in key order, because the maps are std::map; the key is a view into the map.
        void (*VisitAll)(const void* map, const Visit& visit);
    };
    struct OptionalAccess {
        const ValueType* Element;
        const void* (*Get)(const void* optional); // null when there is no value
        void* (*Make)(void* optional);            // constructs a new value
    };

    Kind ValueKind;
    const TypeTag* Tag;
    std::uint32_t Size;
    std::uint32_t Alignment;
    // Needs unused memory of the given Size and Alignment. Null if the type has no default
    // constructor.
    void (*Construct)(void* at) = nullptr;
    // Ends the value's life but does not free its memory.
    void (*Destroy)(void* at) = nullptr;
    // The target must already hold a constructed value. Null if the type cannot be copy-assigned.
    void (*Assign)(void* to, const void* from) = nullptr;
    bool (*Equal)(const void* a, const void* b) = nullptr;           // null if the type has no equality
    bool (*Parse)(std::string_view text, void* to) = nullptr;        // null if the type cannot be parsed
    std::string_view ExpectedFormat = {};                            // for error messages
    const Enumeration& (*Members)() = nullptr;                       // for enumerations
    const ClassInfo& (*Class)() = nullptr;                           // for records, assets and references
    const ListAccess* List = nullptr;                                // for lists
    const MapAccess* Map = nullptr;                                  // for maps
    const OptionalAccess* Optional = nullptr;                        // for optionals
    Entity* (*GetReference)(const void* reference) = nullptr;        // for references
    void (*SetReference)(void* reference, Entity* target) = nullptr; // for references
    void (*RemapReferences)(void* value,
                            const CopyMap& copies) = nullptr; // for other types that contain references
    // For types that refer to a member of an object or component.
    void (*SetMember)(void* value, Entity& target, std::string_view member) = nullptr;
};

// Declared here because valueType is initialised from it, while its definition needs valueType for
// the elements of containers.
template <class T>
consteval ValueType DescribeType();
// The description of T, which must be a complete type. Each type has one, so types are compared by address.
template <class T>
inline constexpr ValueType valueType = DescribeType<T>();

// --- Classifying and parsing types ---

bool ParseFloats(std::string_view text, std::span<float> to);
// "#RRGGBB" or "#RRGGBBAA", or four floats.
bool ParseColor(std::string_view text, glm::vec4& to);
// Euler angles in degrees.
bool ParseRotation(std::string_view text, glm::quat& to);
std::shared_ptr<Asset> LoadAsset(const ClassInfo& assetClass, std::string_view path);

// Zero means that the type is not made of floats; ValueKindOf and isPlainValue test for that.
template <class T>
inline constexpr std::size_t floatsIn = 0;
template <>
inline constexpr std::size_t floatsIn<glm::vec2> = 2;
template <>
inline constexpr std::size_t floatsIn<glm::vec3> = 3;
template <>
inline constexpr std::size_t floatsIn<glm::vec4> = 4;
// Counts the stored floats; the text form has three angles instead.
template <>
inline constexpr std::size_t floatsIn<glm::quat> = 4;

// The name of the member type in a specialisation (List, Map, Optional, Target or Asset) tells
// ValueKindOf which kind it is. Types without a specialisation have none of them.
template <class T>
struct ElementOf {};
template <class T>
struct ElementOf<std::vector<T>> {
    using List = T;
};
// For lists of bools, because the elements of a std::vector<bool> have no addresses.
template <>
struct ElementOf<std::deque<bool>> {
    using List = bool;
};
// Only maps with std::less<> match, which lets mapAccess look up a string_view without building a
// string.
template <class T>
struct ElementOf<std::map<std::string, T, std::less<>>> {
    using Map = T;
};
template <class T>
struct ElementOf<std::optional<T>> {
    using Optional = T;
};
template <class T>
struct ElementOf<Ref<T>> {
    using Target = T;
};
template <class T>
struct ElementOf<std::shared_ptr<T>> {
    static_assert(sizeof(T) > 0,
                  "include the header of T: an incomplete type would not be found to be an asset");
    using Asset = std::remove_const_t<T>;
};

// A custom type becomes parseable by declaring `bool FromText(std::string_view, T&)`. It can also declare
// `static constexpr std::string_view ExpectedFormat`, which is shown in parse errors.
template <class T>
concept HasFromText = requires(T& value) {
    FromText(std::string_view(), value);
};

// The order of the tests matters: bool is also integral and must be caught first. A shared_ptr is
// an Asset only if its target has AssetBase, so std::shared_ptr<int> ends up as Other.
template <class T>
consteval ValueType::Kind ValueKindOf() {
    using enum ValueType::Kind;
    if constexpr (std::is_same_v<T, bool>)
        return Bool;
    else if constexpr (std::is_enum_v<T>)
        return Enum;
    else if constexpr (std::is_integral_v<T>)
        return sizeof(T) <= 4 ? Int32 : Int64;
    else if constexpr (std::is_same_v<T, float>)
        return Float;
    else if constexpr (std::is_same_v<T, double>)
        return Double;
    else if constexpr (std::is_same_v<T, std::string>)
        return Text;
    else if constexpr (floatsIn<T> != 0)
        return Floats;
    else if constexpr (requires { typename ElementOf<T>::List; })
        return List;
    else if constexpr (requires { typename ElementOf<T>::Map; })
        return Map;
    else if constexpr (requires { typename ElementOf<T>::Optional; })
        return Optional;
    else if constexpr (requires { typename ElementOf<T>::Target; })
        return Reference;
    else if constexpr (requires { typename ElementOf<T>::Asset::AssetBase; })
        return Asset;
    else if constexpr (requires { T::s_record; })
        return Record;
    else
        return Other;
}

// The address must hold a constructed T. After a failure the old value may be gone: a failed asset
// load leaves null, and ParseFloats may have stored the first numbers already, whereas single
// numbers, bools and enumerations stay unchanged.
template <class T>
bool ParseValue(std::string_view text, void* address) {
    constexpr ValueType::Kind kind = ValueKindOf<T>();
    T& to = *static_cast<T*>(address);
    const auto take = [&](const auto& parsed) {
        if (parsed) to = *parsed;
        return parsed.has_value();
    };
    if constexpr (kind == ValueType::Kind::Bool) {
        return take(ParseBool(text));
    } else if constexpr (kind == ValueType::Kind::Text) {
        // Text is taken as it is, with its spaces, and cannot fail, while an enumeration's name is
        // trimmed.
        to = text;
        return true;
    } else if constexpr (kind == ValueType::Kind::Enum && isFlagSet<T>) {
        const std::optional<std::int64_t> flags = ParseFlags(EnumerationOf<T>(), text);
        if (flags) to = static_cast<T>(*flags);
        return flags.has_value();
    } else if constexpr (kind == ValueType::Kind::Enum) {
        return take(ParseEnum<T>(Trim(text)));
    } else if constexpr (std::is_arithmetic_v<T>) {
        return take(ParseNumber<T>(text));
    } else if constexpr (std::is_same_v<T, glm::vec4>) {
        // Tested before the general Floats case, since a vec4 may also be written as a colour.
        return ParseColor(text, to);
    } else if constexpr (std::is_same_v<T, glm::quat>) {
        return ParseRotation(text, to);
    } else if constexpr (kind == ValueType::Kind::Floats) {
        // A vec2 reads exactly two numbers, so "1, 2" fits and "1, 2, 3" fails.
        return ParseFloats(text, {&to.x, floatsIn<T>});
    } else if constexpr (kind == ValueType::Kind::Asset) {
        using A = typename ElementOf<T>::Asset;
        // The cast is unchecked, so LoadAsset has to return an object of the class it was given.
        to = std::static_pointer_cast<A>(LoadAsset(A::s_class, text));
        return to != nullptr;
    } else {
        return FromText(text, to);
    }
}

// The element's own valueType makes descriptions nest: std::vector<std::vector<float>> leads from
// List to List to Float.
template <class T>
inline constexpr ValueType::ListAccess listAccess{
    .Element = &valueType<typename ElementOf<T>::List>,
    .Size = [](const void* list) { return static_cast<const T*>(list)->size(); },
    .Resize = [](void* list, std::size_t size) { static_cast<T*>(list)->resize(size); },
    .At = [](void* list, std::size_t index) -> void* { return &(*static_cast<T*>(list))[index]; }};

template <class T>
inline constexpr ValueType::MapAccess mapAccess{
    .Element = &valueType<typename ElementOf<T>::Map>,
    .At = [](void* map, std::string_view key) -> void* {
        T& values = *static_cast<T*>(map);
        const auto found = values.find(key);
        // A missing key gets a default-constructed element. Addresses of map elements stay valid
        // when others are inserted.
        return found == values.end() ? &values[std::string(key)] : &found->second;
    },
    .VisitAll =
        [](const void* map, const ValueType::MapAccess::Visit& visit) {
            for (const auto& [key, value] : *static_cast<const T*>(map)) visit(key, &value);
        }};

// Make destroys a value that is already there, so an address from Get is no longer valid after it.
template <class T>
inline constexpr ValueType::OptionalAccess optionalAccess{
    .Element = &valueType<typename ElementOf<T>::Optional>,
    .Get = [](const void* optional) -> const void* {
        const T& value = *static_cast<const T*>(optional);
        return value ? &*value : nullptr;
    },
    .Make = [](void* optional) -> void* { return &static_cast<T*>(optional)->emplace(); }};

template <class T>
consteval ValueType DescribeType() {
    using enum ValueType::Kind;
    constexpr ValueType::Kind kind = ValueKindOf<T>();
    ValueType type{.ValueKind = kind, .Tag = &typeTag<T>, .Size = sizeof(T), .Alignment = alignof(T)};
    // T() with parentheses sets plain numbers and pointers to zero instead of leaving them unset.
    if constexpr (std::is_default_constructible_v<T>) type.Construct = [](void* at) { new (at) T(); };
    type.Destroy = [](void* at) { static_cast<T*>(at)->~T(); };
    if constexpr (std::is_copy_assignable_v<T>) {
        type.Assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }
    // Containers get an accessor but neither Equal nor Parse, so two Values that hold lists
    // compare unequal even if the elements match.
    if constexpr (kind == List) {
        type.List = &listAccess<T>;
    } else if constexpr (kind == Map) {
        type.Map = &mapAccess<T>;
    } else if constexpr (kind == Optional) {
        type.Optional = &optionalAccess<T>;
    } else {
        if constexpr (requires(const T& a) {
                          { a == a } -> std::convertible_to<bool>;
                      }) {
            type.Equal = [](const void* a, const void* b) -> bool {
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            };
        }
        // A Record, Reference or Other type has no built-in text form and is parsed only through
        // its FromText.
        if constexpr ((kind != Record && kind != Reference && kind != Other) || HasFromText<T>) {
            type.Parse = &ParseValue<T>;
        }
        if constexpr (requires { T::ExpectedFormat; }) type.ExpectedFormat = T::ExpectedFormat;
    }
    // Stored as a function, so that the enumeration is looked up at run time, while this table is
    // a compile-time constant.
    if constexpr (kind == Enum) type.Members = &EnumerationOf<T>;
    if constexpr (kind == Record) type.Class = []() -> const ClassInfo& { return T::s_record; };
    if constexpr (kind == Asset)
        type.Class = []() -> const ClassInfo& { return ElementOf<T>::Asset::s_class; };
    if constexpr (kind == Reference) {
        using Target = typename ElementOf<T>::Target;
        type.Class = []() -> const ClassInfo& { return Target::s_class; };
        type.GetReference = [](const void* reference) -> Entity* {
            return static_cast<const T*>(reference)->Get();
        };
        // The downcast is unchecked: target must be null or an object of class Target.
        type.SetReference = [](void* reference, Entity* target) {
            *static_cast<T*>(reference) = T(static_cast<Target*>(target));
        };
    }
    // Detected by the presence of the method, whatever the kind, so a custom type takes part just
    // by declaring RemapReferences.
    if constexpr (requires(T & value, const CopyMap& copies) { value.RemapReferences(copies); }) {
        type.RemapReferences = [](void* value, const CopyMap& copies) {
            static_cast<T*>(value)->RemapReferences(copies);
        };
    }
    if constexpr (requires(T & value, Entity & target) { value.SetMember(target, std::string_view()); }) {
        type.SetMember = [](void* value, Entity& target, std::string_view member) {
            static_cast<T*>(value)->SetMember(target, member);
        };
    }
    return type;
}

} // namespace platform
