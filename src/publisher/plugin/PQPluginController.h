#pragma once

#include "core/Platform.h"
#include "core/events/FastAction.h"

namespace Zephrun {

// Starts the platform's systems when the game boots, notifies them of pauses and shuts them down on quit.
// PENDING: PQPluginController, Store, NotificationManager. The native message handlers are missing.
// PENDING: PQPluginController, TrackingEvent, Telemetry. The hooks that report advert views are missing.
// PENDING: PQPluginController. GetExceptionLogFileAsWholeString is missing.
class PQPluginController : public Component {
    REFLECTED
public:
    static PQPluginController* Instance() { return Engine::State<Ref<PQPluginController>>().Get(); }

    // Invoked once when the application quits, before the systems shut down. Use it to flush unsaved data. A
    // handler may remove itself.
    static FastAction<>& OnGameApplicationQuit();

    // Whether the next rewarded advert pays for a revive, which its tracking reports.
    // PENDING: PQPluginController, TrackingEvent. Nothing reads it, and the advert's reward must clear it.
    static void SetReviveAdRequested(bool isRequested);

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
