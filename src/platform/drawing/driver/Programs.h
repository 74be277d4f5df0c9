#pragma once

#include <memory>
#include <string>

#include "platform/drawing/driver/ShaderProgram.h"

namespace platform {

// A program in two forms, without and with a switch of its sources. Each is built when it is first needed.
class Programs {
public:
    Programs(const char* name, const char* vertex, const char* fragment)
        : m_switch("#define " + std::string(name) + "\n"), m_vertex(vertex), m_fragment(fragment) {}

    const ShaderProgram& Use(bool isOn) {
        std::unique_ptr<ShaderProgram>& program = isOn ? m_on : m_off;
        if (!program)
            program = std::make_unique<ShaderProgram>(isOn ? m_switch.c_str() : "", m_vertex, m_fragment);
        program->Use();
        return *program;
    }

private:
    std::string m_switch;
    const char* m_vertex;
    const char* m_fragment;
    std::unique_ptr<ShaderProgram> m_off;
    std::unique_ptr<ShaderProgram> m_on;
};

} // namespace platform
