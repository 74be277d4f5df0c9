#include "platform/drawing/driver/ShaderProgram.h"

#include "platform/Errors.h"

namespace platform {
namespace {

void Attach(GLuint program, GLenum kind, const char* switches, const char* source) {
    const GLuint shader = glCreateShader(kind);
    const char* parts[] = {"#version 330 core\n", switches, source};
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader); // goes with the program
}

std::string Complaints(GLuint program) {
    std::string text(4096, '\0');
    GLuint shaders[2];
    GLsizei count = 0, length = 0;
    glGetAttachedShaders(program, 2, &count, shaders);
    std::string all;
    for (int i = 0; i < count; ++i) {
        glGetShaderInfoLog(shaders[i], static_cast<GLsizei>(text.size()), &length, text.data());
        all.append(text, 0, length);
    }
    glGetProgramInfoLog(program, static_cast<GLsizei>(text.size()), &length, text.data());
    return all.append(text, 0, length);
}

} // namespace

ShaderProgram::ShaderProgram(const char* switches, const char* vertex, const char* fragment)
    : m_program(glCreateProgram()) {
    Attach(m_program, GL_VERTEX_SHADER, switches, vertex);
    Attach(m_program, GL_FRAGMENT_SHADER, switches, fragment);
    glLinkProgram(m_program);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(m_program, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        const std::string complaints = Complaints(m_program);
        glDeleteProgram(m_program);
        throw Error("The graphics driver refuses a shader: " + complaints);
    }
    FindNamedValues();
}

ShaderProgram::~ShaderProgram() { glDeleteProgram(m_program); }

void ShaderProgram::FindNamedValues() {
    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[64];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(m_program, i, sizeof name, nullptr, &size, &type, name);
        if (type != GL_FLOAT_VEC4 || (name[0] != '_' && (name[0] < 'A' || name[0] > 'Z'))) continue;
        Named& value = m_named.emplace_back(Named{ShaderName(name), Find(name), glm::vec4(0)});
        glGetUniformfv(m_program, value.Place, &value.Declared.x);
    }
}

void ShaderProgram::Apply(const ShaderValues* own, const ShaderValues& global) const {
    for (const Named& value : m_named) {
        const glm::vec4* vector = own ? own->Find(value.Name) : nullptr;
        if (!vector) vector = global.Find(value.Name);
        glUniform4fv(value.Place, 1, vector ? &vector->x : &value.Declared.x);
    }
}

} // namespace platform
