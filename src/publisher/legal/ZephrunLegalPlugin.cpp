/*
 * Connects the legal module to the game's dialogs, events and stored answers. The start loads the
 * player's record and creates the module; RequestLegalModuleAccess then begins the flow. For each
 * question the module passes callbacks, which are kept here while a dialog is open and called when
 * the matching event arrives. Changed records come back through OnDataChange and are written to
 * disk, and the outcome arrives in OnAccessGranted or OnAccessRevoked, which tell the rest of the
 * game through events.
 */
#include "publisher/legal/ZephrunLegalPlugin.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/json/RecordJson.h"
#include "profile/PlayerState.h"
#include "publisher/legal/LegalModule.h"
#include "publisher/plugin/PQWebView.h"
#include "shell/VersionIdentifiers.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageState.h"
#include "ui/legal/PlayerConsentDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(ZephrunLegalPlugin, MonoSingleton<ZephrunLegalPlugin>, Event_PlayersAgeSet, Event_LegalConsentGiven,
         Event_LegalAdImprovementConsentAccepted, Event_LegalAdImprovementConsentRejected,
         Event_LegalAdConfirmationAccepted, Event_LegalAdConfirmationCancelled, Event_LegalAdTypeAccepted,
         Event_LegalAdTypeCancelled)

namespace {

// Holds the player's answers. The module keeps its rules in a file of its own, so deleting one
// leaves the other.
std::string DataPath() { return Files::DataFolder() + "/LegalPluginData.json"; }

// Calls the callback that was chosen and forgets all of them. A callback may ask the next question.
template <class Callback, class Other, class... A>
void AnswerWith(Callback& chosen, Other& other, A... arguments) {
    // Both callbacks are emptied before the call. Clearing them afterwards would wipe those of a
    // follow-up question, and a repeated event finds nothing to call.
    const Callback callback = std::exchange(chosen, {});
    other = {};
    if (callback) callback(arguments...);
}

} // namespace

ZephrunLegalPlugin::ZephrunLegalPlugin() : m_dialogPageIdentifier(DialogPageIdentifier::player_consent) {}
ZephrunLegalPlugin::~ZephrunLegalPlugin() = default;

// --- Starting ---

void ZephrunLegalPlugin::OnStart() {
    using Priority = PQEventDispatch::Priority;
    PQEventDispatch::RegisterInterest(EventNames::PlayersAgeSet, this);
    PQEventDispatch::RegisterInterest(EventNames::LegalConsentGiven, this);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdImprovementConsentAccepted, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdImprovementConsentRejected, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdConfirmationAccepted, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdConfirmationCancelled, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdTypeAccepted, this, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::LegalAdTypeCancelled, this, Priority::Highest);
    LoadData(/*initialBoot*/ true);
    CreateLegalModule();
}

void ZephrunLegalPlugin::LoadData(bool initialBoot) {
    // Set before reading, so that it also holds when there is no file or the file is damaged.
    m_requestAccessData.m_initialBoot = initialBoot;
    try {
        const std::optional<std::string> content = Files::ReadText(DataPath());
        if (!content) return;
        // A separate record takes the file's content, so a failed read leaves the current answers
        // untouched.
        Corvane::RequestAccessData data;
        if (!ReadJson(*content, data)) throw FormatError(DataPath() + " is not valid JSON");
        // The file contains this flag as well, as it was when saved, so the present value has to
        // replace it.
        data.m_initialBoot = initialBoot;
        m_userAge = data.m_playerAge;
        m_requestAccessData = std::move(data);
    } catch (const Error& error) {
        PQOutput::LogError(std::string("error loading cache: ") + error.what());
    }
}

void ZephrunLegalPlugin::CreateLegalModule() {
    Corvane::LegalModule::InitialisationData settings;
    settings.m_cacheFileName = "legalCache.json";
    settings.m_versionFileURL = "none";
    settings.m_countryRegulationIndexFileURL = "none";
    // A missing resource becomes an empty text, which the module's constructor refuses with an
    // exception.
    settings.m_packagedVersionJSON = Resources::LoadText("Legals/Version").value_or("");
    settings.m_packageCountryRegulationIndexJSON =
        Resources::LoadText("Legals/CountryRegulationIndex").value_or("");
    settings.m_appUsesBehaviouralAds = true;
    settings.m_appVersion = VersionIdentifiers::Version;
    settings.m_isoCountryCode = PQLanguageState::GetCurrentCountry();
    // If this throws, m_legalModule stays null, which RequestLegalModuleAccess and AgeChanged
    // check for. No output action is passed, so the module's own log lines go nowhere.
    m_legalModule = Corvane::LegalModule::CreateAndInitialise(std::move(settings), {});
    m_legalModule->RegisterPlugin(this);
}

void ZephrunLegalPlugin::OnDestroy() {
    // The module goes first, because its destructor stops the routines that call back into this
    // plug-in.
    m_legalModule.reset();
    MonoSingleton::OnDestroy();
}

