#pragma once

#include <string_view>
#include <vector>

#include <glm/vec4.hpp>

#include "platform/drawing/Color.h"

namespace platform {

// The name of a value that shaders read, looked up once: `static const ShaderName bend("_Bend");`
class ShaderName {
public:
    explicit ShaderName(std::string_view name);

    bool operator==(const ShaderName&) const = default;

private:
    friend class ShaderProgram;
    int m_index;
};

// Numbers, colours and switches by name: those of one material, or the global ones that hold wherever a
// material says nothing else. The world reads globally:
//   _Bend           how far the world bends sideways and up at the distance 1 / z; grows with its square
//   TRACKBEND_ON    whether it bends at all
//   _FogParameters  where the haze begins, and 1 / the way until it hides all
//   _FogColor, _Ambient
class ShaderValues {
public:
    void Set(ShaderName name, const glm::vec4& value);
    void Set(ShaderName name, const Color& value) { Set(name, value.ToVector()); }
    void Set(ShaderName name, float value) { Set(name, glm::vec4(value, 0, 0, 0)); }
    void SetKeyword(ShaderName name, bool enabled) { Set(name, enabled ? 1.0f : 0.0f); }

    const glm::vec4* Find(ShaderName name) const; // none when it was never set
    bool IsEmpty() const { return m_values.empty(); }

private:
    struct Value {
        ShaderName Name;
        glm::vec4 Vector;
    };
    std::vector<Value> m_values; // a handful
};

} // namespace platform
