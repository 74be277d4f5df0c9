#pragma once

#include <atomic>
#include <cstdint>

namespace platform {

// Ties a resource to the driver's copy that the renderer keeps of it. Never used twice, so a copy whose
// resource is gone can only be forgotten, never mistaken.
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
