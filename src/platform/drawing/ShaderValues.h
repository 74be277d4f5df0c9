#pragma once

#include <string_view>
#include <vector>

#include <glm/vec4.hpp>

#include "platform/drawing/Color.h"

namespace platform {

// The interned name of a shader uniform. Look it up once: `static const ShaderName bend("_Bend");`
class ShaderName {
public:
    explicit ShaderName(std::string_view name);

    bool operator==(const ShaderName&) const = default;

private:
    friend class ShaderProgram;
    int m_index;
};

// Shader uniforms and keywords by name. A material has its own set, and the global set supplies what a
// material does not define. The world's shaders read these globals:
//   _Bend           x, y: the sideways and upward bend at the distance 1 / z; quadratic in the distance
//   TRACKBEND_ON    enables the bend
//   _FogParameters  x: the distance at which fog starts; y: 1 / the distance from there to full fog
//   _FogColor, _Ambient
class ShaderValues {
public:
    void Set(ShaderName name, const glm::vec4& value);
    void Set(ShaderName name, const Color& value) { Set(name, value.ToVector()); }
    void Set(ShaderName name, float value) { Set(name, glm::vec4(value, 0, 0, 0)); }
    void SetKeyword(ShaderName name, bool enabled) { Set(name, enabled ? 1.0f : 0.0f); }

    const glm::vec4* Find(ShaderName name) const; // null if it was never set
    bool IsEmpty() const { return m_values.empty(); }

private:
    struct Value {
        ShaderName Name;
        glm::vec4 Vector;
    };
    std::vector<Value> m_values; // few enough for a linear search
};

} // namespace platform
