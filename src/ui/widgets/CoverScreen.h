#pragma once

#include "core/Platform.h"

#include <glm/vec2.hpp>

namespace platform {
class Rectangle;
}

namespace Zephrun {

// Enlarges an illustration around its pivot on screens that it would not cover, because they are very wide or
// very tall.
class CoverScreen : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnFrame() override { Fit(); }

private:
    void Fit();

    glm::vec2 m_covers{0}; // the largest screen that the illustration covers at its own size, in units

    Ref<platform::Rectangle> m_canvas;
    glm::vec2 m_fittedTo{0};
};

} // namespace Zephrun
