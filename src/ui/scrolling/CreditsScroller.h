#pragma once

#include "core/Platform.h"

#include <glm/vec3.hpp>

namespace platform {
class ScrollView;
}

namespace Zephrun {

// Rolls the credits upwards while their page is shown. The roll starts again once its child "End" would have
// left the screen. As the content of a scroll view, the credits rest at their end until then, and the player
// can scroll them.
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
    bool IsPlayerScrolling() const;

    Ref<ScrollView> m_view; // may be null
    Ref<Object> m_end;
    bool m_bActivated = false;
    float m_scrollSpeed = 1; // world units per second; the screen is 10 high
    glm::vec3 m_originalPos{0};
    float m_rolledY = 0; // where the roll has left the object
    // World heights of the child "End". The second one also rises while the credits rest at their end.
    float m_originalEndY = 0;
    float m_endY = 0;
};

} // namespace Zephrun
