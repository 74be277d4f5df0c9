#pragma once

#include <string>

#include "platform/drawing/driver/ShaderProgram.h"

namespace platform {

// Two variants of a shader program, with and without one #define.
class ShaderVariants {
public:
    ShaderVariants(const char* name, const char* vertex, const char* fragment)
        : m_without("", vertex, fragment), m_with("#define " + std::string(name) + "\n", vertex, fragment) {}

    void Compile() {
        m_without.Compile();
        m_with.Compile();
    }
    const ShaderProgram& Use(bool isDefined) {
        ShaderProgram& program = isDefined ? m_with : m_without;
        program.Use();
        return program;
    }

private:
    ShaderProgram m_without;
    ShaderProgram m_with;
};

} // namespace platform
