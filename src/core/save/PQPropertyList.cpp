/*
 * Keeps properties in a vector, in insertion order, with a map from name hash to vector index for
 * lookups. Set and RemoveProperty change both together, since each map entry must point at the
 * property with its key. The typed getters look up the stored text and parse it on each call.
 */
#include "core/save/PQPropertyList.h"

#include "platform/text/Parse.h"

namespace Zephrun {

namespace {

// A null property and text that fails to parse both end in the default value.
template <class T>
T NumberOf(const PQPropertyList::Property* property, T defaultValue) {
    return property ? ParseNumber<T>(property->m_value).value_or(defaultValue) : defaultValue;
}

} // namespace

// The pointer goes into the vector, so adding or removing properties can invalidate it.
const PQPropertyList::Property* PQPropertyList::GetProperty(uint32_t propertyNameCRC) const {
    const auto found = m_places.find(propertyNameCRC);
    return found == m_places.end() ? nullptr : &m_properties[found->second];
}

std::string PQPropertyList::AsString(std::string_view propertyName, std::string_view defaultValue) const {
    const Property* property = GetProperty(propertyName);
    return property ? property->m_value : std::string(defaultValue);
}

int32_t PQPropertyList::AsInt(std::string_view propertyName, int32_t defaultValue) const {
    return NumberOf(GetProperty(propertyName), defaultValue);
}
int64_t PQPropertyList::AsLong(std::string_view propertyName, int64_t defaultValue) const {
    return NumberOf(GetProperty(propertyName), defaultValue);
}
uint64_t PQPropertyList::AsULong(std::string_view propertyName, uint64_t defaultValue) const {
    return NumberOf(GetProperty(propertyName), defaultValue);
}
float PQPropertyList::AsFloat(std::string_view propertyName, float defaultValue) const {
    return NumberOf(GetProperty(propertyName), defaultValue);
}
double PQPropertyList::AsDouble(std::string_view propertyName, double defaultValue) const {
    return NumberOf(GetProperty(propertyName), defaultValue);
}

bool PQPropertyList::AsBool(std::string_view propertyName, bool defaultValue) const {
    const Property* property = GetProperty(propertyName);
    return property ? ParseBool(property->m_value).value_or(defaultValue) : defaultValue;
}

bool PQPropertyList::RemoveProperty(uint32_t propertyNameCRC) {
    const auto found = m_places.find(propertyNameCRC);
    if (found == m_places.end()) return false;
    // The index is copied first because erasing the map entry invalidates the iterator.
    const std::size_t removed = found->second;
    m_properties.erase(m_properties.begin() + static_cast<std::ptrdiff_t>(removed));
    m_places.erase(found);
    // Erasing shifts later properties down by one, so their indices must follow: after removing
    // index 1 of 4, indices 2 and 3 become 1 and 2. This visits the whole map, so a removal takes
    // linear time.
    for (auto& [key, place] : m_places) {
        if (place > removed) --place;
    }
    return true;
}

void PQPropertyList::Clear() {
    m_properties.clear();
    m_places.clear();
}

void PQPropertyList::Reserve(std::size_t properties) {
    m_properties.reserve(properties);
    m_places.reserve(properties);
}

void PQPropertyList::Set(uint32_t key, std::string_view name, std::string value) {
    // Key 0 is reserved as no name, so nothing is ever stored under it.
    if (key == 0) return;
    // The current size is the index that a new property will get. For a known key, emplace changes
    // nothing and returns the existing entry.
    const auto [place, isNew] = m_places.emplace(key, m_properties.size());
    if (isNew) {
        m_properties.push_back({std::string(name), key, std::move(value)});
        return;
    }
    Property& known = m_properties[place->second];
    known.m_value = std::move(value);
    // A property first added by hash alone gets its name here; a name already present is kept.
    if (known.m_name.empty()) known.m_name = name;
}

} // namespace Zephrun
