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

// How an operation is called when only its name was known. One a signature, whatever the class.
struct Signature {
    struct Parameter {
        const TypeTag* Tag; // of the type without const and reference
        const ValueType*
            Type; // of numbers, texts, points and enumerations, which authored data can hand over
    };
    std::span<const Parameter> Parameters;
    const ValueType* Result; // none for an operation without one, or with one that the table cannot hold
    // `operation` is where the member pointer stands; the arguments have the right count and types.
    void (*Call)(void* object, const void* operation, const Argument* arguments, Value* result);

    bool Accepts(std::span<const Argument> arguments) const;
};

// One row of a class's table: constant data.
struct Member {
    std::string_view Name;
    const ValueType* Field;     // either this
    const Signature* Operation; // or this
    const void* Pointer;        // the member pointer itself
    bool IsStatic = false;

    void* FieldOf(void* object) const;
};

// The calls of a frame that a component's class overrides, since nobody else is visited for them, and its
// place among the others: lower numbers first, then age.
struct FrameHooks {
    bool Step = false;
    bool Frame = false;
    bool Late = false;
    int StartOrder = 0;
    int FrameOrder = 0;
    int LateOrder = 0;
};

struct ClassFactories {
    std::unique_ptr<Component> (*MakeComponent)() = nullptr;
    std::shared_ptr<Asset> (*MakeAsset)() = nullptr;
    // Of assets whose files are no fields in XML.
    std::shared_ptr<Asset> (*LoadFile)(const std::filesystem::path& file) = nullptr;
    std::span<const std::string_view> FileExtensions;
    std::string_view Folder; // of the data, which their paths may leave out
};

// What a class says of itself: its names, its base and its members. The table is data; code exists once for
// each type of value and once for each signature.
class ClassInfo {
public:
    ClassInfo(std::string_view name, std::string_view namespaceName, const ClassInfo* base,
              std::span<const Member> members, FrameHooks hooks = {}, ClassFactories factories = {});
    ClassInfo(const ClassInfo&) = delete;

    // By short name; none when no class of the program is called that.
    static const ClassInfo* Find(std::string_view name);

    std::string_view Name() const { return m_name; }
    // With its namespace: "Zephrun.Track.TracksManager".
    std::string FullName() const;
    const ClassInfo* Base() const { return m_base; }
    // The members that this very class lists.
    std::span<const Member> Members() const { return m_members; }
    const FrameHooks& Hooks() const { return m_hooks; }
    const ClassFactories& Factories() const { return m_factories; }

    // The class itself or one of its bases.
    bool IsA(const ClassInfo& other) const {
        const ClassInfo* info = this;
        while (info && info != &other) info = info->m_base;
        return info != nullptr;
    }

    // These search this class first, then its bases, and answer none. Callers look up once and keep the
    // entry.
    const Member* FindField(std::string_view name) const;
    const Member* FindOperation(std::string_view name, std::size_t arguments) const;
    bool HasMember(std::string_view name) const;

    // All fields that the class and its bases list, from one object of this class to another.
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

// A value found by name on an object: a field, or an operation `X()`, `x()` or `IsX()` with, where it can be
// written, `SetX(value)`. Where a field and an operation share the name, reading takes the operation and
// writing the field.
class Property {
public:
    Property() = default;
    Property(const ClassInfo& owner, std::string_view name);

    bool CanRead() const { return m_getter || m_field; }
    bool CanWrite() const { return m_setter || m_field; }
    // The type that is read, and the one that is written.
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
