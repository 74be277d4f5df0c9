#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/interface/Canvas.h"

namespace Zephrun {

// The screen that stands while the game loads.
class BootFlow : public MonoSingleton<BootFlow> {
    REFLECTED
public:
    // Once the first pages stand. Without a boot screen nothing happens.
    static void HideCanvas();

    const std::string& LoadingText() const { return m_loadingText; }
    float LoadingProgress() const;
    // Real seconds since the engine began.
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
