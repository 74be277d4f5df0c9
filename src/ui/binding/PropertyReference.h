#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Refers by name to a member of an object or component: a field, or `X()` with `SetX(value)`. If the class
// has no member called "active", that name means the object's active flag. In a layout file:
// m_eventCount="badge.text".
//
// If the member does not exist or its object was destroyed, reads return an empty value and writes are
// silently ignored.
class PropertyReference {
public:
    PropertyReference() = default;
    PropertyReference(Entity* target, std::string_view name) { Set(target, name); }

    Entity* Target() const { return mTarget.Get(); }
    const std::string& Name() const { return mName; }
    void Set(Entity* target, std::string_view name);
    void Clear() { Set(nullptr, {}); }

    bool IsValid() const { return mTarget && !mName.empty(); }
    // True if the target exists and, if it is a component, is enabled.
    bool IsEnabled() const;

    // Reuses the storage of `into`, so repeated reads do not allocate.
    void Get(Value& into) const;
    Value Get() const;
    // Converts a number or a numeric string. Returns 0 for anything else.
    int64_t GetNumber() const;

    // Converts the value to the member's type, and logs an error if that is impossible. An empty value writes
    // the type's default.
    bool Set(const Value& value);
    template <class T>
    bool Set(const T& value) {
        return Set(Value::Of(value));
    }

    // The type that Set() accepts without conversion, or null if there is no such member.
    const ValueType* GetPropertyType() const;

    // Supports anything to string, string or float to int32, string to float, and a reference to its base.
    static bool Convert(Value& value, const ValueType& type);

    // Returns "Class.member", such as "Text.text".
    std::string ToString() const;
    bool operator==(const PropertyReference& other) const {
        return mTarget == other.mTarget && mName == other.mName;
    }

    // --- Called by the reflection system ---

    void SetMember(Entity& target, std::string_view member) { Set(&target, member); }
    void RemapReferences(const CopyMap& copies);

private:
    Object* TargetObject() const;
    bool Write(const Value& value);

    Ref<Entity> mTarget;
    std::string mName;
    Property m_property;
    bool mReferencesIsActive = false;
    // Caches the last conversion, because most values do not change between frames.
    Value m_lastInput;
    Value m_converted;
};

} // namespace Zephrun
