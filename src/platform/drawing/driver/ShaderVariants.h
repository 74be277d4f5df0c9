#pragma once

#include <memory>
#include <string>

#include "platform/drawing/driver/ShaderProgram.h"

namespace platform {

// Two variants of a shader program, with and without one #define. Each is compiled on first use.
class ShaderVariants {
public:
    ShaderVariants(const char* name, const char* vertex, const char* fragment)
        : m_define("#define " + std::string(name) + "\n"), m_vertex(vertex), m_fragment(fragment) {}

    const ShaderProgram& Use(bool isDefined) {
        std::unique_ptr<ShaderProgram>& program = isDefined ? m_with : m_without;
        if (!program)
            program =
                std::make_unique<ShaderProgram>(isDefined ? m_define.c_str() : "", m_vertex, m_fragment);
        program->Use();
        return *program;
    }

private:
    std::string m_define;
    const char* m_vertex;
    const char* m_fragment;
    std::unique_ptr<ShaderProgram> m_without;
    std::unique_ptr<ShaderProgram> m_with;
};

} // namespace platform
