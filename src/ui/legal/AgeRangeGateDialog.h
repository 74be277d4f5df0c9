#pragma once

#include "ui/pages/DialogPage.h"

namespace platform {
class ToggleGroup;
}

namespace Zephrun {

// Asks for the player's age range. The toggles are in the object that the page lists as "Buttons".
class AgeRangeGateDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    // `rangeType` is an index of AgeLimitManager::GetAgeRange.
    void OnRangeButtonPressed(int32_t rangeType);
    void OnConfirmPressed();
    void ResetDialog();
    void ResetAgeRange();
    bool ConfirmButtonEnabled() const { return m_ageRangeMin >= 0; }

protected:
    void OnCreate() override;

private:
    Ref<ToggleGroup> m_ButtonsToggleGroup;
    int32_t m_ageRangeMin = -1;
    int32_t m_ageRangeMax = -1;
    int32_t m_currentRangeSelected = -1;
};

} // namespace Zephrun
