#include "publisher/plugin/PQPluginController.h"

#include "core/events/PQEventDispatch.h"
#include "core/systems/ProcessManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"

namespace Zephrun {

DESCRIBE(PQPluginController, Component, Event_InitialGameLoadComplete)

namespace {

struct QuitHandlers {
    FastAction<> List;
};

} // namespace

FastAction<>& PQPluginController::OnGameApplicationQuit() { return Engine::State<QuitHandlers>().List; }

void PQPluginController::OnStart() {
    Engine::State<Ref<PQPluginController>>() = this;
    Scenes::Keep(Owner());
    InitialiseOnBoot();
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this);
}

void PQPluginController::InitialiseOnBoot() {
    if (std::exchange(m_isBootInitialised, true)) return;
    PQEventDispatch::GenerateEvent(EventNames::CorvanePlugIns_InitialisedOnBoot);
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
}

void PQPluginController::Event_InitialGameLoadComplete() { InitialiseOnGame(); }

void PQPluginController::InitialiseOnGame() {
    if (std::exchange(m_isGameInitialised, true)) return;
    PQEventDispatch::GenerateEvent(EventNames::CorvanePlugIns_InitialisedOnGame);
    PlayerState::UpdataMarovoSDKEventData();
    if (PlayerStateManager* profile = PlayerStateManager::Instance()) profile->SendDurationTime();
}

void PQPluginController::OnQuitting() {
    // A copy, since handlers remove themselves, and the list would leave out whoever stands behind them.
    FastAction<>(OnGameApplicationQuit()).Invoke();
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    ProcessManager::ProcessSystemAction(SystemAction::AppShutdown);
}

} // namespace Zephrun
