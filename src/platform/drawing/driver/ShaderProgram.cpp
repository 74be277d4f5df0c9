/*
 * Builds a program from two sources and lists its material uniforms together with their defaults,
 * which are read back from the driver. `Apply` and `ValueOf` choose values in the same way, so
 * what the drawing code calculates with is what the shader gets. `Apply` sets the whole list on
 * each call, so nothing stays behind from an earlier material.
 */
#include "platform/drawing/driver/ShaderProgram.h"

#include "platform/Errors.h"

namespace platform {
namespace {

void Attach(GLuint program, GLenum kind, const char* defines, const char* source) {
    const GLuint shader = glCreateShader(kind);
    // GLSL wants the version line before anything else, so the sources must not have their own.
    const char* parts[] = {"#version 330 core\n", defines, source};
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader); // freed together with the program
}

std::string InfoLog(GLuint program) {
    std::string text(4096, '\0');
    GLuint shaders[2];
    GLsizei count = 0, length = 0;
    glGetAttachedShaders(program, 2, &count, shaders);
    std::string all;
    for (int i = 0; i < count; ++i) {
        glGetShaderInfoLog(shaders[i], static_cast<GLsizei>(text.size()), &length, text.data());
        // The buffer is reused, so just `length` characters belong to this log.
        all.append(text, 0, length);
    }
    glGetProgramInfoLog(program, static_cast<GLsizei>(text.size()), &length, text.data());
    return all.append(text, 0, length);
}

} // namespace

ShaderProgram::~ShaderProgram() { glDeleteProgram(m_program); }

void ShaderProgram::Compile() {
    if (m_program) return;
    m_program = glCreateProgram();
    Attach(m_program, GL_VERTEX_SHADER, m_defines.c_str(), m_vertex);
    Attach(m_program, GL_FRAGMENT_SHADER, m_defines.c_str(), m_fragment);
    glLinkProgram(m_program);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(m_program, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        const std::string log = InfoLog(m_program);
        // With the name back at 0, a later `Compile` tries again and the destructor has nothing to
        // delete.
        glDeleteProgram(std::exchange(m_program, 0));
        throw Error("The graphics driver could not compile or link a shader: " + log);
    }
    FindUniforms();
}

void ShaderProgram::FindUniforms() {
    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[64];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(m_program, i, sizeof name, nullptr, &size, &type, name);
        // `_Bend` and `TRACKBEND_ON` pass, while `viewPlane` is also a vec4 but is skipped for its
        // small letter.
        if (type != GL_FLOAT_VEC4 || (name[0] != '_' && (name[0] < 'A' || name[0] > 'Z'))) continue;
        Uniform& value = m_uniforms.emplace_back(Uniform{ShaderName(name), Find(name), glm::vec4(0)});
        // Right after linking, a uniform holds its initialiser, or zero if it has none.
        glGetUniformfv(m_program, value.Location, &value.Default.x);
    }
}

const glm::vec4& ShaderProgram::Uniform::Choose(const ShaderValues* material,
                                                const ShaderValues& global) const {
    const glm::vec4* value = material ? material->Find(Name) : nullptr;
    if (!value) value = global.Find(Name);
    return value ? *value : Default;
}

void ShaderProgram::Apply(const ShaderValues* material, const ShaderValues& global) const {
    for (const Uniform& uniform : m_uniforms)
        glUniform4fv(uniform.Location, 1, &uniform.Choose(material, global).x);
}

glm::vec4 ShaderProgram::ValueOf(ShaderName name, const ShaderValues* material,
                                 const ShaderValues& global) const {
    // The linker drops unused uniforms, so `_Clouds` is missing from a sky program without
    // TEXTURED and gives zero.
    const auto found = std::ranges::find(m_uniforms, name, &Uniform::Name);
    return found != m_uniforms.end() ? found->Choose(material, global) : glm::vec4(0);
}

} // namespace platform
