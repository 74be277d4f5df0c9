#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// Offers the score bonus of TurboCharger for watching an advert.
// PENDING: TurboCharger. The dialog "turbo_charger" has no layout file yet.
class TurboChargerDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Close() override;
    void TriggerTurboChargeAd();

private:
    EventList m_onNoBoosterActive;
    EventList m_onBoosterActive;
    int32_t m_videosWatched = 0; // counts every advert that was started
};

} // namespace Zephrun
