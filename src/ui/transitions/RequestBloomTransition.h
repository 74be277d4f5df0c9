#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a page's wired events start the menu flash and release its hold.
class RequestBloomTransition : public Component {
    REFLECTED
public:
    void RequestTransition();
    void FinishTransition();

private:
    float m_transitionTime = 0.25f; // the flash's half duration; 0 uses the page's transition delay
    bool m_stopAtWhite = true;
};

} // namespace Zephrun
