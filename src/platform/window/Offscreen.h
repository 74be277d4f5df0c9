#pragma once

#include <memory>

#include <glm/vec2.hpp>

namespace platform {

// A drawing context without a window, for tests and tools: needs no display and no graphics card. Current on
// the thread that made it.
class Offscreen {
public:
    explicit Offscreen(glm::ivec2 size); // raises an Error that says what to install
    ~Offscreen();
    Offscreen(const Offscreen&) = delete;

    glm::ivec2 Size() const { return m_size; }

private:
    struct System;
    std::unique_ptr<System> m_system;
    glm::ivec2 m_size;
};

} // namespace platform
