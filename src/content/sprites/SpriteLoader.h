#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/SpriteDefines.h"

namespace Zephrun {

class SpriteInstance;

// Creates the objects of the equipped sprites for a run, and destroys them when the results open. It also
// starts the effects that belong to the beginning of a run.
class SpriteLoader : public MonoSingleton<SpriteLoader> {
    REFLECTED
public:
    // The running character must be loaded first. Both do nothing without a loader.
    static Routine PerformSpriteLoading();
    static Routine PerformSpriteUnloading();

    // The slot stays empty if there is no sprite, or if it has no effect template.
    Routine LoadSprite(int32_t slot, std::shared_ptr<SpriteInstance> spriteInstance);
    Routine UnloadSprite(int32_t slot);

protected:
    void OnStart() override;

private:
    struct LoadedSpriteData {
        std::shared_ptr<SpriteInstance> m_spriteInstance;
        Ref<Object> m_gameObject;
    };

    void Event_StartRunning();
    void Event_CutsceneFinished();
    void Event_OnDashEnded();

    std::array<LoadedSpriteData, SpriteDefines::MaxLoadedSprites> m_currentSprites;
};

} // namespace Zephrun
