#include "server/abtests/ABTesting.h"

#include "platform/text/Format.h"

#include <cstring>

namespace Zephrun {

using namespace platform;

namespace {

std::string TextOf(const ValueType& type, const void* value) {
    using enum ValueType::Kind;
    switch (type.ValueKind) {
    case Text:
        return *static_cast<const std::string*>(value);
    case Float:
        return ToText(*static_cast<const float*>(value));
    case Bool:
        return ToText(*static_cast<const bool*>(value));
    default: { // an integer or an enumeration
        int32_t number = 0;
        std::memcpy(&number, value, std::min<std::size_t>(type.Size, sizeof(number)));
        return ToText(number);
    }
    }
}

// Lists the fields below a component. The path is the one that an override would have.
void ListField(const ValueType& type, void* field, const std::string& path, ABTesting::ABComponent& into);

void ListFields(const ClassInfo& info, void* object, const std::string& prefix,
                ABTesting::ABComponent& into) {
    if (info.Base()) ListFields(*info.Base(), object, prefix, into);
    for (const Member& member : info.Members()) {
        if (member.Field)
            ListField(*member.Field, member.FieldOf(object), prefix + std::string(member.Name), into);
    }
}

void ListField(const ValueType& type, void* field, const std::string& path, ABTesting::ABComponent& into) {
    using enum ValueType::Kind;
    switch (type.ValueKind) {
    case Record:
        return ListFields(type.Class(), field, path + ".", into);
    case List:
        for (std::size_t i = 0; i < type.List->Size(field); ++i)
            ListField(*type.List->Element, type.List->At(field, i), Format("{0}[{1}]", path, i), into);
        return;
    case Text:
    case Int32:
    case Float:
    case Bool:
    case Enum: {
        const std::string text = TextOf(type, field);
        into.m_properties.push_back({.m_property = path, .m_value = text, .m_expiredValue = text});
        return;
    }
    default:
        return;
    }
}

} // namespace

ABTesting::ABObject ABTesting::SnapshotAllFields() {
    ValidateIdentifier();
    ABObject snapshot{m_objectIdentifier, {}};
    for (const auto& component : Owner().Components()) {
        if (component.get() == this) continue;
        ABComponent listed{.m_componentType = std::string(component->Class().Name())};
        while (snapshot.FindComponent(listed.m_componentType, listed.m_componentIndex))
            ++listed.m_componentIndex;
        ListFields(component->Class(), component.get(), {}, listed);
        snapshot.m_components.push_back(std::move(listed));
    }
    return snapshot;
}

} // namespace Zephrun
