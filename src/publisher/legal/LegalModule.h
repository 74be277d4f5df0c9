#pragma once

#include "core/Platform.h"
#include "publisher/legal/ILegalPlugin.h"

namespace Corvane {

// Decides what a player has to agree to before the game may sell, send or show adverts. That depends on the
// country, the player's age and the version of the legal texts. It asks its questions through a plug-in,
// which also stores the answers.
class LegalModule {
public:
    using AdType = Zephrun::AdType;
    using RequestAccessData = Corvane::RequestAccessData;
    using OutputAction = std::function<void(const std::string& line)>;

    enum class UpdateState : int32_t { CheckingForUpdates = 0, UpToDate = 1, UpdateFailed = 2 };
    enum class LegalFlowState : int32_t {
        None = 0,
        AgeGate = 1,
        Consent = 2,
        AdImprovement = 3,
        AdImprovementConfirmation = 4,
        AdTypeSelection = 5,
        TrackingAuthorisation = 6,
        GrantAccess = 7,
        Complete = 8,
        Error = 9
    };
    enum class AgeType : int32_t { Under = 0, Mid = 1, Over = 2 };
    enum class TrackingAuthorisationStatus : int32_t {
        None = -1,
        NotDetermined = 0,
        Restricted = 1,
        Denied = 2,
        Authorised = 3
    };
    enum class LegalDocumentType : int32_t { TermsOfUse = 0, PrivacyPolicy = 1 };

    struct InitialisationData {
        bool m_appAimedAtChildren = true;
        std::string m_cacheFileName;
        // Where newer versions are downloaded from. Until then the packaged texts apply.
        std::string m_versionFileURL;
        std::string m_countryRegulationIndexFileURL;
        std::string m_packagedVersionJSON;
        std::string m_packageCountryRegulationIndexJSON;
        bool m_appUsesBehaviouralAds = false;
        std::string m_appVersion;
        std::string m_isoCountryCode;
    };

    // Throws if a setting is missing or the packaged texts are invalid.
    static std::unique_ptr<LegalModule> CreateAndInitialise(InitialisationData settings,
                                                            OutputAction onOutput);
    ~LegalModule() { Dispose(); }
    // Stops everything that is running.
    void Dispose();

    void RegisterPlugin(ILegalPlugin* plugin) { m_plugin = plugin; }
    void SetRequestAccessData(RequestAccessData data) { m_requestAccessData = std::move(data); }

    // --- The legal flow ---
    // Runs the steps that the player has not passed yet. It ends with OnAccessGranted at the plug-in.
    void RequestAccess(RequestAccessData data, bool rejectionAllowed, bool sendAgeDataToServer,
                       bool requireReconsent);
    void RequestAccess(RequestAccessData data, const std::string& isoCountryCode, bool rejectionAllowed,
                       bool sendAgeDataToServer, bool requireReconsent);
    void ChangeAge(int32_t age);
    // Withdraws the player's consent.
    void OptOut();
    // Withdraws the consent to personalised adverts only.
    void OptOutAds();
    void RetrieveLegalDocumentURL(LegalDocumentType type,
                                  std::function<void(bool isOk, const std::string& url)> callback);
    void ClearCache();

    // --- Queries ---
    UpdateState State() const { return m_state; }
    const std::string& GetCountryConsentType() const;
    bool IsCountryGDPR() const { return m_currentCountry.type == "consent"; }
    bool IsCountryCCPA() const { return m_currentCountry.type == "ccpa"; }
    bool IsCountryCOPPA() const { return m_currentCountry.type == "coppa"; }
    bool CountryRequiresConsent() const { return IsCountryGDPR() || IsCountryCCPA() || IsCountryCOPPA(); }
    bool CountryRequiresAgeGate() const {
        return m_settings.m_appAimedAtChildren && CountryRequiresConsent();
    }
    bool CanShowSetAgeButton() const { return CountryRequiresAgeGate(); }
    bool CountryRequiresAdConsent() const { return !HasType("coppa"); }
    bool CanShowOptOutButton() const { return HasType("consent") && m_requestAccessData; }
    bool CanShowOptOutAdsButton() const;
    AgeType GetAgeType() const;
    bool ConsentIsValid(const RequestAccessData& data) const;
    bool AdConsentIsValid(const RequestAccessData& data) const;
    bool RequiresImproveExperiencePrompt() const;
    bool ImproveExperienceExcluded() const;
    bool RequiresImproveExperienceConfirmation() const;

private:
    using Country = CountryRegulationIndexAPI::Country;

    explicit LegalModule(InitialisationData settings);
    void Initialise();
    void ReadPackagedData();
    void SaveCache() const;
    const Country& FindCountry(std::string_view isoCountryCode) const;
    bool HasType(std::string_view type) const;
    void Log(std::string_view message) const;
    void RequirePlugin(std::string_view operation) const;

    Routine StartVersionFileDownload();
    Routine StartCountryFileDownload(int32_t version);
    Routine DownloadLegalDocuments(LegalDocumentType type,
                                   std::function<void(bool isOk, const std::string& url)> callback);

    void ResetConsentAccessData();
    void ResetAdsAccessData();
    void Store() { m_plugin->OnDataChange(*m_requestAccessData); }
    void SetupCountryData();
    IAdLegalPlugin* AdPlugin(); // null, and the flow fails, if the plug-in knows no adverts
    Routine LegalFlow();
    Routine CheckForPlayerAge();
    Routine CheckForConsent();
    void AcceptConsent();
    void CheckForAdImprovementConsent();
    Routine CheckForAdImprovementConfirmation();
    Routine CheckForAdType();
    Routine CheckForTrackingRequestConformation();

    InitialisationData m_settings;
    std::vector<OutputAction> OnOutput;
    LegalModuleCacheAPI m_cache;
    UpdateState m_state = UpdateState::CheckingForUpdates;
    Country m_currentCountry;
    ILegalPlugin* m_plugin = nullptr;
    std::optional<RequestAccessData> m_requestAccessData;

    LegalFlowState m_legalFlowState = LegalFlowState::None;
    bool m_isWaiting = false; // for an answer of the player
    bool m_rejectionAllowed = false;
    bool m_sendAgeDataToServer = false;
    bool m_requireReconsent = false;
    bool m_useRestrictedAds = false;        // only adverts that are not personalised
    AdType m_previousAdType = AdType::None; // before it was reset
    TrackingAuthorisationStatus m_trackingAuthorisationStatus = TrackingAuthorisationStatus::None;
    // What the country asks of players of each age.
    bool m_improveExperienceMidAge = false;
    bool m_improveExperienceOverAge = false;
    bool m_improveExperienceExcludedFromBootFlowOverage = false;

    RoutineHandle m_download;
    RoutineHandle m_documentDownload;
    RoutineHandle m_flow;
};

} // namespace Corvane
