#pragma once

#include "core/Platform.h"

#include <glm/vec3.hpp>

namespace Zephrun {

// Rolls the credits upwards while their page is shown. The roll starts again once its child "End" has left
// the screen.
class CreditsScroller : public Component {
    REFLECTED
public:
    void OnScreenActivated();
    void OnScreenDeactivated();
    void Reset();
    bool Activated() const { return m_bActivated; }

protected:
    void OnFrame() override;

private:
    bool m_bActivated = false;
    float m_scrollSpeed = 1; // world units per second; the screen is 10 high
    glm::vec3 m_originalPos{0};
    // World heights of the child "End".
    float m_originalEndY = 0;
    float m_endY = 0;
};

} // namespace Zephrun
