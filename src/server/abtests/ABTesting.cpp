#include "server/abtests/ABTesting.h"

#include "core/log/PQOutput.h"
#include "core/objects/ObjectUtils.h"
#include "core/time/PQTime.h"
#include "platform/objects/Engine.h"
#include "platform/reflection/MemberPath.h"

#include <algorithm>
#include <cstring>

namespace Zephrun {

using namespace platform;

DESCRIBE(ABTesting, Component, m_objectIdentifier, m_propertiesToExpose, m_componentsToAdd)

namespace {

// A longer list in the server's file is a mistake, and could use up the memory.
constexpr int32_t MaxListLength = 4096;

struct ABTestState {
    std::vector<Ref<ABTesting>> Objects; // in the order of their registration
    std::optional<ABTesting::Overrides> Overrides;
    FastAction<> OnOverridesApplied;
};

ABTestState& ABState() { return Engine::State<ABTestState>(); }

// An enumeration is written as its number, and a missing text is the type's default. Returns false if the
// text does not fit.
bool ReadValue(const ValueType& type, const std::optional<std::string>& text, Value& value) {
    value.Make(type);
    if (!text) return true;
    if (type.ValueKind != ValueType::Kind::Enum) return type.Parse(*text, value.Address());
    const std::optional<int64_t> number = ParseNumber<int32_t>(*text);
    if (!number || type.Members().NameOf(*number).empty()) return false;
    std::memcpy(value.Address(), &*number, type.Size);
    return true;
}

} // namespace

const ABTesting::PropertyOverride* ABTesting::ABComponent::FindProperty(std::string_view path) const {
    const auto found = std::ranges::find(m_properties, path, &PropertyOverride::m_property);
    return found == m_properties.end() ? nullptr : &*found;
}

const ABTesting::ABComponent* ABTesting::ABObject::FindComponent(std::string_view typeName,
                                                                 int32_t index) const {
    const auto found = std::ranges::find_if(m_components, [&](const ABComponent& component) {
        return component.m_componentType == typeName && component.m_componentIndex == index;
    });
    return found == m_components.end() ? nullptr : &*found;
}

// --- All objects ---

std::optional<DateTime> ABTesting::SetOverrides(std::optional<Overrides> overrides) {
    ABState().Overrides = std::move(overrides);
    return ABState().Overrides ? ApplyAllOverrides() : std::nullopt;
}

std::optional<DateTime> ABTesting::ApplyAllOverrides() {
    // An override can add a component that registers or destroys other objects.
    const std::vector<Ref<ABTesting>> objects = ABState().Objects;
    for (const Ref<ABTesting>& object : objects) {
        if (!object) continue;
        if (const ABObject* const overrides = FindObjectOverrides(object->m_objectIdentifier))
            object->ApplyOverrides(*overrides);
    }
    ABState().OnOverridesApplied.Invoke();
    return GetSoonestExpiryTime();
}

std::optional<DateTime> ABTesting::GetSoonestExpiryTime() {
    std::optional<DateTime> soonest;
    if (!ABState().Overrides || !PQTime::IsTrustedTime()) return soonest;
    const DateTime now = PQTime::Now();
    for (const ABObject& object : *ABState().Overrides) {
        for (const ABComponent& component : object.m_components) {
            for (const PropertyOverride& abProperty : component.m_properties) {
                const std::optional<DateTime>& end = abProperty.m_endTime;
                if (end && *end > now && (!soonest || *end < *soonest)) soonest = end;
            }
        }
    }
    return soonest;
}

const ABTesting::ABObject* ABTesting::FindObjectOverrides(std::string_view identifier) {
    if (!ABState().Overrides) return nullptr;
    const auto found = std::ranges::find(*ABState().Overrides, identifier, &ABObject::m_objectIdentifier);
    return found == ABState().Overrides->end() ? nullptr : &*found;
}

FastAction<>& ABTesting::OnOverridesApplied() { return ABState().OnOverridesApplied; }

bool ABTesting::HasOverrideExpired(const PropertyOverride& abProperty) {
    if (!abProperty.m_endTime) return false;
    return !PQTime::IsTrustedTime() || *abProperty.m_endTime <= PQTime::Now();
}

// --- Registration ---

void ABTesting::RegisterABTests(const std::vector<Component*>& components) {
    for (const Component* const component : components) {
        if (ABTesting* const test = component->Get<ABTesting>()) test->RegisterObject();
    }
}

void ABTesting::OnCreate() {
    Component::OnCreate();
    RegisterObject();
}

void ABTesting::OnDestroy() {
    std::erase(ABState().Objects, Ref(this));
    Component::OnDestroy();
}

void ABTesting::RegisterObject() {
    if (std::ranges::find(ABState().Objects, Ref(this)) != ABState().Objects.end()) return;
    ValidateIdentifier();
    if (const ABObject* const overrides = FindObjectOverrides(m_objectIdentifier)) ApplyOverrides(*overrides);
    ABState().Objects.emplace_back(this);
}

void ABTesting::ValidateIdentifier() {
    if (m_objectIdentifier.empty()) m_objectIdentifier = ObjectUtils::GetGameObjectPath(Owner(), "_");
}

// --- One object ---

void ABTesting::ApplyOverrides(const ABObject& abObject) {
    bool hasMatch = false;
    for (const ABComponent& abComponent : abObject.m_components) {
        Component* component = FindComponent(abComponent.m_componentType, abComponent.m_componentIndex);
        if (!component) {
            if (std::ranges::count(m_componentsToAdd, abComponent.m_componentType) == 0) continue;
            const ClassInfo* const info = ClassInfo::Find(abComponent.m_componentType);
            if (!info || !info->Factories().MakeComponent) continue;
            component = &Owner().Add(*info);
        }
        hasMatch |= ApplyComponentOverrides(*component, abComponent);
    }
    if (hasMatch) Owner().Send("OnABOverrideSet");
}

Component* ABTesting::FindComponent(std::string_view typeName, int32_t index) const {
    for (const auto& component : Owner().Components()) {
        if (component.get() != this && component->Class().Name() == typeName && index-- == 0)
            return component.get();
    }
    return nullptr;
}

bool ABTesting::ApplyComponentOverrides(Component& component, const ABComponent& abComponent) const {
    bool hasMatch = false;
    for (const PropertyOverride& abProperty : abComponent.m_properties) {
        const auto& text = HasOverrideExpired(abProperty) ? abProperty.m_expiredValue : abProperty.m_value;
        hasMatch |= ApplyOverrideToObject(component.Class(), &component, abProperty.m_property, text);
    }
    return hasMatch;
}

bool ABTesting::ApplyOverrideToObject(const ClassInfo& info, void* object, std::string_view path,
                                      const std::optional<std::string>& text) const {
    std::string_view rest = path;
    for (const ClassInfo* record = &info;;) {
        const MemberStep step = MemberStep::Take(rest);
        const Member* const member = record->FindField(step.Name);
        if (!member) return false;
        const ValueType* type = member->Field;
        void* field = member->FieldOf(object);
        const std::optional<int32_t> index = step.Index ? ParseNumber<int32_t>(*step.Index) : -1;
        if (!index) {
            LogFailure("the index is not a number", *type, path);
            return step.IsLast;
        }
        if (step.IsLast) {
            SetField(*type, field, *index, path, text);
            return true;
        }
        if (step.Index && type->List) {
            if (*index < 0 || static_cast<std::size_t>(*index) >= type->List->Size(field)) {
                PQOutput::LogError(Format("Field index out of bounds {0} on {1}", path, Owner().Name()));
                return false;
            }
            field = type->List->At(field, static_cast<std::size_t>(*index));
            type = type->List->Element;
        } else if (step.Index) {
            return false;
        }
        if (type->ValueKind != ValueType::Kind::Record) return false;
        record = &type->Class();
        object = field;
    }
}

bool ABTesting::IsSupported(const ValueType& type) {
    using enum ValueType::Kind;
    switch (type.ValueKind) {
    case Text:
    case Int32:
    case Float:
    case Double:
    case Bool:
    case Enum:
        return true;
    default:
        return false;
    }
}

void ABTesting::SetField(const ValueType& type, void* field, int32_t index, std::string_view path,
                         const std::optional<std::string>& text) const {
    const ValueType::ListAccess* const list = type.List;
    const ValueType& valueType = list ? *list->Element : type;
    if (list && (index < 0 || index >= MaxListLength)) {
        return PQOutput::LogError(
            Format("Array index {0} out of range for {1} on {2}", index, path, Owner().Name()));
    }
    if (!IsSupported(valueType)) {
        return PQOutput::LogError(
            Format("Property type {0} not supported for {1} on {2}", type.Tag->Name, path, Owner().Name()));
    }
    Value value;
    if (!ReadValue(valueType, text, value))
        return LogFailure(Format("\"{0}\" is not valid", *text), type, path);
    if (list) {
        const auto position = static_cast<std::size_t>(index);
        if (position >= list->Size(field)) list->Resize(field, position + 1);
        field = list->At(field, position);
    }
    valueType.Assign(field, value.Address());
}

void ABTesting::LogFailure(std::string_view error, const ValueType& type, std::string_view path) const {
    PQOutput::LogError(Format("EXCEPTION: {0}, while trying to modify {1} type, for {2} on {3}", error,
                              type.Tag->Name, path, Owner().Name()));
}

} // namespace Zephrun
