#pragma once

#include "core/systems/MonoSingleton.h"
#include "presentation/boss/BossController.h"

namespace Zephrun {

// Loads the boss for a boss run. The boss and its mines are below the loader's object, which stays at the
// world's origin. The static functions also work without an instance.
class BossLoader : public MonoSingleton<BossLoader> {
    REFLECTED
public:
    // Both are null if there is no boss.
    static BossController* CurrentBoss() { return Instance() ? Instance()->m_currentBoss.Get() : nullptr; }
    static Object* ProjectilesHolder() {
        return Instance() ? Instance()->m_projectilesHolder.Get() : nullptr;
    }
    static bool IsBossLoaded() { return CurrentBoss() != nullptr; }

    // The boss starts with the run, or at once if `startBehaviour` is set.
    static Routine LoadBoss(bool startBehaviour);
    // Destroys the boss and all of its mines. The scene stays loaded without them.
    static void UnLoadBoss();

protected:
    void OnCreate() override;

private:
    Ref<BossController> m_currentBoss;
    Ref<Object> m_projectilesHolder; // the parent of all fired mines
};

} // namespace Zephrun
