#pragma once

#include "core/Platform.h"
#include "core/text/PQCRC32.h"
#include "core/values/EnumUtilities.h"
#include "platform/reflection/Enumeration.h"
#include "platform/text/Format.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// The content of a save: string values keyed by the case-insensitive hashes of their names. Subscribers of
// the save store's events add and read their own properties, and must not keep a reference to the list.
class PQPropertyList {
public:
    struct Property {
        std::string m_name; // empty after loading, until the property is added by name
        uint32_t m_nameCRC;
        std::string m_value;
    };

    // Replaces an earlier value of the same name. An empty name or a nullopt value is ignored.
    template <class T>
    void AddProperty(std::string_view propertyName, const T& property) {
        Set(KeyOf(propertyName), propertyName, TextOf(property));
    }
    void AddProperty(std::string_view propertyName, const std::optional<std::string>& property) {
        if (property) AddProperty(propertyName, *property);
    }
    void AddProperty(uint32_t propertyNameCRC, std::string value) {
        Set(propertyNameCRC, {}, std::move(value));
    }

    const std::vector<Property>& Properties() const { return m_properties; }
    const Property* GetProperty(std::string_view propertyName) const {
        return GetProperty(KeyOf(propertyName));
    }
    const Property* GetProperty(uint32_t propertyNameCRC) const;
    bool PropertyValid(std::string_view propertyName) const { return GetProperty(propertyName); }

    // These return the default value if the property is missing or cannot be parsed as the type.
    std::string AsString(std::string_view propertyName, std::string_view defaultValue = {}) const;
    int32_t AsInt(std::string_view propertyName, int32_t defaultValue = 0) const;
    int64_t AsLong(std::string_view propertyName, int64_t defaultValue = 0) const;
    uint64_t AsULong(std::string_view propertyName, uint64_t defaultValue = 0) const;
    float AsFloat(std::string_view propertyName, float defaultValue = 0) const;
    double AsDouble(std::string_view propertyName, double defaultValue = 0) const;
    bool AsBool(std::string_view propertyName, bool defaultValue = false) const;
    template <class T>
    T AsEnum(std::string_view propertyName, T defaultValue) const {
        return EnumUtilities::SafeParse(AsString(propertyName), defaultValue);
    }

    // Returns false if there is no such property.
    bool RemoveProperty(std::string_view propertyName) { return RemoveProperty(KeyOf(propertyName)); }
    bool RemoveProperty(uint32_t propertyNameCRC);
    void Clear();
    void Reserve(std::size_t properties);

    // The key under which the list stores a property of this name.
    static uint32_t KeyOf(std::string_view name) { return PQCRC32::Generate(name, PQCRC32::Case::Lower); }

private:
    template <class T>
    static std::string TextOf(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            const std::string_view name = EnumName(value);
            return name.empty() ? ToText(static_cast<int64_t>(value)) : std::string(name);
        } else {
            return ToText(value);
        }
    }
    void Set(uint32_t key, std::string_view name, std::string value);

    std::vector<Property> m_properties;                 // in the order in which they were first added
    std::unordered_map<uint32_t, std::size_t> m_places; // key to index in m_properties
};

} // namespace Zephrun
