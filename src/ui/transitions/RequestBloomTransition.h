#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a page set the menu's bloom off and release it.
class RequestBloomTransition : public Component {
    REFLECTED
public:
    void RequestTransition();
    void FinishTransition();

private:
    float m_transitionTime = 0.25f; // half of the flash; 0: the page's transition delay
    bool m_stopAtWhite = true;
};

} // namespace Zephrun
