#pragma once

#include <atomic>
#include <cstdint>

namespace platform {

// Identifies a mesh or texture in the renderer's GPU cache. Ids are never reused, so the entry of a destroyed
// resource cannot be mistaken for that of a new one.
class ResourceId {
public:
    ResourceId() : m_value(++s_last) {}
    ResourceId(const ResourceId&) = delete;
    ResourceId& operator=(const ResourceId&) = delete;

    uint64_t Value() const { return m_value; }

private:
    static inline std::atomic<uint64_t> s_last = 0;
    const uint64_t m_value;
};

} // namespace platform
