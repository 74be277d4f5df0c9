/*
 * Manages the memory of a Value, which lies inline up to inlineCapacity bytes and on the heap
 * above that.
 */
#include "platform/reflection/Value.h"

namespace platform {

void Value::Make(const ValueType& type) {
    Clear();
    if (type.Size > inlineCapacity) m_heap = ::operator new(type.Size, std::align_val_t(type.Alignment));
    // Set before Construct, because Address() reads m_type to choose between inline and heap
    // memory.
    m_type = &type;
    type.Construct(Address());
}

void Value::Assign(const ValueType* type, const void* value) {
    if (!type) return Clear();
    if (type != m_type) Make(*type);
    type->Assign(Address(), value);
}

void Value::Clear() {
    if (!m_type) return;
    m_type->Destroy(Address());
    if (!IsInline()) ::operator delete(m_heap, std::align_val_t(m_type->Alignment));
    m_type = nullptr;
}

bool operator==(const Value& a, const Value& b) {
    if (a.m_type != b.m_type) return false;
    // Two empty values are equal.
    return !a.m_type || (a.m_type->Equal && a.m_type->Equal(a.Address(), b.Address()));
}

} // namespace platform
