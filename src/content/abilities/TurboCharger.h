#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/objects/EventList.h"
#include "platform/text/DateTime.h"
#include "store/Vendor.h"

namespace Zephrun {

// A score bonus that lasts for an hour and is won by watching an advert. The static methods answer like for a
// player without the bonus if there is no charger.
class TurboCharger : public MonoSingleton<TurboCharger> {
    REFLECTED
public:
    struct TurboChargePrizes {
        REFLECTED_RECORD
        float m_addtionalMultiplier = 2;
        int32_t m_weight = 1;
    };

    static bool HasTurboChargeAdditionalMultiplier();
    // Returns 0 while the turbo is not running.
    static float GetCurrentTurboChargeAdditionalMultiplier();
    TimeSpan GetRemainingTurboChargeTime() const;
    float GetBestMultiplier() const;
    bool IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const;
    static bool IsTurboChargerPermittedForThisUser() { return true; }
    static bool IsTurboChargeAdReadyForThisUser();

    // Shows an advert and then starts the turbo.
    static void WatchAdForTurboCharge();

protected:
    void OnFrame() override;

private:
    // Runs when the advert has ended.
    static bool RewardContent(bool success, PlayerStateWriter* writer);
    float GetRandomTurboChargePrize() const;
    TimeSpan Duration() const { return std::chrono::minutes(m_turboChargeDurationInMinutes); }

    int32_t m_turboChargeDurationInMinutes = 60;
    std::vector<TurboChargePrizes> m_multiplierPrizes;
    // The indices of the first prizes that a player wins. Later ones are drawn.
    std::vector<int32_t> m_prizeWinningSequence;
    bool m_turboWasChargeActive = false;
};

// Lets a page bind to the state of the turbo.
class TurboChargerHelper : public Component {
    REFLECTED
public:
    bool IsTurboChargerPermittedForThisUser() const { return TurboCharger::NotNull(); }
    bool IsTurboChargeAdReadyForThisUser() const;
    bool HasInternetConnection() const;
    bool HasTurboChargeAdditionalMultiplier() const {
        return TurboCharger::HasTurboChargeAdditionalMultiplier();
    }
    float CurrentTurboChargeAdditionalMultiplier() const {
        return TurboCharger::GetCurrentTurboChargeAdditionalMultiplier();
    }
    bool IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const;
    bool IsCurrentTurboChargeAdditionalMultiplierBelowMaximum() const {
        return !IsCurrentTurboChargeAdditionalMultiplierAtMaximum();
    }
    // Returns a text such as "+2", or an empty one while the turbo is not running.
    std::string CurrentTurboChargeAdditionalMultiplierString() const;
    const std::string& TurboChargeTimeRemainingString() const;
    std::string BaseGlobalMultiplier() const; // "x1"
    std::string BoostedGlobalMultiplierString() const;

protected:
    void OnCreate() override;

private:
    void Event_OnTurboChargeModified();

    EventList m_onTurboChargeRewarded;
    EventList m_onTurboChargeRemoved;
    // The time as text, which is only rebuilt when its seconds change.
    mutable int64_t m_shownSeconds = -1;
    mutable std::string m_timeRemaining;
};

} // namespace Zephrun
