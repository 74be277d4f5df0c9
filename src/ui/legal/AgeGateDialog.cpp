/*
 * Collects an age digit by digit as text in m_entry, from which the button states are derived.
 * Confirming parses the text, closes the dialog, and stores the age through a PlayerStateWriter
 * that the event carries along.
 */
#include "ui/legal/AgeGateDialog.h"

#include "core/events/PQEventDispatch.h"
#include "platform/text/Parse.h"
#include "profile/PlayerStateWriter.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"

namespace Zephrun {

DESCRIBE(AgeGateDialog, DialogPage, OnNumericalButtonPressed, OnClearButtonPressed, OnConfirmPressed,
         AgeEntryDisplay, AgeEntryValid, NumericButtonsEnabled, ConfirmButtonEnabled, ClearButtonEnables,
         OpenedFromSettings)

namespace {

constexpr std::size_t maxDigits = 2;

} // namespace

void AgeGateDialog::Show(const Value& parameters) {
    // Null if the parameter is not a bool, which counts as not coming from the settings.
    const bool* const fromOptions = parameters.As<bool>();
    m_fromOptionsMenu = fromOptions && *fromOptions;
    OnClearButtonPressed();
    DialogPage::Show(parameters);
}

bool AgeGateDialog::NumericButtonsEnabled() const { return m_entry.size() < maxDigits; }

void AgeGateDialog::OnNumericalButtonPressed(const std::string& digit) {
    // A leading zero is ignored, so single digits can build 1 to 99: "0", "7", "0" gives 70.
    if (NumericButtonsEnabled() && !(digit == "0" && m_entry.empty())) m_entry += digit;
}

void AgeGateDialog::OnClearButtonPressed() { m_entry.clear(); }

void AgeGateDialog::OnConfirmPressed() {
    const std::optional<int32_t> age = ParseNumber<int32_t>(m_entry);
    // Without a number the dialog stays open and nothing is stored.
    if (!age) return;
    Close();
    StoreAge(*age);
    if (m_fromOptionsMenu)
        DialogGeneralInformationHelper::ShowMessage({}, LanguageStringIdentifier::LABEL_AGE_CHANGE_RESTART,
                                                    /*enqueue*/ true);
}

void AgeGateDialog::StoreAge(int32_t age) {
    PlayerStateWriter writer("setting players age");
    writer.PlayerState.SetPlayersAge(age);
    // Listeners receive the same writer, so the event has to go out before Dispose.
    PQEventDispatch::GenerateEvent(EventNames::PlayersAgeSet, writer);
    writer.Dispose();
}

} // namespace Zephrun