void ZephrunLegalPlugin::RequestLegalModuleAccess() {
    if (!m_legalModule)
        return PQOutput::LogError("There is no legal access, because the texts in data/Legals are damaged");
    // The player may have entered the age on another device, or the record was lost.
    const PlayerState* const profile = PlayerState::Instance();
    // An age of 0 in the profile means none was entered. The module gets the record before the
    // age, as it works on its own copy; what it changes comes back through OnDataChange.
    if (profile && profile->PlayersAge > 0) {
        m_legalModule->SetRequestAccessData(m_requestAccessData);
        m_legalModule->ChangeAge(profile->PlayersAge);
    }
    m_legalModule->RequestAccess(m_requestAccessData, /*rejectionAllowed*/ false,
                                 /*sendAgeDataToServer*/ true,
                                 /*requireReconsent*/ false);
}

// --- The stored answers ---

void ZephrunLegalPlugin::OnDataChange(const Corvane::RequestAccessData& newDataToSave) {
    // The record in memory is updated first, so the session goes on with the new answers even if
    // writing fails.
    m_requestAccessData = newDataToSave;
    try {
        Files::WriteWhole(DataPath(), std::string(Files::ByteOrderMark) + ToJson(newDataToSave));
    } catch (const FileError& error) { // the player is asked again at the next start
        PQOutput::LogError(error.what());
    }
}

void ZephrunLegalPlugin::DeleteSaveData() {
    try {
        Files::Delete(DataPath());
    } catch (const FileError& error) {
        PQOutput::LogError(std::string("error deleting legal plugin save file: ") + error.what());
    }
}

// --- The outcome ---

void ZephrunLegalPlugin::OnAccessGranted(bool restrictedAdsMode) {
    // A repeated grant is ignored until an opt-out clears m_accessGranted, so the modes and the
    // event come from the first one.
    if (m_accessGranted) return;
    m_restrictedAdsModeInitialised = true;
    m_restrictedAdsMode = restrictedAdsMode;
    m_restrictedAgeModeInitialised = true;
    m_restrictedAgeMode = m_legalModule->GetAgeType() == Corvane::LegalModule::AgeType::Under;
    m_accessGranted = true;
    // Sent last, so that listeners already find the modes and m_accessGranted set.
    PQEventDispatch::GenerateEvent(EventNames::LegalAccessGranted);
}

void ZephrunLegalPlugin::OnAccessRevoked(bool dueToOptOut) {
    if (!dueToOptOut) return;
    // Forgetting the dialog makes ShowConsentPage open a new page with the opt-out identifier
    // instead of changing the one that is still visible.
    m_playerConsentDialog = nullptr;
    m_dialogPageIdentifier = DialogPageIdentifier::player_consent_optout;
    // This has to be cleared before access is requested again, or OnAccessGranted would ignore the
    // new grant.
    m_accessGranted = false;
    m_requestAccessData.m_initialBoot = false;
    RequestLegalModuleAccess();
    PQEventDispatch::GenerateEvent(EventNames::LegalAccessRevoked);
}

// --- Questions ---

void ZephrunLegalPlugin::ShowConsentPage(int32_t state) {
    // A visible dialog is switched to the question directly. A page that has yet to open is not
    // passed the state, so it is kept here.
    m_consentQuestion = state;
    if (m_playerConsentDialog && !m_playerConsentDialog->IsHidden())
        return m_playerConsentDialog->SetState(static_cast<PlayerConsentDialog::State>(state));
    DialogSystem::Instance()->ShowPage(m_dialogPageIdentifier, {}, [self = Ref(this)](GuiPage& page) {
        self->m_playerConsentDialog = page.Get<PlayerConsentDialog>();
    });
}

void ZephrunLegalPlugin::RequestPlayerAge(std::function<void(int32_t age)> callback) {
    // Stored before the page opens, so that the callback is in place whenever Event_PlayersAgeSet
    // arrives.
    m_requestPlayerAgeCallback_LegalCallback = std::move(callback);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::age_gate, Value::Of(false));
}

void ZephrunLegalPlugin::RequestConsent(bool underAge, std::function<void()> callback) {
    m_requestPlayerConsentCallback_LegalCallback = std::move(callback);
    PlayerConsentDialog::SetUseUnderAgeText(underAge);
    ShowConsentPage(static_cast<int32_t>(PlayerConsentDialog::State::PrivacyTerms));
}

void ZephrunLegalPlugin::RequestConsent(bool, std::function<void()>, std::function<void()>) {
    // Neither callback is kept or called. RequestLegalModuleAccess accordingly asks for a flow
    // without rejection.
    PQOutput::LogError("Game does not support the rejection of consent flow");
}

