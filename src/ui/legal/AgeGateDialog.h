#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// Asks for the player's age on a keypad.
class AgeGateDialog : public DialogPage {
    REFLECTED
public:
    // The parameter is true if the player opened the dialog in the settings.
    void Show(const Value& parameters) override;

    // --- The buttons ---
    void OnNumericalButtonPressed(const std::string& digit);
    void OnClearButtonPressed();
    void OnConfirmPressed();

    // --- For bindings ---
    const std::string& AgeEntryDisplay() const { return m_entry; }
    bool AgeEntryValid() const { return !m_entry.empty(); }
    bool NumericButtonsEnabled() const;
    bool ConfirmButtonEnabled() const { return AgeEntryValid(); }
    bool ClearButtonEnables() const { return AgeEntryValid(); }
    bool OpenedFromSettings() const { return m_fromOptionsMenu; }

private:
    static void StoreAge(int32_t age);

    std::string m_entry;
    bool m_fromOptionsMenu = false;
};

} // namespace Zephrun
