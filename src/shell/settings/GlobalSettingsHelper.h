#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Forwards calls from a page's controls to GlobalSettings. Does nothing if that has no instance.
class GlobalSettingsHelper : public Component {
    REFLECTED
public:
    void ApplySettings();
    void ChangeMusicVolume(float volume);
    // Also plays a sound, so that the player hears the new volume.
    void ChangeSfxVolume(float volume);
    void CancelChanges();
};

} // namespace Zephrun