void ZephrunLegalPlugin::RequestAdImprovementConsent(std::function<void()> accept,
                                                     std::function<void()> reject) {
    m_AdImprovementConsentCallbackAccept = std::move(accept);
    m_AdImprovementConsentCallbackReject = std::move(reject);
    ShowConsentPage(static_cast<int32_t>(PlayerConsentDialog::State::ImproveExperience));
}

void ZephrunLegalPlugin::RequestAdImprovementConfirmation(std::function<void()> accept,
                                                          std::function<void()> cancel) {
    m_AdImprovementConfirmationCallbackAccept = std::move(accept);
    m_AdImprovementConfirmationCallbackCancel = std::move(cancel);
    ShowConsentPage(static_cast<int32_t>(PlayerConsentDialog::State::Confirmation));
}

void ZephrunLegalPlugin::RequestAdType(std::function<void(AdType)> accept, std::function<void()> cancel) {
    m_AdTypeCallbackAccept = std::move(accept);
    m_AdTypeCallbackCancel = std::move(cancel);
    ShowConsentPage(static_cast<int32_t>(PlayerConsentDialog::State::AdStackSelection));
}

std::string ZephrunLegalPlugin::GetLegalDocumentsFileURL() const {
    // The address is a language text, so the module asks for it at each document download instead
    // of keeping it.
    return PQLanguage::GetText(LanguageStringIdentifier::LEGAL_DOCUMENTS_FILE_URL);
}

// --- Answers ---

void ZephrunLegalPlugin::AgeChanged(int32_t newAge) {
    if (m_legalModule) m_legalModule->ChangeAge(newAge);
}

void ZephrunLegalPlugin::Event_PlayersAgeSet(PlayerStateWriter&) {
    const int32_t age = PlayerState::Instance()->PlayersAge;
    // A recorded age turns the event into a change, otherwise it answers the open age question.
    // With 12 recorded and 15 entered, the module gets ChangeAge(15); with 0 recorded, the waiting
    // callback gets 15.
    if (m_requestAccessData.m_playerAge != 0) return AgeChanged(age);
    // Without an open question nothing is passed on here. The next RequestLegalModuleAccess takes
    // the age from the profile.
    if (!m_requestPlayerAgeCallback_LegalCallback) return;
    m_userAge = age;
    std::exchange(m_requestPlayerAgeCallback_LegalCallback, {})(age);
}

void ZephrunLegalPlugin::Event_LegalConsentGiven() {
    if (const auto callback = std::exchange(m_requestPlayerConsentCallback_LegalCallback, {})) callback();
}

// Each pair of handlers below names the chosen callback first and its counterpart second. The
// counterpart is dropped, so a question gets one answer even if both events arrive.
void ZephrunLegalPlugin::Event_LegalAdImprovementConsentAccepted() {
    AnswerWith(m_AdImprovementConsentCallbackAccept, m_AdImprovementConsentCallbackReject);
}
void ZephrunLegalPlugin::Event_LegalAdImprovementConsentRejected() {
    AnswerWith(m_AdImprovementConsentCallbackReject, m_AdImprovementConsentCallbackAccept);
}
void ZephrunLegalPlugin::Event_LegalAdConfirmationAccepted() {
    AnswerWith(m_AdImprovementConfirmationCallbackAccept, m_AdImprovementConfirmationCallbackCancel);
}
void ZephrunLegalPlugin::Event_LegalAdConfirmationCancelled() {
    AnswerWith(m_AdImprovementConfirmationCallbackCancel, m_AdImprovementConfirmationCallbackAccept);
}
void ZephrunLegalPlugin::Event_LegalAdTypeAccepted(AdType type) {
    AnswerWith(m_AdTypeCallbackAccept, m_AdTypeCallbackCancel, type);
}
void ZephrunLegalPlugin::Event_LegalAdTypeCancelled() {
    AnswerWith(m_AdTypeCallbackCancel, m_AdTypeCallbackAccept);
}

// --- Web pages ---

void ZephrunLegalPlugin::OpenWebView(const std::string& url) {
    // RetrieveLegalDocumentURL reports a failed download with an empty address, which ends here.
    if (url.empty()) return PQOutput::LogError("Invalid URL, webview will not open");
    Corvane::PQWebView* const view = Corvane::PQWebView::Instance();
    if (!view) return;
    // The header fields and the appearance are set before the page is opened, so that they apply
    // to its first request.
    view->PrepareWebViewHeaderField("device-type", Device::Model());
    view->PrepareWebViewHeaderField("content-language", PQLanguageState::GetCurrentCountry());
    view->PrepareWebViewHeaderField("http-referer", "zrkv://client");
    view->ConfigureTitleBar(
        {.Bar = {0.9f, 0.9f, 0.9f}, .Title = {0, 0, 0}, .Text = {}, .IsCloseButtonLeft = true});
    view->ConfigureWebView({1, 1, 1}, /*showSystemNavigation*/ true);
    view->OpenWebView(url, /*showTitleBar*/ true, "zrkv://exit", /*allowExternalLinks*/ false, {});
}

} // namespace Zephrun
