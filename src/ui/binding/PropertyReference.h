#pragma once

#include "core/Platform.h"

namespace Zephrun {

// One member of an object in the scene, found by its name: a field, or `X()` with `SetX(value)`. Where a
// class has no member called "active", that name means the object's own switch. In data:
// m_eventCount="badge.text".
//
// A member that does not exist or whose object is gone reads as none and takes nothing, without a word.
class PropertyReference {
public:
    PropertyReference() = default;
    PropertyReference(Entity* target, std::string_view name) { Set(target, name); }

    Entity* Target() const { return mTarget.Get(); }
    const std::string& Name() const { return mName; }
    void Set(Entity* target, std::string_view name);
    void Clear() { Set(nullptr, {}); }

    bool IsValid() const { return mTarget && !mName.empty(); }
    // The target is there and, if it is a component, switched on.
    bool IsEnabled() const;

    // Keeps the memory that `into` has, so that reading over and over allocates nothing.
    void Get(Value& into) const;
    Value Get() const;
    // Any number or a text that holds one; 0 for the rest.
    int64_t GetNumber() const;

    // Converts where it can, and logs where it cannot. None writes what the member's type begins with.
    bool Set(const Value& value);
    template <class T>
    bool Set(const T& value) {
        return Set(Value::Of(value));
    }

    // What Set() takes without conversion; none for no member.
    const ValueType* GetPropertyType() const;

    // Everything becomes a text; texts and floats become 32-bit whole numbers, texts become floats.
    static bool Convert(Value& value, const ValueType& type);

    // "Text.text"
    std::string ToString() const;
    bool operator==(const PropertyReference& other) const {
        return mTarget == other.mTarget && mName == other.mName;
    }

    // --- For the class table ---

    void SetMember(Entity& target, std::string_view member) { Set(&target, member); }
    void FollowCopies(const CopyMap& copies);

private:
    Object* TargetObject() const;
    bool Write(const Value& value);

    Ref<Entity> mTarget;
    std::string mName;
    Property m_property;
    bool mReferencesIsActive = false;
    // The last conversion: most values are the same as in the last frame.
    Value m_given;
    Value m_converted;
};

} // namespace Zephrun
