#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/interface/Canvas.h"

namespace Zephrun {

// The boot screen, which is shown while the game loads.
class BootFlow : public MonoSingleton<BootFlow> {
    REFLECTED
public:
    // Call this once the first pages are open. Does nothing if there is no boot screen.
    static void HideCanvas();

    const std::string& LoadingText() const { return m_loadingText; }
    float LoadingProgress() const;
    // When the boot screen started, in real seconds since the engine started.
    float TimeWhenLoaded() const { return m_timeWhenLoaded; }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine ShowProgress();

    Ref<Canvas> m_canvas;
    std::vector<Ref<Object>> m_objectsToDestroy;
    Ref<Object> m_progressAnimatedObject;
    std::string m_loadingText;
    float m_timeWhenLoaded = 0;
};

} // namespace Zephrun
