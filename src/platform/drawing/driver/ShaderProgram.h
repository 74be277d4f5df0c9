#pragma once

#include <epoxy/gl.h>

#include "platform/drawing/ShaderValues.h"

namespace platform {

// A linked program. Uniforms that begin with an underscore or a capital are values by name; the others belong
// to the code that draws.
class ShaderProgram {
public:
    // `switches` are lines like "#define TEXTURED\n", put before both sources.
    ShaderProgram(const char* switches, const char* vertex, const char* fragment);
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    void Use() const { glUseProgram(m_program); }
    GLint Find(const char* uniform) const { return glGetUniformLocation(m_program, uniform); }
    // The program must be in use. A value that neither has stands as the program declares it.
    void Apply(const ShaderValues* own, const ShaderValues& global) const;

private:
    struct Named {
        ShaderName Name;
        GLint Place;
        glm::vec4 Declared;
    };

    void FindNamedValues();

    GLuint m_program;
    std::vector<Named> m_named;
};

} // namespace platform
