#pragma once

#include "core/systems/MonoSingleton.h"
#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

// Shows an advert between a run and its results, and decides which dialog pops up over the landing page.
// Without a manager there are none.
class InterstitialAdsManager : public MonoSingleton<InterstitialAdsManager> {
    REFLECTED
public:
    enum class InterstitialType : int32_t { Standard = 0, CrossPromotion = 1 };

    // Shows adverts for the publisher's other games. This game has no provider.
    class IInterstitialProvider {
    public:
        virtual ~IInterstitialProvider() = default;
        virtual void Show(InterstitialType type) = 0;
    };

    // Shows an advert if one is ready and the player has never paid.
    static void RequestAd();
    static bool CanShowInterstitial(InterstitialType type, IInterstitialProvider*& provider);
    // Opens at most one dialog.
    static void TryShowDialogs();
    // The player has read elsewhere that the game cannot save.
    static void OnFailedSaveReported();

    // Registers a dialog that pops up on a menu page. Each page has one such dialog.
    void RegisterForAds(std::string_view dialogId, std::string_view pageId);

private:
    struct DialogsWithAds {
        std::string m_dialogID;
        std::string m_menuPage;
    };

    // Each returns whether it has opened or started something.
    bool TryToReportFailedSave();
    bool TryToTriggerTurboChargePopup() const;
    bool TryToTriggerStorePricesMigrationDialog() const;
    bool TryToTriggerNotificationPrompt() const;
    bool TryToTriggerRateMeApp() const;
    static void OnStorePricesMigrationDialogClosed();

    std::vector<DialogsWithAds> m_dialogsWithAds;
    bool m_knowsOfFailedSave = false; // the player does
    // The tutorial phases that must be complete first.
    FTUEManager::Phase m_earliestNotificationPromptStage = FTUEManager::Phase::FTUE_Run_With_Second_Character;
    FTUEManager::Phase m_earliestRateMePromptStage = FTUEManager::Phase::FTUE_Events;
};

} // namespace Zephrun
