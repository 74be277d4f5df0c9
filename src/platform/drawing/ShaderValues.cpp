/*
 * Interns uniform names as small indexes and keeps each set's values in a flat list, so finding a
 * value compares integers and not strings.
 */
#include "platform/drawing/ShaderValues.h"

#include <mutex>

namespace platform {

ShaderName::ShaderName(std::string_view name) {
    static std::mutex s_mutex;
    static std::vector<std::string> s_names;
    const std::lock_guard lock(s_mutex);
    const auto found = std::find(s_names.begin(), s_names.end(), name);
    // The index is the name's position, also for a name about to be appended: the third distinct
    // name gets 2.
    m_index = static_cast<int>(found - s_names.begin());
    if (found == s_names.end()) s_names.emplace_back(name);
}

void ShaderValues::Set(ShaderName name, const glm::vec4& value) {
    for (Value& existing : m_values) {
        if (existing.Name == name) {
            existing.Vector = value;
            return;
        }
    }
    m_values.push_back({name, value});
}

const glm::vec4* ShaderValues::Find(ShaderName name) const {
    for (const Value& value : m_values) {
        if (value.Name == name) return &value.Vector;
    }
    return nullptr;
}

} // namespace platform
