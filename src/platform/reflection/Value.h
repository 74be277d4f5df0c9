#pragma once

#include "platform/reflection/ValueType.h"

namespace platform {

// Owns one value of any reflected type, or is empty. Assigning a value of the current type reuses its memory.
class Value {
public:
    Value() = default;
    Value(const Value& other) { Assign(other.m_type, other.Address()); }
    Value& operator=(const Value& other) {
        Assign(other.m_type, other.Address());
        return *this;
    }
    ~Value() { Clear(); }

    template <class T>
    static Value Of(const T& value) {
        Value box;
        box.Set(value);
        return box;
    }

    template <class T>
    void Set(const T& value) {
        Assign(&valueType<T>, &value);
    }
    void Assign(const ValueType* type, const void* value);
    // Default-constructs a value of the type, which the caller can then write through Address().
    void Make(const ValueType& type);
    void Clear();

    bool IsEmpty() const { return !m_type; }
    const ValueType* Type() const { return m_type; }
    void* Address() { return IsInline() ? m_inline : m_heap; }
    const void* Address() const { return const_cast<Value*>(this)->Address(); }
    Argument AsArgument() const { return {m_type ? m_type->Tag : nullptr, Address()}; }
    // Returns null unless the value is exactly a T.
    template <class T>
    const T* As() const {
        return m_type == &valueType<T> ? static_cast<const T*>(Address()) : nullptr;
    }

    // Values are unequal if their types differ or the type has no equality operator.
    friend bool operator==(const Value& a, const Value& b);

private:
    static constexpr std::size_t inlineCapacity = 32; // fits a string, a colour or a reference

    bool IsInline() const { return !m_type || m_type->Size <= inlineCapacity; }

    const ValueType* m_type = nullptr;
    union {
        alignas(16) std::byte m_inline[inlineCapacity];
        void* m_heap;
    };
};

} // namespace platform
