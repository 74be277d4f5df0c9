#include "ui/dialogs/TurboChargerDialog.h"

#include "analytics/Telemetry.h"
#include "content/abilities/TurboCharger.h"
#include "presentation/tutorial/FTUEManager.h"
#include "server/ServerDispatch.h"

namespace Zephrun {

DESCRIBE(TurboChargerDialog, DialogPage, TriggerTurboChargeAd, Offer, PointsAtAdvert, PointsAtClose,
         m_onNoBoosterActive, m_onBoosterActive)

void TurboChargerDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    (TurboCharger::HasTurboChargeAdditionalMultiplier() ? m_onBoosterActive : m_onNoBoosterActive).Raise();
    m_isIntroduction = FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_TurboCharger);
    FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_TurboCharger, true);
}

bool TurboChargerDialog::PointsAtAdvert() const {
    return m_isIntroduction && m_videosWatched == 0 && TurboCharger::IsTurboChargeAdReadyForThisUser();
}

void TurboChargerDialog::TriggerTurboChargeAd() {
    TurboCharger::WatchAdForTurboCharge();
    ++m_videosWatched;
}

std::string TurboChargerDialog::Offer() const {
    const TurboCharger* const charger = TurboCharger::Instance();
    if (charger && charger->IsCurrentTurboChargeAdditionalMultiplierAtMaximum()) return "best";
    if (TurboCharger::IsTurboChargeAdReadyForThisUser()) return "ready";
    return ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet ? "offline"
                                                                                               : "waiting";
}

void TurboChargerDialog::Close() {
    DialogPage::Close();
    Telemetry::TurboChargerClosed(m_videosWatched);
}

} // namespace Zephrun
