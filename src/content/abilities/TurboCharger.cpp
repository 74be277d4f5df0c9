#include "content/abilities/TurboCharger.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "server/ServerDispatch.h"
#include "shell/text/TimeDisplayUtility.h"

#include <numeric>

namespace Zephrun {

DESCRIBE_RECORD(TurboCharger::TurboChargePrizes, m_addtionalMultiplier, m_weight)
DESCRIBE(TurboCharger, MonoSingleton<TurboCharger>, m_turboChargeDurationInMinutes, m_multiplierPrizes,
         m_prizeWinningSequence)
DESCRIBE(TurboChargerHelper, Component, Event_OnTurboChargeModified, IsTurboChargerPermittedForThisUser,
         IsTurboChargeAdReadyForThisUser, HasInternetConnection, HasTurboChargeAdditionalMultiplier,
         CurrentTurboChargeAdditionalMultiplier, IsCurrentTurboChargeAdditionalMultiplierAtMaximum,
         IsCurrentTurboChargeAdditionalMultiplierBelowMaximum, CurrentTurboChargeAdditionalMultiplierString,
         TurboChargeTimeRemainingString, BaseGlobalMultiplier, BoostedGlobalMultiplierString,
         m_onTurboChargeRewarded, m_onTurboChargeRemoved)

namespace {

TimeSpan TimeSinceTurboCharge() {
    return PQTime::Now() - PlayerState::Instance()->TurboChargeAquiredTime.CurrentTime;
}

} // namespace

// --- The state of the turbo ---

bool TurboCharger::HasTurboChargeAdditionalMultiplier() {
    return NotNull() && PlayerState::Instance() && TimeSinceTurboCharge() < Instance()->Duration();
}

float TurboCharger::GetCurrentTurboChargeAdditionalMultiplier() {
    return HasTurboChargeAdditionalMultiplier() ? PlayerState::Instance()->TurboChargeAdditionalMultiplier
                                                : 0;
}

TimeSpan TurboCharger::GetRemainingTurboChargeTime() const {
    return HasTurboChargeAdditionalMultiplier() ? Duration() - TimeSinceTurboCharge() : TimeSpan();
}

float TurboCharger::GetBestMultiplier() const {
    float best = 0;
    for (const TurboChargePrizes& prize : m_multiplierPrizes)
        best = std::max(best, prize.m_addtionalMultiplier);
    return best;
}

bool TurboCharger::IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const {
    constexpr float tolerance = 0.001f;
    return HasTurboChargeAdditionalMultiplier() &&
           std::abs(GetBestMultiplier() - GetCurrentTurboChargeAdditionalMultiplier()) < tolerance;
}

void TurboCharger::OnFrame() {
    const bool isActive = HasTurboChargeAdditionalMultiplier();
    if (std::exchange(m_turboWasChargeActive, isActive) != isActive)
        PQEventDispatch::GenerateEvent(EventNames::OnTurboChargeModified);
}

// --- Winning it ---

bool TurboCharger::IsTurboChargeAdReadyForThisUser() { return MarovoADRewardLogic::Instance().IsADReady(); }

void TurboCharger::WatchAdForTurboCharge() {
    Vendor::PurchaseContext purchase(Vendor::ProductNames::TurboCharge);
    purchase.PayWithIncentivisedAd = true;
    Vendor::AttemptPurchase(std::move(purchase),
                            [](bool success, PlayerStateWriter* writer, Vendor::VendorContext*) {
                                return RewardContent(success, writer);
                            });
}

bool TurboCharger::RewardContent(bool success, PlayerStateWriter* writer) {
    if (!success || IsNull()) return true;
    writer->PlayerState.SetTurboCharger(PQTime::GetCurrentTime(), Instance()->GetRandomTurboChargePrize());
    Instance()->m_turboWasChargeActive = true; // so that OnFrame does not raise the event again
    PQEventDispatch::GenerateEvent(EventNames::OnTurboChargeModified);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::TurboChargeRewarded, 1);
    return true;
}

float TurboCharger::GetRandomTurboChargePrize() const {
    const auto won =
        static_cast<std::size_t>(PlayerStats::GetStat(PlayerStats::Stat::TurboChargeRewarded_TotalProfile));
    if (won < m_prizeWinningSequence.size()) {
        const auto index = static_cast<std::size_t>(m_prizeWinningSequence[won]);
        if (index < m_multiplierPrizes.size()) return m_multiplierPrizes[index].m_addtionalMultiplier;
    }
    const int32_t total =
        std::accumulate(m_multiplierPrizes.begin(), m_multiplierPrizes.end(), 0,
                        [](int32_t sum, const TurboChargePrizes& prize) { return sum + prize.m_weight; });
    int32_t draw = Random::Range(0, total);
    for (const TurboChargePrizes& prize : m_multiplierPrizes) {
        if (prize.m_weight > draw) return prize.m_addtionalMultiplier;
        draw -= prize.m_weight;
    }
    return m_multiplierPrizes.empty() ? 0 : m_multiplierPrizes.back().m_addtionalMultiplier;
}

// --- TurboChargerHelper ---

void TurboChargerHelper::OnCreate() {
    Component::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnTurboChargeModified, this);
}

void TurboChargerHelper::Event_OnTurboChargeModified() {
    if (TurboCharger::IsNull()) return;
    (HasTurboChargeAdditionalMultiplier() ? m_onTurboChargeRewarded : m_onTurboChargeRemoved).Raise();
}

bool TurboChargerHelper::IsTurboChargeAdReadyForThisUser() const {
    return TurboCharger::NotNull() && TurboCharger::IsTurboChargeAdReadyForThisUser();
}

bool TurboChargerHelper::HasInternetConnection() const {
    return ServerDispatch::GetConnectionState() != ServerDispatch::ConnectionState::NoInternet;
}

bool TurboChargerHelper::IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const {
    return TurboCharger::NotNull() &&
           TurboCharger::Instance()->IsCurrentTurboChargeAdditionalMultiplierAtMaximum();
}

std::string TurboChargerHelper::CurrentTurboChargeAdditionalMultiplierString() const {
    return HasTurboChargeAdditionalMultiplier() ? Format("+{0:,}", CurrentTurboChargeAdditionalMultiplier())
                                                : "";
}

const std::string& TurboChargerHelper::TurboChargeTimeRemainingString() const {
    const TimeSpan remaining =
        TurboCharger::NotNull() ? TurboCharger::Instance()->GetRemainingTurboChargeTime() : TimeSpan();
    const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(remaining).count();
    if (std::exchange(m_shownSeconds, seconds) != seconds)
        m_timeRemaining = TimeDisplayUtility::FormatTimeRemainingSimple(remaining);
    return m_timeRemaining;
}

std::string TurboChargerHelper::BaseGlobalMultiplier() const {
    return Format("x{0:,}", PlayerState::Instance()->GlobalMultiplier);
}

std::string TurboChargerHelper::BoostedGlobalMultiplierString() const {
    return Format("x{0:,}",
                  PlayerState::Instance()->GlobalMultiplier + CurrentTurboChargeAdditionalMultiplier());
}

} // namespace Zephrun
