#include "ui/dialogs/TurboChargerDialog.h"

#include "analytics/Telemetry.h"
#include "content/abilities/TurboCharger.h"
#include "presentation/tutorial/FTUEManager.h"

namespace Zephrun {

DESCRIBE(TurboChargerDialog, DialogPage, TriggerTurboChargeAd, m_onNoBoosterActive, m_onBoosterActive)

void TurboChargerDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    (TurboCharger::HasTurboChargeAdditionalMultiplier() ? m_onBoosterActive : m_onNoBoosterActive).Raise();
    FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_TurboCharger, true);
}

void TurboChargerDialog::TriggerTurboChargeAd() {
    TurboCharger::WatchAdForTurboCharge();
    ++m_videosWatched;
}

void TurboChargerDialog::Close() {
    DialogPage::Close();
    Telemetry::TurboChargerClosed(m_videosWatched);
}

} // namespace Zephrun
