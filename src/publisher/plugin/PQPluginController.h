#pragma once

#include "core/Platform.h"
#include "core/events/FastAction.h"

namespace Zephrun {

// Starts the platform's systems when the game boots, notifies them of pauses and shuts them down on quit. It
// also passes the messages of the device's store and notification service on to the game.
class PQPluginController : public Component {
    REFLECTED
public:
    static PQPluginController* Instance() { return Engine::State<Ref<PQPluginController>>().Get(); }

    // Invoked once when the application quits, before the systems shut down. Use it to flush unsaved data. A
    // handler may remove itself.
    static FastAction<>& OnGameApplicationQuit();

    // --- Reports about adverts, for their tracking ---
    // The format is "RewardedVideo" or "Interstitial".
    static void OnShown(std::string_view adProviderTypeName, std::string_view adFormatTypeName);
    static void OnHidden(std::string_view adProviderTypeName, std::string_view adFormatTypeName);
    static void OnReceivedReward(std::string_view adProviderTypeName, bool isSuccess);
    // The next rewarded advert pays for a revive.
    static void SetReviveAdRequested(bool isRequested);

    // Returns the file "exception_log.txt" of the data folder. Throws a FileError if it cannot be read.
    static std::string GetExceptionLogFileAsWholeString();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnSuspend(bool paused) override;
    void OnQuitting() override;

private:
    // Messages from the device. Those with several values have one per line.
    void ProductStateChanged(const std::string& productId);
    void PurchasesUpdated(const std::string& message);
    void ProvideContent(const std::string& message);
    void FileIAPPurchase(const std::string& message);
    void StoreTransactionFailed(const std::string& message);
    void StoreRestoreComplete(const std::string& message);
    void StoreRestorePurchaseComplete(const std::string&) {}
    void OfferDisplayed(const std::string& slotName);
    void OfferNoContent(const std::string& slotName);
    void UserRegisteredNotificationSettings(const std::string& message);
    void ReceivedMemoryWarning(const std::string& message);
    void ReceivedRemoteNotification(const std::string&) {}
    void ReceivedLocalNotification(const std::string&) {}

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
