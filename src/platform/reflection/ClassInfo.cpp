#include "platform/reflection/ClassInfo.h"

#include <cstring>
#include <unordered_map>
#include <utility>

namespace platform {
namespace {

// The head of the linked list of all classes, built during static initialisation.
const ClassInfo* s_lastRegistered = nullptr;

} // namespace

bool Signature::Accepts(std::span<const Argument> arguments) const {
    if (arguments.size() != Parameters.size()) return false;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        if (arguments[i].Tag != Parameters[i].Tag) return false;
    }
    return true;
}

void* Member::FieldOf(void* object) const {
    if (IsStatic) return *static_cast<void* const*>(Pointer);
    // A pointer to a data member is stored as the member's offset in the object.
    std::ptrdiff_t offset;
    std::memcpy(&offset, Pointer, sizeof(offset));
    return static_cast<std::byte*>(object) + offset;
}

ClassInfo::ClassInfo(std::string_view name, std::string_view namespaceName, const ClassInfo* base,
                     std::span<const Member> members, FrameHooks hooks, ClassFactories factories)
    : m_name(name),
      m_namespace(namespaceName),
      m_base(base),
      m_members(members),
      m_hooks(hooks),
      m_factories(factories),
      m_nextRegistered(std::exchange(s_lastRegistered, this)) {}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    static const auto classes = [] {
        std::unordered_map<std::string_view, const ClassInfo*> byName;
        for (const ClassInfo* info = s_lastRegistered; info; info = info->m_nextRegistered)
            byName.emplace(info->m_name, info);
        return byName;
    }();
    const auto found = classes.find(name);
    return found == classes.end() ? nullptr : found->second;
}

std::string ClassInfo::FullName() const {
    return m_namespace.empty() ? std::string(m_name) : std::string(m_namespace).append(".").append(m_name);
}

const Member* ClassInfo::FindField(std::string_view name) const {
    for (const ClassInfo* info = this; info; info = info->m_base) {
        for (const Member& member : info->m_members) {
            if (member.Field && member.Name == name) return &member;
        }
    }
    return nullptr;
}

const Member* ClassInfo::FindOperation(std::string_view name, std::size_t arguments) const {
    for (const ClassInfo* info = this; info; info = info->m_base) {
        for (const Member& member : info->m_members) {
            if (member.Operation && member.Operation->Parameters.size() == arguments && member.Name == name)
                return &member;
        }
    }
    return nullptr;
}

bool ClassInfo::HasMember(std::string_view name) const {
    for (const ClassInfo* info = this; info; info = info->m_base) {
        for (const Member& member : info->m_members) {
            if (member.Name == name) return true;
        }
    }
    return false;
}

void ClassInfo::CopyFields(const void* from, void* to) const {
    if (m_base) m_base->CopyFields(from, to);
    for (const Member& member : m_members) {
        if (!member.Field || member.IsStatic || !member.Field->Assign) continue;
        member.Field->Assign(member.FieldOf(to), member.FieldOf(const_cast<void*>(from)));
    }
}

Property::Property(const ClassInfo& owner, std::string_view name)
    : m_field(owner.FindField(name)),
      m_getter(owner.FindOperation(name, 0)),
      m_setter(owner.FindOperation(std::string("Set").append(name), 1)) {
    if (!m_getter) m_getter = owner.FindOperation(std::string("Is").append(name), 0);
    if (m_getter && !m_getter->Operation->Result) m_getter = nullptr;
    if (m_getter && !m_setter && name[0] >= 'a' && name[0] <= 'z') {
        std::string setter = std::string("Set").append(name);
        setter[3] = static_cast<char>(setter[3] - 'a' + 'A');
        m_setter = owner.FindOperation(setter, 1);
    }
    if (m_setter && !m_setter->Operation->Parameters[0].Type) m_setter = nullptr;
}

const ValueType* Property::WriteType() const {
    if (m_field) return m_field->Field;
    return m_setter ? m_setter->Operation->Parameters[0].Type : nullptr;
}

void Property::Read(void* object, Value& into) const {
    if (m_getter)
        m_getter->Operation->Call(object, m_getter->Pointer, nullptr, &into);
    else if (m_field)
        into.Assign(m_field->Field, m_field->FieldOf(object));
    else
        into.Clear();
}

void Property::Write(void* object, const void* value) const {
    if (m_field) return m_field->Field->Assign(m_field->FieldOf(object), value);
    const Argument argument{m_setter->Operation->Parameters[0].Tag, value};
    m_setter->Operation->Call(object, m_setter->Pointer, &argument, nullptr);
}

} // namespace platform
