#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

// Fades a canvas group from its current alpha to a target alpha, in game time.
class CanvasGroupFader : public Component {
    REFLECTED
public:
    // Does nothing while a fade is running.
    void Trigger_Fade();

    Ref<CanvasGroup> target;
    float delay = 0;       // seconds
    float fadeSpeed = 0;   // the duration of the fade, in seconds
    float targetValue = 0; // alpha
    bool triggerOnEnable = true;
    EventList OnFadeStart = EventList::Of<>();
    // Also raised if the component is disabled during the fade.
    EventList OnFadeComplete = EventList::Of<>();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Fade();
    void SetAlpha(float alpha);

    bool fading = false;
};

} // namespace Zephrun
