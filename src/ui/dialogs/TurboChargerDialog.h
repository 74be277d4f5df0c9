#pragma once

#include "ui/pages/DialogPage.h"

#include <optional>

namespace Zephrun {

// Offers the score bonus of TurboCharger for watching an advert. The page also has a TurboChargerHelper,
// which knows the running bonus.
class TurboChargerDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Close() override;
    void TriggerTurboChargeAd();
    // Selects what takes the button's place: "ready", "waiting", "offline", "unavailable", or "best" if
    // another advert cannot improve the bonus. The next advert may take minutes, so the dialog only announces
    // it for a few seconds.
    std::string Offer();
    // Where the tutorial's hand points when the dialog has opened for the first time. Without an advert, and
    // after it, that is the way out.
    bool PointsAtAdvert() const;
    bool PointsAtClose() const { return m_isIntroduction && !PointsAtAdvert(); }

private:
    EventList m_onNoBoosterActive;
    EventList m_onBoosterActive;
    int32_t m_videosWatched = 0;       // counts every advert that was started
    std::optional<double> m_waitStart; // in real time; set while no advert is ready
    bool m_isIntroduction = false;
};

} // namespace Zephrun
