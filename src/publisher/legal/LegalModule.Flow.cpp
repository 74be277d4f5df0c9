/*
 * Leads the player through the legal questions, as a state machine that runs in a routine.
 * RequestAccess stores the earlier answers and starts the flow, which goes from age to consent,
 * then through the advert steps if the application uses behavioural adverts, and ends by granting
 * access. Each step picks the next state itself, and a question holds the flow through m_isWaiting
 * until the plugin calls back. ChangeAge, OptOut and OptOutAds clear stored answers and report the
 * access as revoked; they don't start the flow again.
 */
#include "publisher/legal/LegalModule.h"
#include "core/device/PQVessaCore.h"
#include "core/log/PQOutput.h"
#include "core/routines/CoroutineUtils.h"
#include "platform/Errors.h"
#include "platform/text/Unicode.h"

namespace Corvane {

using Zephrun::CoroutineUtils;
using Zephrun::PQOutput;
using Zephrun::PQVessaCore;

namespace {

constexpr int32_t assumedAge = 18; // of a player who has not entered an age

} // namespace

// --- Requests ---

void LegalModule::RequestAccess(RequestAccessData data, const std::string& isoCountryCode,
                                bool rejectionAllowed, bool sendAgeDataToServer, bool requireReconsent) {
    // The country must be set before the call below, which compares it with the country of the
    // last consent. An empty code keeps the present country.
    if (!isoCountryCode.empty()) {
        m_settings.m_isoCountryCode = isoCountryCode;
        m_currentCountry = FindCountry(isoCountryCode);
    }
    RequestAccess(std::move(data), rejectionAllowed, sendAgeDataToServer, requireReconsent);
}

void LegalModule::RequestAccess(RequestAccessData data, bool rejectionAllowed, bool sendAgeDataToServer,
                                bool requireReconsent) {
    RequirePlugin("RequestAccess");
    // Older records have no country and no version.
    if (data.m_lastConsentedLegalVersion != 0 &&
        (data.m_lastConsentedCountryCode.empty() || data.m_lastConsentedAppVersion.empty())) {
        // Taking the present country makes the comparison below find no difference, so an older
        // record alone does not force a new consent.
        data.m_lastConsentedCountryCode = m_settings.m_isoCountryCode;
        data.m_lastConsentedAppVersion = m_settings.m_appVersion;
    }
    const bool isOtherCountry =
        ToLower(data.m_lastConsentedCountryCode) != ToLower(m_settings.m_isoCountryCode);
    // The flag is only ever raised here. LegalFlow clears it, so a demand survives if this flow is
    // replaced before it gets that far.
    if (requireReconsent || (m_settings.m_appUsesBehaviouralAds && isOtherCountry)) m_requireReconsent = true;
    m_requestAccessData = std::move(data);
    m_rejectionAllowed = rejectionAllowed;
    m_sendAgeDataToServer = sendAgeDataToServer;
    m_trackingAuthorisationStatus =
        static_cast<TrackingAuthorisationStatus>(PQVessaCore::RequestTrackingAuthorisationStatus());
    m_legalFlowState = LegalFlowState::None;
    // The old flow must end first, because both would drive the same state and the same
    // m_isWaiting.
    m_flow.Stop();
    m_flow = CoroutineUtils::RunCoroutine(LegalFlow());
}

void LegalModule::ChangeAge(int32_t age) {
    RequirePlugin("RequestAccess");
    // Nothing happens before the first RequestAccess, since there is no record to change.
    if (!m_requestAccessData || age == m_requestAccessData->m_playerAge) return;
    m_requestAccessData->m_playerAge = age;
    const bool mustAskAgain = CountryRequiresConsent() || CountryRequiresAgeGate();
    if (mustAskAgain) {
        ResetConsentAccessData();
        ResetAdsAccessData();
    }
    // The cleared record is stored before the plugin hears of the revoked access, so a reaction to
    // that call finds the new state.
    Store();
    if (mustAskAgain) m_plugin->OnAccessRevoked(false);
}

void LegalModule::OptOut() {
    RequirePlugin("OptOut");
    if (!CanShowOptOutButton()) return;
    ResetConsentAccessData();
    ResetAdsAccessData();
    Store();
    m_plugin->OnAccessRevoked(true);
}

void LegalModule::OptOutAds() {
    RequirePlugin("OptOutAds");
    if (!CanShowOptOutAdsButton()) return;
    m_legalFlowState = LegalFlowState::None;
    ResetAdsAccessData();
    // Replaces what the reset has left. The type from before stays in m_previousAdType, to be
    // compared with the player's next choice.
    m_requestAccessData->m_adType = AdType::Generic;
    Store();
    m_plugin->OnAccessRevoked(true);
}

void LegalModule::ResetConsentAccessData() {
    RequestAccessData& data = *m_requestAccessData;
    data.m_lastConsentedAge = 0;
    data.m_lastConsentedTargetAge = 0;
    data.m_lastConsentedLegalVersion = 0;
    data.m_lastConsentedCountryVersion = 0;
    data.m_lastConsentedCountryCode.clear();
    data.m_lastConsentedAppVersion.clear();
}

// A refusal of personalised adverts stays: the player must not get them back without a question, and the game
// may be killed before the flow runs again. What a child got by age ends with that age.
void LegalModule::ResetAdsAccessData() {
    RequestAccessData& data = *m_requestAccessData;
    m_previousAdType = data.m_adType;
    // For example, an age of 12 recorded with a target of 16 marks a child, so Generic becomes
    // None. With 0 and 0 nothing was recorded by age, and Generic stays.
    const bool isForChild = data.m_lastConsentedAdAge < data.m_lastConsentedTargetAdAge;
    if (data.m_adType != AdType::Generic || isForChild) data.m_adType = AdType::None;
    data.m_lastConsentedAdAge = 0;
    data.m_lastConsentedTargetAdAge = 0;
}

// --- The flow ---

// Starts in the next frame, so that the game hears of a revoked access before it is granted again.
Routine LegalModule::LegalFlow() {
    co_await NextFrame();
    while (m_state == UpdateState::CheckingForUpdates) co_await NextFrame();
    SetupCountryData();
    // Clearing the flag while reading it makes one demand reset the answers once, not again in the
    // next flow.
    if (std::exchange(m_requireReconsent, false)) {
        ResetConsentAccessData();
        ResetAdsAccessData();
        Store();
    }
    // A step that left the state unchanged would run again at once, so each one must set the next
    // state.
    while (m_legalFlowState != LegalFlowState::Complete) {
        switch (m_legalFlowState) {
        case LegalFlowState::None:
            m_legalFlowState = LegalFlowState::AgeGate;
            break;
        case LegalFlowState::AgeGate: {
            Routine step = CheckForPlayerAge();
            co_await step;
            break;
        }
        case LegalFlowState::Consent: {
            Routine step = CheckForConsent();
            co_await step;
            break;
        }
        case LegalFlowState::AdImprovement:
            CheckForAdImprovementConsent();
            break;
        case LegalFlowState::AdImprovementConfirmation: {
            Routine step = CheckForAdImprovementConfirmation();
            co_await step;
            break;
        }
        case LegalFlowState::AdTypeSelection: {
            Routine step = CheckForAdType();
            co_await step;
            break;
        }
        case LegalFlowState::TrackingAuthorisation: {
            Routine step = CheckForTrackingRequestConformation();
            co_await step;
            break;
        }
        case LegalFlowState::GrantAccess:
            // Set before the call, so that a new request made by the plugin from within it does
            // not have its state overwritten.
            m_legalFlowState = LegalFlowState::Complete;
            m_plugin->OnAccessGranted(m_useRestrictedAds);
            break;
        case LegalFlowState::Complete:
            break;
        // AdPlugin sets this state when the plugin has no support for adverts.
        case LegalFlowState::Error:
            throw Error("Legal flow errored.");
        }
    }
}

void LegalModule::SetupCountryData() {
    // "consent" brings the advert question to players above the middle group. "ccpa" brings it to
    // the middle group too, but spares the older players during the first start.
    m_improveExperienceOverAge = HasType("consent") || HasType("ccpa");
    m_improveExperienceMidAge = HasType("ccpa");
    m_improveExperienceExcludedFromBootFlowOverage = HasType("ccpa");
}

// An age from the settings page must not be replaced, or a child would count as an adult.
Routine LegalModule::CheckForPlayerAge() {
    if (m_requestAccessData->m_playerAge == 0) m_requestAccessData->m_playerAge = assumedAge;
    if (CountryRequiresAgeGate() && m_requestAccessData->m_playerAge <= 0) {
        // Must be set before the plugin is called. If the plugin answers at once, setting it
        // afterwards would undo the answer and the flow would wait forever.
        m_isWaiting = true;
        m_plugin->RequestPlayerAge([this](int32_t age) {
            m_requestAccessData->m_playerAge = age;
            if (m_sendAgeDataToServer) Store();
            m_isWaiting = false;
        });
        while (m_isWaiting) co_await NextFrame();
    }
    m_legalFlowState = LegalFlowState::Consent;
}

Routine LegalModule::CheckForConsent() {
    if (GetAgeType() == AgeType::Under) m_useRestrictedAds = true;
    // The next state is chosen before the question, because a refusal replaces it with Complete.
    // Chosen afterwards, it would let a refusal lead on to granted access.
    m_legalFlowState =
        m_settings.m_appUsesBehaviouralAds ? LegalFlowState::AdImprovement : LegalFlowState::GrantAccess;
    if (!CountryRequiresConsent() || ConsentIsValid(*m_requestAccessData)) co_return;
    // If the game does not allow a refusal, the consent is recorded without a question.
    if (!m_rejectionAllowed) {
        AcceptConsent();
        co_return;
    }
    m_isWaiting = true;
    const auto accept = [this] {
        AcceptConsent();
        m_isWaiting = false;
    };
    // The flow ends without OnAccessGranted. The state is final before the plugin is told, so the
    // plugin may start a new request from that call.
    const auto reject = [this] {
        m_legalFlowState = LegalFlowState::Complete;
        m_isWaiting = false;
        m_plugin->OnAccessRevoked(true);
    };
    m_plugin->RequestConsent(m_useRestrictedAds, accept, reject);
    while (m_isWaiting) co_await NextFrame();
}

void LegalModule::AcceptConsent() {
    RequestAccessData& data = *m_requestAccessData;
    data.m_lastConsentedAge = data.m_playerAge;
    // The country's age limit is copied beside the player's age, so the record keeps the limit
    // that applied then even if the country changes.
    data.m_lastConsentedTargetAge = m_currentCountry.age;
    data.m_lastConsentedLegalVersion = m_cache.m_versionData.L;
    data.m_lastConsentedCountryVersion = m_cache.m_versionData.C;
    data.m_lastConsentedCountryCode = m_currentCountry.id;
    data.m_lastConsentedAppVersion = m_settings.m_appVersion;
    Store();
}

// --- Adverts ---

IAdLegalPlugin* LegalModule::AdPlugin() {
    // An application with behavioural adverts needs a plugin that implements both interfaces.
    // Otherwise the caller returns, and LegalFlow throws in its next round.
    auto* const plugin = dynamic_cast<IAdLegalPlugin*>(m_plugin);
    if (!plugin) m_legalFlowState = LegalFlowState::Error;
    return plugin;
}

bool LegalModule::RequiresImproveExperiencePrompt() const {
    // Players under age would get the answer for older ones here, so callers must check
    // ImproveExperienceExcluded first.
    return GetAgeType() == AgeType::Mid ? m_improveExperienceMidAge : m_improveExperienceOverAge;
}

bool LegalModule::ImproveExperienceExcluded() const {
    const AgeType age = GetAgeType();
    // Players under age are never asked, and the middle group is never excluded. Older players are
    // left out only during a first start where the country's rules say so.
    return age == AgeType::Under || (age != AgeType::Mid && m_requestAccessData->m_initialBoot &&
                                     m_improveExperienceExcludedFromBootFlowOverage);
}

bool LegalModule::RequiresImproveExperienceConfirmation() const {
    // The middle group confirms here only if the device will not ask about tracking itself,
    // because it cannot or already has an answer. While the status is NotDetermined, the device's
    // own question comes later.
    return GetAgeType() == AgeType::Mid &&
           (!PQVessaCore::CanDeviceRequestTrackingAuthorisation() ||
            m_trackingAuthorisationStatus != TrackingAuthorisationStatus::NotDetermined);
}

void LegalModule::CheckForAdImprovementConsent() {
    if (!AdPlugin()) return;
    m_legalFlowState = LegalFlowState::AdTypeSelection;
    RequestAccessData& data = *m_requestAccessData;
    // No question is due here. A recorded type is kept, and a missing one becomes Generic for
    // players under age and Behavioural for the others.
    if (ImproveExperienceExcluded() || !RequiresImproveExperiencePrompt() || AdConsentIsValid(data)) {
        if (data.m_adType != AdType::None) return;
        data.m_adType = GetAgeType() == AgeType::Under ? AdType::Generic : AdType::Behavioural;
        data.m_lastConsentedAdAge = data.m_playerAge;
        data.m_lastConsentedTargetAdAge = m_currentCountry.age;
        return Store();
    }
    // After a refusal, the next step asks for the type.
    if (data.m_adType == AdType::Generic) return;
    if (RequiresImproveExperienceConfirmation()) {
        // The type is not recorded yet; that waits until the player confirms.
        m_legalFlowState = LegalFlowState::AdImprovementConfirmation;
    } else {
        data.m_adType = AdType::Behavioural;
        data.m_lastConsentedAdAge = data.m_playerAge;
        data.m_lastConsentedTargetAdAge = m_currentCountry.age;
    }
    data.m_lastConsentedCountryVersion = m_cache.m_versionData.C;
    Store();
}

Routine LegalModule::CheckForAdImprovementConfirmation() {
    IAdLegalPlugin* const plugin = AdPlugin();
    if (!plugin) co_return;
    // Set before waiting, so that cancel can send the flow back to the previous step.
    m_legalFlowState = LegalFlowState::AdTypeSelection;
    if (ImproveExperienceExcluded() || !RequiresImproveExperienceConfirmation() ||
        AdConsentIsValid(*m_requestAccessData))
        co_return;
    m_isWaiting = true;
    const auto accept = [this] {
        RequestAccessData& data = *m_requestAccessData;
        data.m_lastConsentedAdAge = data.m_playerAge;
        data.m_lastConsentedTargetAdAge = m_currentCountry.age;
        data.m_adType = AdType::Behavioural;
        Store();
        m_isWaiting = false;
    };
    const auto cancel = [this] {
        m_legalFlowState = LegalFlowState::AdImprovement;
        m_isWaiting = false;
    };
    plugin->RequestAdImprovementConfirmation(accept, cancel);
    while (m_isWaiting) co_await NextFrame();
}

Routine LegalModule::CheckForAdType() {
    IAdLegalPlugin* const plugin = AdPlugin();
    if (!plugin) co_return;
    m_legalFlowState = LegalFlowState::TrackingAuthorisation;
    if (ImproveExperienceExcluded() || !RequiresImproveExperiencePrompt() ||
        AdConsentIsValid(*m_requestAccessData)) {
        // The type may have been recorded before the player entered an age.
        m_useRestrictedAds =
            GetAgeType() == AgeType::Under || m_requestAccessData->m_adType == AdType::Generic;
        co_return;
    }
    m_isWaiting = true;
    const auto accept = [this, plugin](AdType type) {
        RequestAccessData& data = *m_requestAccessData;
        // The ages are stored with the type, and ResetAdsAccessData later tells from them whether
        // a child made the choice.
        data.m_lastConsentedAdAge = data.m_playerAge;
        data.m_lastConsentedTargetAdAge = m_currentCountry.age;
        data.m_adType = type;
        Store();
        m_useRestrictedAds = type == AdType::Generic;
        // Taking the value out makes a change count once. Behavioural before and Generic now is
        // reported; the same type again, or no earlier type, is not.
        const AdType previous = std::exchange(m_previousAdType, AdType::None);
        if (previous != AdType::None && previous != type) plugin->OnAdTypeSelectionChanged(type);
        m_isWaiting = false;
    };
    const auto cancel = [this] {
        m_legalFlowState = LegalFlowState::AdImprovement;
        m_isWaiting = false;
    };
    plugin->RequestAdType(accept, cancel);
    while (m_isWaiting) co_await NextFrame();
}

// PQVessaCore's handlers are methods of components, so this asks for the status instead.
Routine LegalModule::CheckForTrackingRequestConformation() {
    m_legalFlowState = LegalFlowState::GrantAccess;
    // With restricted adverts the device's tracking question is not shown at all.
    if (m_useRestrictedAds || !PQVessaCore::CanDeviceRequestTrackingAuthorisation()) co_return;
    if (m_trackingAuthorisationStatus == TrackingAuthorisationStatus::NotDetermined)
        PQVessaCore::RequestTrackingAuthorisation();
    // The status is read once a frame until the player has answered the device's question.
    while (m_trackingAuthorisationStatus == TrackingAuthorisationStatus::NotDetermined) {
        co_await NextFrame();
        m_trackingAuthorisationStatus =
            static_cast<TrackingAuthorisationStatus>(PQVessaCore::RequestTrackingAuthorisationStatus());
    }
    using enum TrackingAuthorisationStatus;
    // This relies on the order of the enumeration, with None first and Authorised last. An unknown
    // value is only logged, and access is still granted.
    const bool isKnown = m_trackingAuthorisationStatus >= None && m_trackingAuthorisationStatus <= Authorised;
    if (!isKnown) {
        PQOutput::LogError(Format("Legal Module - Unsupported tracking status: {0}",
                                  static_cast<int32_t>(m_trackingAuthorisationStatus)));
    }
}

} // namespace Corvane
