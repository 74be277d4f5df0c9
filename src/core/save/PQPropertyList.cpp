#include "core/save/PQPropertyList.h"

#include "platform/text/Parse.h"

namespace Zephrun {

namespace {

template <class T>
T NumberOf(const PQPropertyList::Property* property) {
    return property ? ParseNumber<T>(property->m_value).value_or(0) : 0;
}

} // namespace

const PQPropertyList::Property* PQPropertyList::GetProperty(uint32_t propertyNameCRC) const {
    const auto found = m_places.find(propertyNameCRC);
    return found == m_places.end() ? nullptr : &m_properties[found->second];
}

std::string PQPropertyList::AsString(std::string_view propertyName) const {
    const Property* property = GetProperty(propertyName);
    return property ? property->m_value : std::string();
}

int32_t PQPropertyList::AsInt(std::string_view name) const { return NumberOf<int32_t>(GetProperty(name)); }
int64_t PQPropertyList::AsLong(std::string_view name) const { return NumberOf<int64_t>(GetProperty(name)); }
uint64_t PQPropertyList::AsULong(std::string_view name) const {
    return NumberOf<uint64_t>(GetProperty(name));
}
float PQPropertyList::AsFloat(std::string_view name) const { return NumberOf<float>(GetProperty(name)); }
double PQPropertyList::AsDouble(std::string_view name) const { return NumberOf<double>(GetProperty(name)); }

bool PQPropertyList::AsBool(std::string_view propertyName) const {
    const Property* property = GetProperty(propertyName);
    return property && ParseBool(property->m_value).value_or(false);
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
    if (key == 0) return;
    const auto [place, isNew] = m_places.emplace(key, m_properties.size());
    if (isNew) {
        m_properties.push_back({std::string(name), key, std::move(value)});
        return;
    }
    Property& known = m_properties[place->second];
    known.m_value = std::move(value);
    if (known.m_name.empty()) known.m_name = name;
}

} // namespace Zephrun
