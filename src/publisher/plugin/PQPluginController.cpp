#include "publisher/plugin/PQPluginController.h"

#include "analytics/SessionTracker.h"
#include "analytics/TrackingEvent.h"
#include "analytics/pipeline/Analytics.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "core/systems/ProcessManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "server/ServerDispatch.h"
#include "shell/flow/GameFlow.h"
#include "store/Store.h"

namespace Zephrun {

DESCRIBE(PQPluginController, Component, Event_InitialGameLoadComplete, ProductStateChanged, PurchasesUpdated,
         ProvideContent, FileIAPPurchase, StoreTransactionFailed, StoreRestoreComplete,
         StoreRestorePurchaseComplete, OfferDisplayed, OfferNoContent, UserRegisteredNotificationSettings,
         ReceivedMemoryWarning, ReceivedRemoteNotification, ReceivedLocalNotification)

namespace {

struct QuitHandlers {
    FastAction<> List;
};

} // namespace

FastAction<>& PQPluginController::OnGameApplicationQuit() { return Engine::State<QuitHandlers>().List; }

void PQPluginController::OnStart() {
    Engine::State<Ref<PQPluginController>>() = this;
    Scenes::MakePersistent(Owner());
    InitialiseOnBoot();
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this);
}

void PQPluginController::OnFrame() { Corvane::Store::Update(); }

void PQPluginController::InitialiseOnBoot() {
    if (std::exchange(m_isBootInitialised, true)) return;
    Corvane::Store::Initalise();
    PQEventDispatch::GenerateEvent(EventNames::CorvanePlugIns_InitialisedOnBoot);
    InitialiseProcessManagerSystems();
    StartRoutine(WaitForAgeGateBeforeInitialisingSystem());
}

void PQPluginController::InitialiseProcessManagerSystems() {
    Analytics::Initialise(std::make_unique<AnalyticsSettings>());
    ProcessManager::RegisterSystem<SessionTracker>();
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
}

Routine PQPluginController::WaitForAgeGateBeforeInitialisingSystem() {
    while (ZephrunLegalPlugin::IsNull() || !ZephrunLegalPlugin::Instance()->AccessGranted())
        co_await NextFrame();
    TrackingEvent::Initialise();
}

void PQPluginController::Event_InitialGameLoadComplete() { InitialiseOnGame(); }

void PQPluginController::InitialiseOnGame() {
    if (std::exchange(m_isGameInitialised, true)) return;
    Corvane::Store::Start();
    PQEventDispatch::GenerateEvent(EventNames::CorvanePlugIns_InitialisedOnGame);
    PlayerState::UpdataMarovoSDKEventData();
    const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.SendEventData(MarovoMainEventData::EventId, MarovoMainEventData(events.GetMarovoEventData()));
    if (PlayerStateManager* profile = PlayerStateManager::Instance()) profile->SendDurationTime();
}

void PQPluginController::OnSuspend(bool paused) {
    Analytics::ApplicationPause(paused);
    if (auto* sessions = ProcessManager::GetSystemSafe<SessionTracker>()) sessions->ApplicationPause(paused);
    if (!paused) ServerDispatch::ForceKeepAlive();
}

// An error in one step or system must not keep the others from saving their data.
void PQPluginController::OnQuitting() {
    RunGuarded("GameFlow.EndRunBeforeQuit", [] { GameFlow::EndRunBeforeQuit(); });
    RunGuarded("SessionTracker.ApplicationQuit", [] {
        if (auto* sessions = ProcessManager::GetSystemSafe<SessionTracker>()) sessions->ApplicationQuit();
    });
    RunGuarded("PQPropertyStore.SaveBeforeQuit", [] { PQPropertyStore::SaveBeforeQuit(); });
    OnGameApplicationQuit().InvokeGuarded("OnGameApplicationQuit");
    ShutdownProcessManagerSystems();
}

void PQPluginController::ShutdownProcessManagerSystems() {
    for (const SystemAction action : {SystemAction::Shutdown, SystemAction::AppShutdown}) {
        ProcessManager::ForEachSystemSafe([&](ISystem* system, const SystemRef<>& reference) {
            RunGuarded("shutdown of " + reference.SystemName(),
                       [&] { system->ProcessSystemAction(action, nullptr); });
        });
    }
    RunGuarded("Analytics.Shutdown", [] { Analytics::Shutdown(); });
    ProcessManager::UnregisterSystem<SessionTracker>();
}

} // namespace Zephrun
