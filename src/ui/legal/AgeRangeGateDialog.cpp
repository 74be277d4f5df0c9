/*
 * Turns the chosen toggle into a pair of age limits and stores them on confirmation.
 * AgeLimitManager supplies the limits for an index, and the minimum doubles as the sign that a
 * choice exists, which enables the confirm button. Show resets the choice first, so the dialog
 * opens without an earlier answer.
 */
#include "ui/legal/AgeRangeGateDialog.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/interface/Toggle.h"
#include "platform/interface/ToggleGroup.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/legal/AgeLimitManager.h"

namespace Zephrun {

DESCRIBE(AgeRangeGateDialog, DialogPage, OnRangeButtonPressed, OnConfirmPressed, ResetDialog, ResetAgeRange,
         ConfirmButtonEnabled)

void AgeRangeGateDialog::OnCreate() {
    DialogPage::OnCreate();
    // Without "Buttons" the group stays null, which the other methods check for.
    if (const Object* const buttons = GetNamedReference("Buttons"))
        m_ButtonsToggleGroup = buttons->Get<ToggleGroup>();
}

void AgeRangeGateDialog::Show(const Value& parameters) {
    ResetDialog();
    DialogPage::Show(parameters);
}

void AgeRangeGateDialog::ResetDialog() {
    ResetAgeRange();
    if (m_ButtonsToggleGroup) m_ButtonsToggleGroup->SwitchAllOff();
    m_currentRangeSelected = -1;
}

// -1 stands for no range. A range that starts at 0 still counts as chosen.
void AgeRangeGateDialog::ResetAgeRange() { m_ageRangeMin = m_ageRangeMax = -1; }

// Also called for the toggle that another one switches off, after the new one was chosen.
void AgeRangeGateDialog::OnRangeButtonPressed(int32_t rangeType) {
    if (rangeType == m_currentRangeSelected) return;
    if (m_ButtonsToggleGroup && !m_ButtonsToggleGroup->IsAnyOn()) return ResetAgeRange();
    if (AgeLimitManager::GetAgeRange(rangeType, m_ageRangeMin, m_ageRangeMax)) {
        m_currentRangeSelected = rangeType;
        return;
    }
    // An unknown index drops the earlier choice too, so it cannot be confirmed by mistake.
    ResetDialog();
    PQOutput::LogError(Format("Range type {0} doesn't exist in our ranges!", rangeType));
}

void AgeRangeGateDialog::OnConfirmPressed() {
    // Otherwise -1 could be stored as the player's limits.
    if (!ConfirmButtonEnabled()) return;
    Close();
    PlayerStateWriter writer("setting players age range");
    writer.PlayerState.SetPlayersAgeRange(m_ageRangeMin, m_ageRangeMax);
    // The event hands the open writer to its listeners, so Dispose comes last.
    PQEventDispatch::GenerateEvent(EventNames::PlayersAgeRangeSet, writer);
    writer.Dispose();
}

} // namespace Zephrun
