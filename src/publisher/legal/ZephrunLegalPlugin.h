#pragma once

#include "core/systems/MonoSingleton.h"
#include "publisher/legal/ILegalPlugin.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Corvane {
class LegalModule;
}

namespace Zephrun {

class PlayerConsentDialog;
class PlayerStateWriter;

// The game's side of the legal flow. It opens the dialogs for the questions of LegalModule, stores the
// answers and tells the game when it may sell, send and show adverts.
class ZephrunLegalPlugin : public MonoSingleton<ZephrunLegalPlugin>,
                           public Corvane::ILegalPlugin,
                           public Corvane::IAdLegalPlugin {
    REFLECTED
public:
    using AdType = Zephrun::AdType;

    ZephrunLegalPlugin();
    ~ZephrunLegalPlugin() override;

    bool AccessGranted() const { return m_accessGranted; }
    // Whether the player gets only adverts that are not personalised. True until access is granted.
    bool RestrictedAdsMode() const { return m_restrictedAdsMode; }
    bool RestrictedAdsModeInitialised() const { return m_restrictedAdsModeInitialised; }
    bool ConsentedBehaviouralAds() const { return m_accessGranted && !m_restrictedAdsMode; }
    // Whether the player is below the country's age of consent. True until access is granted.
    bool RestrictedAgeMode() const { return m_restrictedAgeMode; }
    bool RestrictedAgeModeInitialised() const { return m_restrictedAgeModeInitialised; }
    int32_t UserAge() const { return m_userAge; }
    int32_t AgeRequirement() const { return m_requestAccessData.m_lastConsentedTargetAge; }
    // The last question for the consent dialog, as a PlayerConsentDialog::State.
    int32_t ConsentQuestion() const { return m_consentQuestion; }
    // Null if the packaged legal texts are damaged.
    Corvane::LegalModule* LegalModuleInstance() const { return m_legalModule.get(); }

    void RequestLegalModuleAccess();
    void AgeChanged(int32_t newAge);
    // Deletes the stored answers, so that the player is asked again.
    static void DeleteSaveData();
    // Opens a web page in the browser.
    static void OpenWebView(const std::string& url);

    // --- The questions and answers of the legal flow ---
    void RequestPlayerAge(std::function<void(int32_t age)> callback) override;
    void RequestConsent(bool underAge, std::function<void()> callback) override;
    void RequestConsent(bool underAge, std::function<void()> accept, std::function<void()> reject) override;
    void RequestAdImprovementConsent(std::function<void()> accept, std::function<void()> reject) override;
    void RequestAdImprovementConfirmation(std::function<void()> accept,
                                          std::function<void()> cancel) override;
    void RequestAdType(std::function<void(AdType)> accept, std::function<void()> cancel) override;
    void OnAdTypeSelectionChanged(AdType) override {}
    void OnDataChange(const Corvane::RequestAccessData& newDataToSave) override;
    void OnAccessGranted(bool restrictedAdsMode) override;
    void OnAccessRevoked(bool dueToOptOut) override;
    std::string GetLegalDocumentsFileURL() const override;

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayersAgeSet(PlayerStateWriter&);
    void Event_LegalConsentGiven();
    void Event_LegalAdImprovementConsentAccepted();
    void Event_LegalAdImprovementConsentRejected();
    void Event_LegalAdConfirmationAccepted();
    void Event_LegalAdConfirmationCancelled();
    void Event_LegalAdTypeAccepted(AdType type);
    void Event_LegalAdTypeCancelled();

    void LoadData(bool initialBoot);
    void CreateLegalModule();
    // `state` is a PlayerConsentDialog::State.
    void ShowConsentPage(int32_t state);

    std::unique_ptr<Corvane::LegalModule> m_legalModule;
    Corvane::RequestAccessData m_requestAccessData;
    bool m_accessGranted = false;
    bool m_restrictedAdsModeInitialised = false;
    bool m_restrictedAdsMode = true;
    bool m_restrictedAgeModeInitialised = false;
    bool m_restrictedAgeMode = true;
    int32_t m_userAge = 0;

    int32_t m_consentQuestion = 0;
    Ref<PlayerConsentDialog> m_playerConsentDialog;
    DialogPageIdentifier m_dialogPageIdentifier;

    // The questions that wait for an answer.
    std::function<void(int32_t)> m_requestPlayerAgeCallback_LegalCallback;
    std::function<void()> m_requestPlayerConsentCallback_LegalCallback;
    std::function<void()> m_AdImprovementConsentCallbackAccept;
    std::function<void()> m_AdImprovementConsentCallbackReject;
    std::function<void()> m_AdImprovementConfirmationCallbackAccept;
    std::function<void()> m_AdImprovementConfirmationCallbackCancel;
    std::function<void(AdType)> m_AdTypeCallbackAccept;
    std::function<void()> m_AdTypeCallbackCancel;
};

} // namespace Zephrun
