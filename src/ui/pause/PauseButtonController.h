#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Hides and restores all pause buttons at once. All instances share one list of hidden buttons.
class PauseButtonController : public Component {
    REFLECTED
public:
    void HidePauseButtons();
    // Restores the buttons that the last HidePauseButtons found active.
    void ShowPauseButtons();
};

} // namespace Zephrun
