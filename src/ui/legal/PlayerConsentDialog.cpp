/*
 * Leads the player through the consent questions, one page per State, with m_stateRoots indexed by
 * that value. Show picks the first page from the plugin's ConsentQuestion, and SetState changes
 * pages, at once or with a slide. The answer buttons do not close the dialog or change the page
 * themselves; they send events, and LegalAccessGranted finally closes it. The ad choice lives in
 * m_adConsentUseRestricted, which the toggles write and which the plugin's restricted mode can set
 * once it is known.
 */
#include "ui/legal/PlayerConsentDialog.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/interface/Toggle.h"
#include "publisher/legal/LegalModule.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::PlayerConsentDialog::State, PrivacyTerms, ImproveExperience, AdStackSelection,
              Confirmation)

namespace Zephrun {

DESCRIBE_RECORD(PlayerConsentDialog::StateRoot, RootTransform, TitleText, BodyText, LocalisationBaseID,
                BodyLocPlatfoprmSpecific)
DESCRIBE(PlayerConsentDialog, DialogPage, Event_LegalAccessGranted, Action_Privacy, Action_TermsOfService,
         Action_ConsentToPrivacyTerms, Action_ImproveExperienceYes, Action_ImproveExperienceNo,
         Action_AdSelectionGeneric, Action_AdSelectionInterest, Action_AdSelectionSubmit,
         Action_AdSelectionCancelled, Action_ConfirmSubmit, Action_ConfirmCancelled, m_stateRoots,
         m_noConnectionHint, m_GenericAdsToggle, m_InterestBasedAdsToggle, m_animatePages,
         m_pageAnimationCurve, m_pageAnimationDuration, m_offscreenPageOffset, m_restartWarningRequired,
         m_adConsentUseRestricted)

namespace {

using Corvane::LegalModule;

// Kept in Engine::State, so the static setter and getter work without a dialog.
struct UnderAgeText {
    bool IsUsed = false;
};

// The plugin and its module must exist before this is called.
LegalModule& Legal() { return *ZephrunLegalPlugin::Instance()->LegalModuleInstance(); }

std::string_view AgeSuffix() {
    switch (Legal().GetAgeType()) {
    case LegalModule::AgeType::Over:
        return "_OVERAGE";
    case LegalModule::AgeType::Mid:
        return "_MIDAGE";
    case LegalModule::AgeType::Under:
        return "_UNDERAGE";
    }
    // Any other age type adds nothing to the text's name.
    return {};
}

std::string_view ConsentSuffix() {
    const std::string& type = Legal().GetCountryConsentType();
    if (type == "consent") return "_GDPR";
    // Both types share one set of texts.
    if (type == "ccpa" || type == "coppa") return "_COPPA";
    if (type == "none") return "_ROW";
    PQOutput::LogError("Country Consent Type is unhandled: " + type);
    // An unknown type is logged, and the names are then built without a consent part.
    return {};
}

void PlaceAt(Rectangle& rectangle, float pageWidths) {
    // The anchors are fractions of the parent: 0 fills it, 1 puts the page directly to its right,
    // and -1 directly to its left.
    rectangle.SetAnchors({pageWidths, 0}, {pageWidths + 1, 1});
}

} // namespace

void PlayerConsentDialog::SetUseUnderAgeText(bool isUnderAge) {
    Engine::State<UnderAgeText>().IsUsed = isUnderAge;
}
bool PlayerConsentDialog::UseUnderAgeText() { return Engine::State<UnderAgeText>().IsUsed; }

// --- Showing ---

void PlayerConsentDialog::Show(const Value& parameters) {
    PQEventDispatch::RegisterInterest(EventNames::LegalAccessGranted, this,
                                      PQEventDispatch::Priority::Highest);
    DialogPage::Show(parameters);
    // All pages are switched off first, because ShowAtOnce switches off just the one in
    // m_currentState.
    for (const StateRoot& root : m_stateRoots) root.RootTransform->Owner().SetActive(false);
    ShowAdType();
    SetState(static_cast<State>(ZephrunLegalPlugin::Instance()->ConsentQuestion()));
    if (m_noConnectionHint) m_noConnectionHint->SetActive(false);
    m_wait.Stop();
    m_wait = StartRoutine(WaitForAdsMode());
}

void PlayerConsentDialog::ShowAdType() {
    const bool isGeneric = m_adConsentUseRestricted; // a toggle that changes writes the field
    if (m_GenericAdsToggle) m_GenericAdsToggle->SetIsOn(isGeneric);
    if (m_InterestBasedAdsToggle) m_InterestBasedAdsToggle->SetIsOn(!isGeneric);
}

void PlayerConsentDialog::Hide() {
    // The routine must not go on to change the toggles of a hidden dialog.
    m_wait.Stop();
    PQEventDispatch::UnregisterInterest(EventNames::LegalAccessGranted, this);
    DialogPage::Hide();
}

void PlayerConsentDialog::Event_LegalAccessGranted() { DialogSystem::Instance()->CloseCurrentPage(); }

Routine PlayerConsentDialog::WaitForAdsMode() {
    while (!ZephrunLegalPlugin::Instance()->RestrictedAdsModeInitialised()) co_await NextFrame();
    // If the mode is not restricted, the choice and the toggles stay as they are.
    if (!ZephrunLegalPlugin::Instance()->RestrictedAdsMode()) co_return;
    m_adConsentUseRestricted = true;
    ShowAdType();
}

void PlayerConsentDialog::SetState(State state) {
    const auto index = static_cast<int32_t>(state);
    if (!m_animatePages) return ShowAtOnce(m_stateRoots.at(index));
    // The first page has nothing to slide away from, so it appears at once and starts the history.
    if (m_stateList.empty()) {
        m_stateList.push_back(state);
        return ShowAtOnce(m_stateRoots.at(index));
    }
    if (m_slide.IsRunning()) { // its page must not stay halfway
        m_slide.Stop();
        // The last entry is the target of the stopped slide, since the history is updated before a
        // slide starts. The stopped routine no longer makes the buttons react again; the slide
        // started below does so at its end.
        ShowAtOnce(m_stateRoots.at(static_cast<int32_t>(m_stateList.back())));
    }
    // Asking for the last page but one means going back. With PrivacyTerms, AdStackSelection in
    // the list, PrivacyTerms removes the last entry and slides backwards, while Confirmation is
    // appended and slides forwards.
    const bool isBack = m_stateList.size() > 1 && m_stateList[m_stateList.size() - 2] == state;
    if (isBack)
        m_stateList.pop_back();
    else
        m_stateList.push_back(state);
    m_slide.Stop();
    m_slide = StartRoutine(Slide(index, !isBack));
}

void PlayerConsentDialog::ShowAtOnce(StateRoot& root) {
    // The index comes from the address, so `root` must be an element of m_stateRoots and not a
    // copy.
    const auto index = static_cast<int32_t>(&root - m_stateRoots.data());
    PlaceAt(*root.RootTransform, 0);
    // A negative index means that there is no earlier page. The same page may be shown again, and
    // must then stay active.
    if (m_currentState >= 0 && m_currentState != index)
        m_stateRoots[m_currentState].RootTransform->Owner().SetActive(false);
    m_currentState = index;
    root.RootTransform->Owner().SetActive(true);
    SetTexts(root);
}

// The buttons do not react during the slide.
Routine PlayerConsentDialog::Slide(int32_t state, bool isForwards) {
    StateRoot& next = m_stateRoots.at(state);
    next.RootTransform->Owner().SetActive(true);
    SetTexts(next);
    SetInteractable(false);
    // With an offset of 1 and a curve from 0 to 1, going forwards moves the old page from 0 to -1
    // and the new one from 1 to 0. Going back mirrors this.
    const float direction = isForwards ? -m_offscreenPageOffset : m_offscreenPageOffset;
    // A duration of 0 skips the loop, and with it the division by the duration.
    for (float timer = m_pageAnimationDuration; timer > 0; timer -= Time::Delta()) {
        const float shift = m_pageAnimationCurve.At(1 - timer / m_pageAnimationDuration) * direction;
        if (m_currentState >= 0) PlaceAt(*m_stateRoots[m_currentState].RootTransform, shift);
        PlaceAt(*next.RootTransform, shift - direction);
        co_await NextFrame();
    }
    // The last step may end short of the target, so the page is placed exactly here. This also
    // switches off the old page, which had to remain visible until now.
    ShowAtOnce(next);
    SetInteractable(true);
}

void PlayerConsentDialog::SetTexts(const StateRoot& root) {
    const std::string consent(ConsentSuffix());
    // For the base "X", mid age and "consent", the body is "X_BODY_MIDAGE_GDPR", plus "_GP" if it
    // is platform specific. The title has no age part: "X_TITLE_GDPR".
    std::string body = root.LocalisationBaseID + "_BODY" + std::string(AgeSuffix()) + consent;
    if (root.BodyLocPlatfoprmSpecific) body += "_GP";
    if (root.TitleText)
        root.TitleText->text = PQLanguage::GetTextByName(root.LocalisationBaseID + "_TITLE" + consent);
    if (root.BodyText) root.BodyText->text = PQLanguage::GetTextByName(body);
}

// --- The legal documents ---

void PlayerConsentDialog::Action_Privacy() {
    OpenDocument(static_cast<int32_t>(LegalModule::LegalDocumentType::PrivacyPolicy));
}
void PlayerConsentDialog::Action_TermsOfService() {
    OpenDocument(static_cast<int32_t>(LegalModule::LegalDocumentType::TermsOfUse));
}

void PlayerConsentDialog::OpenDocument(int32_t type) {
    // Further presses are ignored until the answer arrives. The callback clears the flag on
    // failure too, or no document could be requested again.
    if (std::exchange(m_waitingForURLs, true)) return;
    const auto open = [self = Ref(this)](bool isOk, const std::string& url) {
        // The dialog may be gone by the time the answer arrives.
        if (!self) return;
        self->m_waitingForURLs = false;
        if (isOk)
            ZephrunLegalPlugin::OpenWebView(url);
        else if (self->m_noConnectionHint)
            self->m_noConnectionHint->SetActive(true);
    };
    Legal().RetrieveLegalDocumentURL(static_cast<LegalModule::LegalDocumentType>(type), open);
}

// --- The answers ---

void PlayerConsentDialog::Action_ConsentToPrivacyTerms() {
    PQEventDispatch::GenerateEvent(EventNames::LegalConsentGiven);
}

void PlayerConsentDialog::Action_ImproveExperienceYes() {
    // The mode is read before the event goes out, as a listener may change it.
    if (m_restartWarningRequired && ZephrunLegalPlugin::Instance()->RestrictedAdsMode()) WarnAboutRestart();
    PQEventDispatch::GenerateEvent(EventNames::LegalAdImprovementConsentAccepted);
}

void PlayerConsentDialog::Action_ImproveExperienceNo() {
    PQEventDispatch::GenerateEvent(EventNames::LegalAdImprovementConsentRejected);
}

void PlayerConsentDialog::Action_AdSelectionGeneric(bool selected) {
    // A toggle that goes off is ignored, so the result does not depend on which of the two reports
    // first.
    if (selected) m_adConsentUseRestricted = true;
}
void PlayerConsentDialog::Action_AdSelectionInterest(bool selected) {
    if (selected) m_adConsentUseRestricted = false;
}

void PlayerConsentDialog::Action_AdSelectionSubmit() {
    if (m_restartWarningRequired &&
        m_adConsentUseRestricted != ZephrunLegalPlugin::Instance()->RestrictedAdsMode())
        WarnAboutRestart();
    PQEventDispatch::GenerateEvent(EventNames::LegalAdTypeAccepted,
                                   m_adConsentUseRestricted ? AdType::Generic : AdType::Behavioural);
}

void PlayerConsentDialog::Action_AdSelectionCancelled() {
    PQEventDispatch::GenerateEvent(EventNames::LegalAdTypeCancelled);
}
void PlayerConsentDialog::Action_ConfirmSubmit() {
    PQEventDispatch::GenerateEvent(EventNames::LegalAdConfirmationAccepted);
}
void PlayerConsentDialog::Action_ConfirmCancelled() {
    PQEventDispatch::GenerateEvent(EventNames::LegalAdConfirmationCancelled);
}

void PlayerConsentDialog::WarnAboutRestart() const {
    // An open message page, whatever it says, suppresses the warning, so repeated answers do not
    // pile up messages.
    if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::general_information)) return;
    DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::DIALOG_AD_PREFERENCES_CHANGED_TITLE,
                                                LanguageStringIdentifier::DIALOG_AD_PREFERENCES_CHANGED_BODY,
                                                /*enqueue*/ true);
}

} // namespace Zephrun
