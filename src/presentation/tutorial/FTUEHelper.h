#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The commands of the tutorial's buttons. The landing page leaves a companion slot that has this component to
// the tutorial.
class FTUEHelper : public Component {
    REFLECTED
public:
    void StartGame();
    void ResetFTUETutorials();
    void SkipFTUE();
};

} // namespace Zephrun
