#pragma once

#include "core/Platform.h"
#include "core/events/FastAction.h"

namespace Zephrun {

// Takes the platform's systems through the application's life: started when the game boots, shut down when it
// quits. Store, analytics, play sessions and the native store's messages join with their subsystems.
class PQPluginController : public Component {
    REFLECTED
public:
    static PQPluginController* Instance() { return Engine::State<Ref<PQPluginController>>().Get(); }

    // Runs once when the application quits, before the systems are shut down: the place to flush what is not
    // saved.
    static FastAction<>& OnGameApplicationQuit();

protected:
    void OnStart() override;
    void OnQuitting() override;

private:
    void Event_InitialGameLoadComplete();
    void InitialiseOnBoot();
    void InitialiseOnGame();

    bool m_isBootInitialised = false;
    bool m_isGameInitialised = false;
};

} // namespace Zephrun
