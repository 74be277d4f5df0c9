#pragma once

#include <memory>

#include <glm/vec2.hpp>

namespace platform {

// An OpenGL context without a window, for tests and tools. It needs no display and no graphics card, and is
// current on the thread that created it.
class Offscreen {
public:
    explicit Offscreen(glm::ivec2 size); // throws an Error that says what to install
    ~Offscreen();
    Offscreen(const Offscreen&) = delete;

    glm::ivec2 Size() const { return m_size; }

private:
    struct System;
    std::unique_ptr<System> m_system;
    glm::ivec2 m_size;
};

} // namespace platform
