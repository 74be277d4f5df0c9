#include "shell/settings/GlobalSettingsHelper.h"

#include "content/rings/Audio.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

DESCRIBE(GlobalSettingsHelper, Component, ApplySettings, ChangeMusicVolume, ChangeSfxVolume, CancelChanges)

void GlobalSettingsHelper::ApplySettings() {
    if (GlobalSettings* settings = GlobalSettings::Instance())
        settings->StartRoutine(settings->ApplySettings());
}

void GlobalSettingsHelper::ChangeMusicVolume(float volume) {
    if (GlobalSettings* settings = GlobalSettings::Instance()) settings->ChangeMusicVolume(volume);
}

void GlobalSettingsHelper::ChangeSfxVolume(float volume) {
    GlobalSettings* settings = GlobalSettings::Instance();
    if (!settings) return;
    settings->ChangeSfxVolume(volume);
    Audio::RingCollected();
}

void GlobalSettingsHelper::CancelChanges() {
    if (GlobalSettings* settings = GlobalSettings::Instance()) settings->CancelChanges();
}

} // namespace Zephrun
