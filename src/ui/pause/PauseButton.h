#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Pauses the run. Put it on a button's object and wire onClick to Press. The button takes no input while the
// game is paused.
class PauseButton : public Component {
    REFLECTED
public:
    // Does nothing while the revive dialog is open.
    void Press();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Event_OnGamePause() { SetInteractable(false); }
    void Event_OnGameUnpause() { SetInteractable(true); }
    void SetInteractable(bool interactable);
};

} // namespace Zephrun
