#pragma once

#include "core/Platform.h"
#include "core/events/FastAction.h"

namespace Zephrun {

// Takes the platform's systems through the application's life: started when the game boots, shut down when it
// quits. The native store's messages and the reports of adverts will join with their subsystems.
class PQPluginController : public Component {
    REFLECTED
public:
    static PQPluginController* Instance() { return Engine::State<Ref<PQPluginController>>().Get(); }

    // Invoked once when the application quits, before the systems shut down. Use it to flush unsaved data. A
    // handler may remove itself.
    static FastAction<>& OnGameApplicationQuit();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnSuspend(bool paused) override;
    void OnQuitting() override;

private:
    void Event_InitialGameLoadComplete();
    void InitialiseOnBoot();
    void InitialiseOnGame();
    void InitialiseProcessManagerSystems();
    void ShutdownProcessManagerSystems();
    Routine WaitForAgeGateBeforeInitialisingSystem();

    bool m_isBootInitialised = false;
    bool m_isGameInitialised = false;
};

} // namespace Zephrun
