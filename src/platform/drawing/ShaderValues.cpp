#include "platform/drawing/ShaderValues.h"

#include <mutex>

namespace platform {

ShaderName::ShaderName(std::string_view name) {
    static std::mutex s_adding;
    static std::vector<std::string> s_names;
    const std::lock_guard lock(s_adding);
    const auto place = std::find(s_names.begin(), s_names.end(), name);
    m_index = static_cast<int>(place - s_names.begin());
    if (place == s_names.end()) s_names.emplace_back(name);
}

void ShaderValues::Set(ShaderName name, const glm::vec4& value) {
    for (Value& known : m_values) {
        if (known.Name == name) {
            known.Vector = value;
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
