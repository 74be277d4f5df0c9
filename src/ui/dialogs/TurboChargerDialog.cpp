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
    constexpr auto phase = FTUEManager::Phase::FTUE_TurboCharger;
    m_isIntroduction = FTUEManager::IsPhaseActive(phase);
    // Each completion is reported and recorded, so there must only be one.
    if (!FTUEManager::IsPhaseComplete(phase)) FTUEManager::CompletePhase(phase, true);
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
