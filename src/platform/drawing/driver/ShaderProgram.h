#pragma once

#include <epoxy/gl.h>

#include "platform/drawing/ShaderValues.h"

namespace platform {

// A shader program, which is compiled when it is first used. `Apply` sets the vec4 uniforms whose names start
// with an underscore or a capital letter. The drawing code sets the others itself.
class ShaderProgram {
public:
    // `defines` holds lines such as "#define TEXTURED\n", which are put before both sources.
    ShaderProgram(std::string defines, const char* vertex, const char* fragment)
        : m_defines(std::move(defines)), m_vertex(vertex), m_fragment(fragment) {}
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    void Compile(); // unless this has been done
    void Use() {
        Compile();
        glUseProgram(m_program);
    }
    GLint Find(const char* uniform) const { return glGetUniformLocation(m_program, uniform); }
    // The program must be in use. The material's values override the global ones. A uniform that is in
    // neither set gets the default from the shader source.
    void Apply(const ShaderValues* material, const ShaderValues& global) const;
    // Returns the value that `Apply` would set, or zero if the program has no such uniform.
    glm::vec4 ValueOf(ShaderName name, const ShaderValues* material, const ShaderValues& global) const;

private:
    struct Uniform {
        ShaderName Name;
        GLint Location;
        glm::vec4 Default;

        const glm::vec4& Choose(const ShaderValues* material, const ShaderValues& global) const;
    };

    void FindUniforms();

    const std::string m_defines;
    const char* const m_vertex;
    const char* const m_fragment;
    GLuint m_program = 0;
    std::vector<Uniform> m_uniforms;
};

} // namespace platform
