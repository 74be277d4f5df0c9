#pragma once

#include "platform/reflection/Value.h"

#include <array>
#include <filesystem>
#include <memory>
#include <span>
#include <string_view>

namespace platform {

class Asset;
class Component;
class CopyMap;

// Describes how to call an operation that was found by name. All operations with the same signature share
// one, whatever their class.
struct Signature {
    struct Parameter {
        const TypeTag* Tag;    // the type without const and reference
        const ValueType* Type; // set for plain values, which authored data can pass
    };
    std::span<const Parameter> Parameters;
    const ValueType* Result; // null if the result is void or not a plain value
    // `operation` is the address of the member pointer.
    // The caller has checked the arguments' count and types.
    void (*Call)(void* object, const void* operation, const Argument* arguments, Value* result);

    bool Accepts(std::span<const Argument> arguments) const;
};

// One row of a class table: a field or an operation. Constant data.
struct Member {
    std::string_view Name;
    const ValueType* Field;     // set for a field
    const Signature* Operation; // set for an operation
    const void* Pointer;        // the address of the member pointer
    bool IsStatic = false;

    void* FieldOf(void* object) const;
};

// The per-frame hooks that a component class overrides, and its execution order. The engine calls only
// overridden hooks. Lower numbers run first; ties run in creation order.
struct FrameHooks {
    bool Step = false;
    bool Frame = false;
    bool Late = false;
    int StartOrder = 0;
    int FrameOrder = 0;
    int LateOrder = 0;
};

// The functions that create instances of a class. Those that do not apply are null.
struct ClassFactories {
    std::unique_ptr<Component> (*MakeComponent)() = nullptr;
    std::shared_ptr<Asset> (*MakeAsset)() = nullptr;
    // For assets with their own file format.
    std::shared_ptr<Asset> (*LoadFile)(const std::filesystem::path& file) = nullptr;
    std::span<const std::string_view> FileExtensions;
    std::string_view Folder; // a data sub-folder that resource paths may omit
};

// The reflection data of a class: its name, base class and members. The table is plain data; code is
// generated only once per value type and once per signature.
class ClassInfo {
public:
    ClassInfo(std::string_view name, std::string_view namespaceName, const ClassInfo* base,
              std::span<const Member> members, FrameHooks hooks = {}, ClassFactories factories = {});
    ClassInfo(const ClassInfo&) = delete;

    // Finds a class by its name without namespace, or returns null.
    static const ClassInfo* Find(std::string_view name);

    std::string_view Name() const { return m_name; }
    // The name with its namespace: "Zephrun.Track.TracksManager".
    std::string FullName() const;
    const ClassInfo* Base() const { return m_base; }
    // The members of this class, without inherited ones.
    std::span<const Member> Members() const { return m_members; }
    const FrameHooks& Hooks() const { return m_hooks; }
    const ClassFactories& Factories() const { return m_factories; }

    // Whether `other` is this class or one of its bases.
    bool IsA(const ClassInfo& other) const {
        const ClassInfo* info = this;
        while (info && info != &other) info = info->m_base;
        return info != nullptr;
    }

    // These search this class first, then its bases. The Find methods return null if there is no match. The
    // search is linear, so callers cache the result.
    const Member* FindField(std::string_view name) const;
    const Member* FindOperation(std::string_view name, std::size_t arguments) const;
    bool HasMember(std::string_view name) const;

    // Copies all reflected fields, including inherited ones, between two objects of this class.
    void CopyFields(const void* from, void* to) const;

private:
    std::string_view m_name;
    std::string_view m_namespace;
    const ClassInfo* m_base;
    std::span<const Member> m_members;
    FrameHooks m_hooks;
    ClassFactories m_factories;
    const ClassInfo* m_nextRegistered;
};

// A value accessed by name: a field, or a getter `X()`, `x()` or `IsX()` with an optional setter
// `SetX(value)`. If a field and a getter share the name, reading uses the getter and writing uses the field.
class Property {
public:
    Property() = default;
    Property(const ClassInfo& owner, std::string_view name);

    bool CanRead() const { return m_getter || m_field; }
    bool CanWrite() const { return m_setter || m_field; }
    // The types that Read() returns and Write() expects.
    const ValueType* ReadType() const {
        return m_getter ? m_getter->Operation->Result : m_field ? m_field->Field : nullptr;
    }
    const ValueType* WriteType() const;

    void Read(void* object, Value& into) const;
    // The value must be of WriteType().
    void Write(void* object, const void* value) const;

    bool operator==(const Property&) const = default;

private:
    const Member* m_field = nullptr;
    const Member* m_getter = nullptr;
    const Member* m_setter = nullptr;
};

} // namespace platform
