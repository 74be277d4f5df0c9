#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Through which the controls of a page reach the settings, if there are any.
class GlobalSettingsHelper : public Component {
    REFLECTED
public:
    void ApplySettings();
    void ChangeMusicVolume(float volume);
    // Lets the player hear it.
    void ChangeSfxVolume(float volume);
    void CancelChanges();
};

} // namespace Zephrun
