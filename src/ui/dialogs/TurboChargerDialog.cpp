/*
 * Runs the offer of an advert for a better bonus. Show raises the event list that fits the current
 * bonus and settles whether this is the introduction, and TriggerTurboChargeAd counts the adverts
 * that Close reports. Offer measures its own wait, so its answer changes with time and has to be
 * asked for repeatedly.
 */
#include "ui/dialogs/TurboChargerDialog.h"

#include "analytics/Telemetry.h"
#include "content/abilities/TurboCharger.h"
#include "platform/objects/Time.h"
#include "presentation/tutorial/FTUEManager.h"
#include "server/ServerDispatch.h"

namespace Zephrun {

DESCRIBE(TurboChargerDialog, DialogPage, TriggerTurboChargeAd, Offer, PointsAtAdvert, PointsAtClose,
         m_onNoBoosterActive, m_onBoosterActive)

void TurboChargerDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    (TurboCharger::HasTurboChargeAdditionalMultiplier() ? m_onBoosterActive : m_onNoBoosterActive).Raise();
    constexpr auto phase = FTUEManager::Phase::FTUE_TurboCharger;
    // Kept in a field because the phase is completed right below, while the hand still has to
    // point afterwards.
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

std::string TurboChargerDialog::Offer() {
    const TurboCharger* const charger = TurboCharger::Instance();
    // Checked first, so a maximum bonus hides even an advert that is ready.
    if (charger && charger->IsCurrentTurboChargeAdditionalMultiplierAtMaximum()) return "best";
    if (TurboCharger::IsTurboChargeAdReadyForThisUser()) {
        m_waitStart.reset();
        return "ready";
    }
    if (ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet) return "offline";
    constexpr double longestWait = 5; // seconds
    // The first call without an advert starts the wait. If that is at 100 s, the answer is
    // "waiting" until 105 s and "unavailable" from then on, until an advert becomes ready and
    // clears the start.
    if (!m_waitStart) m_waitStart = Time::Real();
    return Time::Real() - *m_waitStart < longestWait ? "waiting" : "unavailable";
}

void TurboChargerDialog::Close() {
    DialogPage::Close();
    Telemetry::TurboChargerClosed(m_videosWatched);
}

} // namespace Zephrun
